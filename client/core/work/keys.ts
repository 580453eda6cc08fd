/**
 * What a key does wherever people write. Enter in a line or on a choice goes on to the next field: whoever presses it there
 * may not have seen what else the form asks for. It sends a form only where nothing is left to fill in.
 */

const parts = 'input, select, textarea, button, [contenteditable=true], .skeleton'
const buttons = ['submit', 'button', 'reset']

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement

/** A button with a label stands for a field: that of a file. What still loads will be one. */
const isField = (part: Element) =>
  !part.matches(':disabled, [tabindex="-1"], [role=toolbar] *') &&
  part.checkVisibility() &&
  (!buttons.includes((part as Field).type) || !!(part as Field).labels?.length)

const isOneChoice = (one: Element, other: Element) =>
  [one, other].every(each => each.matches('[type=radio]')) && (one as Field).name === (other as Field).name

const chosenOf = (choice: Element, fields: HTMLElement[]) =>
  fields.find(other => isOneChoice(choice, other) && other.matches(':checked'))

/** What a button has chosen can't be told, so somebody has to look. */
function isFilled(field: HTMLElement, _: number, fields: HTMLElement[]) {
  if (field.matches('[type=radio]')) return !!chosenOf(field, fields)
  if (field.isContentEditable) return !!field.textContent
  // A form may say of a field that it needs no answer there.
  if (field.matches('[type=checkbox], [aria-required=false]')) return true
  return !field.matches('button') && !!(field as Field).value
}

/** Where Enter leads from there: nowhere, where it sends the form. */
function following(field: Field): HTMLElement | undefined {
  const fields = [...field.form!.querySelectorAll<HTMLElement>(parts)].filter(isField)
  const next = fields.slice(fields.indexOf(field) + 1).find(other => !isOneChoice(field, other))
  if (next) return chosenOf(next, fields) ?? next
  const isTick = field.matches('[type=radio], [type=checkbox]')
  if (!isTick && (fields.length === 1 || fields.every(isFilled))) return undefined
  return field.form!.querySelector<HTMLElement>('[type=submit]') ?? field
}

const goesOn = (target: EventTarget | null): target is Field =>
  !!(target as Element).matches?.('form :is(select, input:not([type=file], [type=color]))') &&
  !buttons.includes((target as Field).type)

/** Past the bar and the tiles on the left, to what the address is about. */
export const focusContent = (how?: FocusOptions) =>
  document.querySelector<HTMLElement>('main > .region:not(.region-left)')?.focus(how)

/** What has just come up, and when. Whoever writes there has seen it. */
let fresh: { element: Element; at: number } | undefined

/** Whoever pressed a key in that moment can't have meant this. */
export function comesUp(element: Element) {
  fresh = { element, at: performance.now() }
}

const isTooEarly = ({ key, target, timeStamp }: KeyboardEvent) =>
  !!fresh && timeStamp - fresh.at < 500 && (key === 'Enter' || key === ' ') && fresh.element.contains(target as Element)

export function watchKeys() {
  const isWriting = (target: EventTarget | null) => (target as Element).matches?.('textarea, [contenteditable]')
  addEventListener(
    'keydown',
    event => {
      // With these keys a word is still being put together. Safari says so by the code alone.
      const isComposing = event.isComposing || event.keyCode === 229
      if (isComposing && !isWriting(event.target)) event.stopImmediatePropagation()
      if (!isTooEarly(event)) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    true,
  )
  addEventListener('keydown', event => {
    if (event.key !== 'Enter' || event.defaultPrevented || !goesOn(event.target)) return
    const next = following(event.target)
    if (!next) return
    event.preventDefault()
    if (next.matches('[type=submit]')) comesUp(next)
    next.focus()
    if (next instanceof HTMLInputElement) next.select()
  })
  addEventListener('input', () => {
    fresh = undefined
  })
  // A phone names its key by what it does.
  addEventListener('focusin', ({ target }) => {
    if (goesOn(target) && !target.matches('select, [enterkeyhint]') && following(target)) target.enterKeyHint = 'next'
  })
}
