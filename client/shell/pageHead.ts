import type { School } from '../../contract/setup/school.ts'
import type { SklWeb } from '../../contract/website/webPage.ts'
import { inPhone } from '../core/device/index.ts'

type Attributes = Record<string, string>

/** The tags that a school's record asks for. What else it holds, such as a way to another site, is left out. */
function metaTags({ seotitle, seodesc, seourl, seometa }: Partial<School>): Attributes[] {
  if (!seotitle) return []
  const both = (what: string, content: string) => [
    { property: `og:${what}`, content },
    { property: `twitter:${what}`, content },
  ]
  return [
    ...both('title', seotitle),
    ...(seodesc ? [{ name: 'description', content: seodesc }, ...both('description', seodesc)] : []),
    ...(seourl ? both('url', seourl) : []),
    ...furtherTags(seometa),
  ]
}

function furtherTags(json = '[]'): Attributes[] {
  try {
    const tags: unknown = JSON.parse(json)
    if (!Array.isArray(tags)) return []
    return tags.flatMap(({ name, property, content }: Attributes) =>
      content && (name || property) ? [{ ...(name ? { name } : { property: property! }), content }] : [],
    )
  } catch {
    return []
  }
}

let put: string | undefined

/** Puts the school's title, tags and icon into the page's head; on the web only. */
export function putHead(school: School | undefined) {
  const tags = school ? metaTags(school) : []
  const now = JSON.stringify([tags, school?.pcloudlogofav])
  if (inPhone || now === put) return
  put = now
  for (const old of document.head.querySelectorAll('meta[data-school]')) old.remove()
  if (!tags.length) return
  document.title = school!.seotitle!
  for (const tag of tags) document.head.append(element('meta', tag))
  if (school!.pcloudlogofav) document.head.querySelector('link[rel=icon]')?.setAttribute('href', school!.pcloudlogofav)
}

function element(name: string, attributes: Attributes) {
  const made = document.createElement(name)
  made.dataset.school = ''
  for (const [attribute, value] of Object.entries(attributes)) made.setAttribute(attribute, value)
  return made
}

const key = 'orbilane.colour'
let applied: string | undefined

/**
 * Dresses the page in the school's colour. Whatever it is, texts can be read: those on the bar turn dark or light, and
 * what else is drawn in it takes a shade that is dark enough. Until the school's record is here, last time's colour holds.
 */
export function applySchoolColour(web: Pick<SklWeb, 'sklNavClr'> | undefined) {
  const colour = (web ? web.sklNavClr : localStorage.getItem(key)) ?? ''
  if (colour === applied) return
  applied = colour
  if (colour) localStorage.setItem(key, colour)
  else localStorage.removeItem(key)
  const shades = {
    '--bar': colour,
    '--bar-content': `oklch(from ${colour} clamp(0.2, (0.68 - l) * 1000, 0.99) 0 0)`,
    '--color-primary': `oklch(from ${colour} min(l, 0.48) min(c, 0.18) h)`,
  }
  const { style } = document.documentElement
  for (const [name, value] of Object.entries(shades))
    if (CSS.supports('color', colour)) style.setProperty(name, value)
    else style.removeProperty(name)
}
