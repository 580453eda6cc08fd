import { type Signal, useSignal } from '@preact/signals'

/** The widths of a table's columns in pixels: what they begin with, until somebody drags their edges. */
export function useWidths(natural: number[]) {
  const chosen = useSignal<number[]>([])
  const widths = natural.map((width, column) => chosen.value[column] ?? width)
  /** How wide all before a column are together; without one, the whole table. */
  const before = (column = widths.length) => widths.slice(0, column).reduce((sum, width) => sum + width, 0)
  return { widths, before, chosen }
}

interface Props {
  column: number
  /** Widths that people chose, by column. */
  chosen: Signal<number[]>
}

/** The edge of a column's title, to drag the column wider or narrower. */
export const ColumnEdge = ({ column, chosen }: Props) => (
  <span
    class="cells-edge"
    onPointerDown={event => {
      const edge = event.currentTarget
      const start = edge.parentElement!.offsetWidth - event.clientX
      edge.setPointerCapture(event.pointerId)
      edge.onpointermove = move => {
        const widths = [...chosen.value]
        widths[column] = Math.max(48, start + move.clientX)
        chosen.value = widths
      }
      edge.onlostpointercapture = () => {
        edge.onpointermove = null
      }
    }}
  />
)
