import { EventUpdate } from './EventUpdate.tsx'

export default function infirmUpdDr() {
  return <EventUpdate by="doctor" name="Doctor" />
}
