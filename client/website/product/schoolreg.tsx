import { QueryPanel } from '../QueryPanel.tsx'

/** A question about the product. It is no business of the school from whose pages the visitor came. */
export default function Schoolreg() {
  return <QueryPanel rows={3} />
}
