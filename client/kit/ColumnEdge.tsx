import type { Signal } from '@preact/signals'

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
