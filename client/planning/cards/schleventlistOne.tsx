import { CardReader } from './Readers.tsx'

export default function SchleventlistOne() {
  return <CardReader shelf="events" />
}
