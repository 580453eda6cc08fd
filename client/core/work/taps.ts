/**
 * A tap is for what people saw when they made it. The second one of a double tap, or a key that is held, would else do
 * whatever has come under the finger since: submit a sheet that nobody has seen, or answer "Yes, delete it!".
 */

const controls = 'button, a[href], summary, label, dialog, [role=button], [role=option], [role^=menuitem], [role=tab]'

interface Aim {
  x: number
  y: number
  control: Element | null | undefined
  /** The same element may become another button. Figures don't count: some buttons show a clock or a sum. */
  words: string
}

function aimAt(x: number, y: number): Aim {
  const control = document.elementFromPoint(x, y)?.closest(controls)
  const words = control?.matches('dialog') ? '' : `${control?.ariaLabel} ${control?.textContent}`
  return { x, y, control, words: words.replace(/\d/g, '') }
}

/** Whether another control stands there by now. */
function isReplaced({ x, y, control, words }: Aim) {
  const now = aimAt(x, y)
  return !!control && (now.control !== control || now.words !== words)
}

/** The press before, and when it was made or had its answer. */
let last: (Aim & { at: number }) | undefined

/** What a press has started is done: something else may show only from now on. */
export function tapAnswered() {
  if (last) last.at = performance.now()
}

/**
 * Browsers count quick presses in one place, but not all of them those of a finger, nor from the answer on. A mouse stays
 * where it is.
 */
const isRepeated = (
  { detail, timeStamp, clientX, clientY }: MouseEvent,
  isTouch: boolean,
  { x, y, at }: typeof last & {},
) => detail > 1 || (timeStamp - at < 500 && Math.hypot(clientX - x, clientY - y) < (isTouch ? 30 : 5))

function stop(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** The control that was used just now. */
let justTapped: Element | undefined

/** What names the row, the card or the entry in which that stands. */
export function tappedAbout() {
  const name = justTapped?.closest('tbody > tr')?.querySelector('th[scope=row] > [id]')
  return (
    name?.ariaLabel || name?.textContent || justTapped?.closest('[aria-label]:is(article, li)')?.ariaLabel || undefined
  )
}

let tapped = ''
/** What people saw of the last control that they used, but for the answers to questions: “Send” in “Write Message”. */
export const lastTapped = () => tapped

function noteTap(target: Element) {
  const control = target.closest(controls)
  if (!control || control.closest('[data-question]')) return
  const around = control.closest('dialog, .side-panel, [data-screen]')?.querySelector('h1, h2')?.textContent
  tapped = `“${(control.ariaLabel ?? control.textContent).trim()}”${around ? ` in “${around.trim()}”` : ''}`
}

export function watchTaps() {
  let begun: Aim | undefined
  let isTouch = false
  let isStray = false
  const listeners: { [E in keyof WindowEventMap]?: (event: WindowEventMap[E]) => void } = {
    pointerdown({ pointerType, clientX, clientY }) {
      isTouch = pointerType !== 'mouse'
      begun = aimAt(clientX, clientY)
    },
    mousedown(event) {
      isStray = !!begun && (isReplaced(begun) || (!!last && isRepeated(event, isTouch, last) && isReplaced(last)))
      if (isStray) stop(event)
    },
    click(event) {
      justTapped = event.target as Element
      // What is asked later may be about something else.
      setTimeout(() => {
        justTapped = undefined
      })
      // That of a key or a screen reader, or what a label passes on to its input, has no press of its own.
      if (!begun || !event.detail) return noteTap(event.target as Element)
      if (isStray || isReplaced(begun)) stop(event)
      else {
        // Of a mouse the browser counts them by itself, but for those that come after an answer.
        last = { ...begun, at: isTouch ? event.timeStamp : Number.NEGATIVE_INFINITY }
        noteTap(event.target as Element)
      }
      begun = undefined
    },
    input() {
      // Who has written something since has seen what stands there.
      last = undefined
    },
    keydown(event) {
      const isWriting = (event.target as Element).matches?.('textarea, [contenteditable]')
      if (event.repeat && (event.key === 'Escape' || (event.key === 'Enter' && !isWriting))) stop(event)
    },
  }
  for (const [name, listen] of Object.entries(listeners)) addEventListener(name, listen as EventListener, true)
}
