import type { Subject } from '../person/state.ts'

/**
 * The one way in which ids get into an address, for one may be "2024/002". They fill its path in their order; what else the
 * page is to be about comes last:
 *
 *     linkTo('/stdHome/:id', id)
 *     linkTo('/stdInfoMain', { student: id })
 *
 * What a link leaves out is what the page that shows it is about.
 */
export function linkTo(path: string, ...about: (string | number | Partial<Subject>)[]) {
  const query = new URLSearchParams()
  const ids = about.flatMap(each => (typeof each === 'object' ? [] : each))
  for (const [part, id] of about.flatMap(each => (typeof each === 'object' ? Object.entries(each) : [])))
    if (id) query.set(part === 'school' ? 's' : part, id)
  const address = path.replace(/:\w+/g, () => encodeURIComponent(ids.shift()!))
  return query.size ? `${address}?${query}` : address
}
