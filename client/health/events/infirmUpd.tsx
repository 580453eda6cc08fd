import { EventUpdate } from './EventUpdate.tsx'

export default function infirmUpd() {
  return <EventUpdate by="nurse" name="Nurse" />
}
