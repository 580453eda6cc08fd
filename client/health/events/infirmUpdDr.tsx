/*
 * Renders the shared EventUpdate with its role and label fixed to doctor.
 */
import { EventUpdate } from './EventUpdate.tsx'

export default function InfirmUpdDr() {
  return <EventUpdate by="doctor" name="Doctor" />
}
