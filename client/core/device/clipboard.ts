/** Puts a text on the clipboard. */
export async function copyText(text: string) {
  if (navigator.clipboard) return navigator.clipboard.writeText(text).catch(refused)
  // Pages that come without encryption, as in a school's own network, have only the old way: from a field in reach.
  const focused = document.activeElement as HTMLElement
  const field = Object.assign(document.createElement('textarea'), { value: text })
  ;(focused.closest('dialog') ?? document.body).append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  focused.focus()
  if (!copied) refused()
}

const refused = () => {
  throw new Error('The text could not be copied.')
}
