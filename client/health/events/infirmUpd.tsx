/*
 * Renders the shared EventUpdate with its role and label fixed to nurse.
 */
import { EventUpdate } from './EventUpdate.tsx'

export default function InfirmUpd() {
  return <EventUpdate by="nurse" name="Nurse" />
}
