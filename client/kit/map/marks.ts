import type { Position } from '../../../contract/position.ts'

/** How a mark looks. Sizes are in pixels; a shape is an outline within a square of 24 units, turned clockwise. */
export type Look =
  | { dot: string; radius: number }
  | { pin: string }
  | { shape: string; colour: string; size: number; turn?: number }
  | { picture: string; size: number }

export interface Mark {
  at: Position
  look: Look
  /** Shows on a press, or by itself when `open`. */
  text?: string
  open?: boolean
  /** A mark that keeps its id moves; others are told apart by their place in the list. */
  id?: string
}

/** A picture for a map, and which of its points stands on the position. */
interface Drawing {
  url: string
  size: [width: number, height: number]
  anchor: [x: number, y: number]
}

const svg = (width: number, height: number, viewBox: string, content: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${viewBox}">${content}</svg>`,
  )}`

const pin = 'M12 0a11 11 0 0 0-11 11c0 8 11 21 11 21s11-13 11-21a11 11 0 0 0-11-11z'

export function drawingOf(look: Look): Drawing {
  if ('picture' in look) return centred(look.picture, look.size)
  if ('pin' in look)
    return {
      url: svg(24, 32, '0 0 24 32', `<path d="${pin}" fill="${look.pin}"/><circle cx="12" cy="11" r="4" fill="#fff"/>`),
      size: [24, 32],
      anchor: [12, 32],
    }
  if ('dot' in look) {
    // A thumb needs more to hit than the eye needs to see.
    const size = 2 * look.radius + 10
    const circle = `<circle r="${look.radius}" fill="${look.dot}" fill-opacity=".8" stroke="#000"/>`
    return centred(svg(size, size, `${-size / 2} ${-size / 2} ${size} ${size}`, circle), size)
  }
  const { shape, colour, size, turn = 0 } = look
  const path = `<path d="${shape}" fill="${colour}" stroke="#000" transform="rotate(${turn} 12 12)"/>`
  return centred(svg(size, size, '0 0 24 24', path), size)
}

const centred = (url: string, size: number): Drawing => ({ url, size: [size, size], anchor: [size / 2, size / 2] })

/**
 * Keeps the marks of a map. `put` adds a mark or changes the one that is there, `take` removes it: what stays is moved and
 * never blinks.
 */
export function markKeeper<M>(put: (mark: Mark, before: M | undefined, place: number) => M, take: (kept: M) => void) {
  let kept = new Map<string, M>()
  return (marks: readonly Mark[]) => {
    const next = new Map<string, M>()
    for (const [place, mark] of marks.entries()) {
      const id = `${Object.keys(mark.look)[0]} ${mark.id ?? place}`
      next.set(id, put(mark, kept.get(id), place))
    }
    for (const [id, one] of kept) if (!next.has(id)) take(one)
    kept = next
  }
}

/** Texts on maps are texts: markup in a name shows as it was typed. */
export function words(text: string) {
  const element = document.createElement('span')
  element.textContent = text
  return element
}

/** What a map does, whoever draws it. */
export interface DrawnMap {
  /** Shows these marks and no others. Those that were there move. */
  show(marks: readonly Mark[]): void
  lookAt(centre: Position): void
  /** Moves and zooms so that all of these can be seen. */
  lookAtAll(positions: Position[]): void
  remove(): void
}

interface Opening {
  centre: Position
  zoom: number
  onPick: ((at: Position) => void) | undefined
  /** The person moves the map. */
  onDrag: () => void
}

export type OpenMap = (element: HTMLElement, opening: Opening) => DrawnMap
