import type { Doc } from '../../../contract/collections.ts'
import { type Order, type Selector, select } from '../../../contract/query.ts'
import { perVisit } from '../navigation/perVisit.ts'
import { personal } from '../person/state.ts'
import type { Documents } from '../service/documents.ts'

/** One page of a list, and the ways to the others. */
export interface Paged<T> {
  rows: T[]
  /** From 0. */
  page: number
  pages: number
  moveTo(page: number): void
}

/** A page of a list of which only the newest records were asked for. */
export interface PagedSoFar<T> extends Paged<T> {
  /** The list holds as many records as were asked for: there may be more. */
  more: boolean
}

/** How many records more than at first the lists of a page have been asked for. */
export const further = perVisit(0)

/**
 * Splits what a cache holds into pages. Lists that share a pager share its page; it stays while screens come and go. A
 * page that no longer exists becomes the last one that does.
 */
export class Paginator<T extends Doc> {
  readonly #page = personal(0)

  constructor(readonly cache: Documents<T>) {}

  /**
   * `first` is how many of a long list the page asks for at first. Others may be here because another page wanted them: as
   * there would be gaps between these, they don't show.
   */
  find(
    selector?: Selector<T>,
    {
      itemsPerPage = 30,
      first = Infinity,
      ...order
    }: Pick<Order<T>, 'sort'> & { itemsPerPage?: number; first?: number } = {},
  ): PagedSoFar<T> {
    const found = select(this.cache.find(), selector)
    const asked = first + further.value
    const total = Math.min(found.length, asked)
    const pages = Math.ceil(total / itemsPerPage)
    const page = Math.max(0, Math.min(this.#page.value, pages - 1))
    return {
      rows: select(found, {}, order as Order).slice(page * itemsPerPage, Math.min((page + 1) * itemsPerPage, total)),
      page,
      pages,
      more: total === asked,
      moveTo: next => {
        if (next >= 0 && next < pages) this.#page.value = next
      },
    }
  }
}
