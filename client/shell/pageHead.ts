import type { School } from '../../contract/records/school.ts'
import { inPhone } from '../core/device/index.ts'

type Attributes = Record<string, string>

/** The tags that a school's record asks for. What else it holds, such as a way to another site, is left out. */
export function metaTags({ seotitle, seodesc, seourl, seometa }: Partial<School>): Attributes[] {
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
