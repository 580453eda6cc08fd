import { CardReader } from './Readers.tsx'

export default function SchlemponboardlistOne() {
  return <CardReader shelf="staffHandbook" />
}
