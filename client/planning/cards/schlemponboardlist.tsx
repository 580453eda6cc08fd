import { CardList } from './Readers.tsx'

export default function Schlemponboardlist() {
  return <CardList shelf="staffHandbook" />
}
