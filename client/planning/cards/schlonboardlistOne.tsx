/*
 * The single-card page for the handbook shelf's cards.
 */
import { CardReader } from './Readers.tsx'

export default function SchlonboardlistOne() {
  return <CardReader shelf="handbook" />
}
