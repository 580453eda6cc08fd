import createPurifier from 'dompurify'
import { richText } from '../../contract/markup.ts'
import { wholeAddress } from '../core/navigation/links.ts'
import { config, rootAddress } from '../core/service/config.ts'
import { frameOf } from './files/media.ts'

const words = (list: string) => list.split(' ')

const plain = words(
  'align alt bgcolor class color colspan controls data-a1 face height rowspan size start style title type valign width',
)

const allowed = {
  ALLOWED_TAGS: words(
    'a abbr b blockquote br button caption center code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 ' +
      'h5 h6 hr i iframe img ins li mark ol p pre s small source span strike strong sub sup table tbody td tfoot th thead ' +
      'tr u ul video',
  ),
  ALLOWED_ATTR: [...plain, 'href', 'poster', 'src'],
  // All others are addresses, and only these kinds stay.
  ADD_URI_SAFE_ATTR: plain,
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
  ALLOWED_URI_REGEXP: /^(?:https?:|mailto:|tel:|[/#?]|data:image\/(?:png|jpeg|gif|webp);)/i,
}

/** Looks that stay in their place: nothing here can lie over the page or fetch anything. */
const looks = new RegExp(
  `^(?:${[
    '(?:background-)?color',
    'font-(?:family|size|style|weight)',
    'text-(?:align|decoration.*|indent)',
    'line-height|vertical-align|float|list-style-type',
    // Browsers take `white-space` apart into these.
    'white-space.*|text-wrap(?:-mode)?',
    '(?:(?:min|max)-)?width|height',
    'margin-.*|padding-.*',
    'border-(?:collapse|spacing|(?:top|right|bottom|left)-(?:color|style|width))',
  ].join('|')})$`,
)
const harmless = /^(?:rgba?\([^()]*\)|[^-()][^()]*)$/

/** Attributes that said the same before styles did. */
const oldLooks = {
  align: 'text-align',
  valign: 'vertical-align',
  bgcolor: 'background-color',
  color: 'color',
  face: 'font-family',
}

function tidyLooks(element: HTMLElement) {
  const { style } = element
  if (!/^(?:IMG|TABLE)$/.test(element.tagName))
    for (const [attribute, property] of Object.entries(oldLooks)) {
      const value = element.getAttribute(attribute)
      if (value && !style.getPropertyValue(property)) style.setProperty(property, value)
      element.removeAttribute(attribute)
    }
  for (const property of [...style])
    if (!looks.test(property) || !harmless.test(style.getPropertyValue(property))) style.removeProperty(property)
  if (style.length) element.setAttribute('style', style.cssText)
  else element.removeAttribute('style')
}

/** Where a picture or film is, also for an application that comes from the phone and not from the school's address. */
export function sourceOf(address: string) {
  const whole = wholeAddress(address)
  return whole && !whole.startsWith(location.origin) ? whole : address
}

/** Whether it is stored with the school. What stands elsewhere can change, and whoever has it sees who looks at it when. */
export function isOurs(address: string) {
  const whole = wholeAddress(address)
  if (!whole) return true
  const { origin, host } = new URL(whole)
  return [location.origin, new URL(rootAddress()).origin].includes(origin) || host === config.imageCdnDomain
}

const frameIn = (element: Element) => frameOf(wholeAddress(element.getAttribute('src') ?? ''))

/** What is done to some elements beyond taking things out. */
const rules: Record<string, (element: HTMLElement) => void> = {
  // What leads out of the application opens beside it, and knows nothing of it.
  A(link) {
    const { protocol, origin } = link as HTMLAnchorElement
    if (!/^https?:$/.test(protocol) || origin === location.origin) return
    link.setAttribute('target', '_blank')
    link.setAttribute('rel', 'noopener noreferrer')
  },
  // It submits no form that it happens to stand in.
  BUTTON: button => button.setAttribute('type', 'button'),
  // A video keeps its shape at any width.
  IFRAME(frame) {
    const [width, height] = ['width', 'height'].map(side => Number.parseInt(frame.getAttribute(side) ?? '', 10))
    frame.setAttribute('src', frameIn(frame)!)
    frame.setAttribute('allow', 'fullscreen; picture-in-picture')
    frame.setAttribute('loading', 'lazy')
    frame.style.aspectRatio = `${width || 16} / ${height || 9}`
    frame.style.maxWidth = `${width || 640}px`
  },
}

/** Readers see what its writer and its approver saw: a picture or film that stands elsewhere is a link to it. */
function linkElsewhere(shown: Element) {
  const elsewhere = [shown, ...shown.querySelectorAll('source')]
    .flatMap(each => [each.getAttribute('src'), each.getAttribute('poster')])
    .find(address => address && !isOurs(address))
  if (!elsewhere) return
  const link = document.createElement(shown.closest('a') ? 'span' : 'a')
  link.textContent = `${shown.matches('img') ? 'Picture' : 'Film'} at ${new URL(wholeAddress(elsewhere)).host}`
  if (link instanceof HTMLAnchorElement) link.href = elsewhere
  shown.replaceWith(link)
}

const purifier = createPurifier(window)
purifier.addHook('uponSanitizeElement', (node, { tagName }) => {
  if (tagName === 'iframe' && !frameIn(node as Element)) node.parentNode?.removeChild(node)
  if (tagName === 'img' || tagName === 'video') linkElsewhere(node as Element)
})
purifier.addHook('afterSanitizeAttributes', node => {
  const element = node as HTMLElement
  if (element.attributes.length) {
    // Reports mark their controls by this class. Any other could borrow the looks of the application's own.
    if (element.classList.contains('btndel')) element.className = 'btndel'
    else element.removeAttribute('class')
    tidyLooks(element)
    const source = element.getAttribute('src')
    if (source) element.setAttribute('src', sourceOf(source))
  }
  rules[element.tagName]?.(element)
})

/** In a typed "x<y" no tag begins. Taken for one that never ends, it would swallow the rest of the text. */
function withLooseSigns(html: string) {
  const end = html.lastIndexOf('>') + 1
  return html.slice(0, end) + html.slice(end).replaceAll('<', '&lt;')
}

/** Markup that people or the service wrote, with everything taken out that could act or reach beyond its place. */
export const clean = (html: string) => purifier.sanitize(withLooseSigns(String(richText(html))), allowed)
