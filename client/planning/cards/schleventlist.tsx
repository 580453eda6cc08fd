/*
 * The list page for the cards of the events shelf.
 */
import { CardList } from './Readers.tsx'

export default function Schleventlist() {
  return <CardList shelf="events" />
}
