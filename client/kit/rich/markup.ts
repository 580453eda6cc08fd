import type { Editor } from '@tiptap/core'
import { clean, isOurs } from '../clean.ts'

/** Stored markup, as the editor reads it: a line break that ends a block is no line of its own. */
export const toEdit = (html = '') =>
  clean(html)
    .replace(/<(\/?)font\b/g, '<$1span')
    .replace(/<br>(?=<\/(?:p|h\d|li|td|th|div)>)/g, '')

/** What the editor holds, as it is stored: empty lines are lines everywhere, and none hang at the end. */
export const edited = (editor: Editor) =>
  editor
    .getHTML()
    .replace(/(<(p|h\d)\b[^>]*>)(?=<\/\2>)/g, '$1<br>')
    .replace(/(?<!<p><br><\/p>)(?:<p><br><\/p>)+$/, '') || undefined

/** What texts from elsewhere bring that should look like the text around them. */
const foreign =
  /^(?:font-family|font-size|font-variant.*|line-height|letter-spacing|margin.*|padding.*|text-indent|width|height|white-space.*)$/
const usual: Record<string, RegExp> = {
  color: /^(?:black|windowtext|rgb\(0, 0, 0\))$/,
  'background-color': /^(?:white|transparent|rgb\(255, 255, 255\))$/,
}

/** Word processors write lists as paragraphs that begin with a mark and say how deep they stand. */
function makeLists(body: HTMLElement) {
  let list: HTMLElement | undefined
  for (const line of body.querySelectorAll<HTMLElement>('p[style*="mso-list"]')) {
    const mark = line.querySelector('[style*="mso-list"]')
    const kind = /^\s*\w+[.)]/.test(mark?.textContent ?? '') ? 'ol' : 'ul'
    mark?.remove()
    if (!list || line.previousElementSibling !== list) {
      list = document.createElement(kind)
      line.before(list)
    }
    let inner = list
    const depth = Number(line.getAttribute('style')!.match(/level(\d)/)?.[1] ?? 1)
    for (let level = 1; level < depth && inner.lastElementChild; level++) {
      const item = inner.lastElementChild
      inner =
        item.querySelector<HTMLElement>(':scope > ul, :scope > ol') ?? item.appendChild(document.createElement(kind))
    }
    const item = inner.appendChild(document.createElement('li'))
    item.append(...line.childNodes)
    line.remove()
  }
}

/** What was copied elsewhere, as it belongs in a text here, and how many pictures and frames it had to leave behind. */
export function tidyPasted(html: string) {
  // Copied in an editor of ours.
  if (html.includes('data-pm-slice')) return { html, left: 0 }
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  makeLists(body)
  const out = [...body.querySelectorAll('img, object, embed')].filter(
    each => !(each instanceof HTMLImageElement && /^http/i.test(each.src) && isOurs(each.src)),
  )
  for (const element of out) element.remove()
  for (const element of body.querySelectorAll<HTMLElement>('[style]'))
    for (const property of [...element.style])
      if (foreign.test(property) || usual[property]?.test(element.style.getPropertyValue(property)))
        element.style.removeProperty(property)
  return { html: toEdit(body.innerHTML), left: out.length }
}
