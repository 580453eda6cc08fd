/*
 * Lets a person choose a square of a picture by mouse, finger or keyboard. It keeps no square of
 * its own: every gesture hands a new area to `onArea`, and what is drawn is the `area` that comes
 * back. Pressing stores a function in `drag`, moving calls it with the current point, and
 * releasing or cancelling clears it. Areas and points are in the picture's own pixels, converted
 * from the screen on the way in and to percentages on the way out.
 */
import { useRef } from 'preact/hooks'
import { type Area, middleOf, type Size } from '../../core/service/pictures.ts'
import { around, drawn, moved, type Point, resized } from './crop.ts'

interface Props {
  /** The picture's address and its own size. */
  src: string
  picture: Size
  /** The square to cut out; the whole picture when missing. */
  area: Area | undefined
  onArea: (area: Area | undefined) => void
}

/**
 * The order is top left, bottom left, top right, bottom right. Each index is written to
 * `data-part` and looked up here again when a drag begins.
 */
const corners = [0, 1].flatMap(right => [0, 1].map(down => ({ right, down })))
const arrows: Record<string, Point> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
}
/**
 * The equals sign counts as plus, which on many keyboards is the same key with Shift.
 */
const growth: Record<string, number> = { '+': 1, '=': 1, '-': -1 }

/** A picture on which the mouse draws a square, a tap puts one, and the keyboard or either moves it. */
export function Crop({ src, picture, area, onArea }: Props) {
  const frame = useRef<HTMLDivElement>(null)
  /** What the movement that has begun makes of the square. */
  const drag = useRef<((to: Point) => Area) | undefined>(undefined)

  // If a picture 2000 pixels wide is shown at 500, a point 100 from its left edge is at 400.
  // During a drag the pointer may leave the frame, so results can be negative or beyond the
  // picture.
  const pointOf = (event: PointerEvent): Point => {
    const { left, top, width, height } = frame.current!.getBoundingClientRect()
    return {
      x: ((event.clientX - left) * picture.width) / width,
      y: ((event.clientY - top) * picture.height) / height,
    }
  }

  const begin = (event: PointerEvent) => {
    const from = pointOf(event)
    const { part } = (event.target as HTMLElement).dataset
    // A finger beside the square scrolls the page.
    if (!part && event.pointerType === 'touch') return
    // Both "inside" and a missing part become NaN here, which finds no corner.
    const corner = corners[Number(part)]
    if (area && corner) {
      // The corner across from the dragged one stays fixed, and the square is drawn anew from
      // there.
      const opposite = { x: area.x + (corner.right ? 0 : area.width), y: area.y + (corner.down ? 0 : area.height) }
      drag.current = to => drawn(opposite, to, picture)
    } else if (area && part) drag.current = to => moved(area, { x: to.x - from.x, y: to.y - from.y }, picture)
    else drag.current = to => drawn(from, to, picture)
    // Moves and the release keep arriving here even when the pointer leaves the frame.
    frame.current!.setPointerCapture(event.pointerId)
  }

  const end = (event: PointerEvent) => {
    // A finger that began beside the square started no drag, so lifting it is a tap. If the
    // browser took the touch for scrolling, it was cancelled and doesn't get here.
    if (event.pointerType === 'touch' && !drag.current) onArea(around(pointOf(event), picture))
    drag.current = undefined
  }

  const press = (event: KeyboardEvent) => {
    const now = area ?? middleOf(picture)
    // A square 400 wide moves by 20 and grows or shrinks by 40. Small ones still move by a whole
    // pixel.
    const step = Math.max(1, now.width / 20)
    const arrow = arrows[event.key]
    if (arrow) onArea(moved(now, { x: arrow.x * step, y: arrow.y * step }, picture))
    else if (event.key in growth) onArea(resized(now, growth[event.key]! * step * 2, picture))
    else if (event.key === 'Delete') onArea(undefined)
    else return
    // Other keys have returned by now and keep their usual effect, such as Tab leaving the
    // picture.
    event.preventDefault()
  }

  // Percentages keep the square in place at whatever size the picture is shown.
  const share = (part: number, whole: number) => `${(100 * part) / whole}%`
  return (
    <div
      ref={frame}
      role="application"
      aria-label="Picture. Arrow keys move the square to cut out, plus and minus change its size, Delete removes it."
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the square follows the keyboard too
      tabIndex={0}
      class="relative mx-auto w-fit cursor-crosshair touch-pan-y select-none overflow-hidden rounded-box"
      onPointerDown={begin}
      onPointerMove={event => drag.current && onArea(drag.current(pointOf(event)))}
      onPointerUp={end}
      onPointerCancel={() => {
        drag.current = undefined
      }}
      onKeyDown={press}
    >
      <img
        src={src}
        alt=""
        draggable={false}
        width={picture.width}
        height={picture.height}
        class="h-auto max-h-[50dvh] w-auto"
      />
      {area && (
        <div
          data-part="inside"
          class="absolute cursor-move touch-none border-2 border-white shadow-[0_0_0_99rem_rgb(0_0_0/0.55)]"
          style={{
            left: share(area.x, picture.width),
            top: share(area.y, picture.height),
            width: share(area.width, picture.width),
            height: share(area.height, picture.height),
          }}
        >
          {corners.map(({ right, down }, corner) => (
            <span
              key={corner}
              data-part={corner}
              class="absolute grid size-10 -translate-1/2 cursor-nwse-resize place-items-center before:size-4 before:rounded-full before:border-2 before:border-white before:bg-primary before:content-['']"
              style={{ left: share(right, 1), top: share(down, 1) }}
            />
          ))}
        </div>
      )}
    </div>
  )
}
