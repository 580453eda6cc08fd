/*
 * The list page for the cards of the handbook shelf.
 */
import { CardList } from './Readers.tsx'

export default function Schlonboardlist() {
  return <CardList shelf="handbook" />
}
