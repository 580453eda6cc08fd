import { isDeepStrictEqual } from 'node:util'
import type { Doc } from '../../contract/collections.ts'
import { CheckUps } from '../../contract/health/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import { Students } from '../../contract/people/kinds.ts'
import { familyOf, notify } from '../core/outgoing/notify.ts'
import { waysTo } from '../core/outgoing/reach.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'

/** What parents hear of their child's medical records. It may show on a locked phone: nothing of the illness. */

interface Entry extends Doc {
  schoolID: string
  studentName?: string
}

const texts = {
  new: (child: string) => `There is a new medical record for ${child}.`,
  changed: (child: string) => `A medical record of ${child} has been changed.`,
}

/** Answers how many of them that reaches. */
export function tellParents(
  store: Records,
  kind: Kind,
  student: string,
  entry: Entry,
  news: keyof typeof texts = 'new',
) {
  const isCheckUp = kind === CheckUps
  notify(store, familyOf(store, student, 'parent'), {
    student: { ...entry, _id: student },
    text: child =>
      `${texts[news](child)} Please see “${isCheckUp ? 'Tests' : 'Events'}” under “Medical” on your child’s page.`,
    opens: isCheckUp ? { page: 'checkUp', record: entry._id } : { page: 'health' },
    about: { cache: kind.cache, id: entry._id },
  })
  return waysTo(store, store.need(Students, student)).users.length
}

/** Parents who were told of a record may have acted on what it said in these fields. It is gone once they don't see it. */
export function tellOfChange<T extends Entry>(
  store: Records,
  kind: Kind,
  student: string,
  fields: readonly string[],
  [before, after]: [T, T | undefined],
) {
  const said = (entry: object) => new Map(Object.entries(entry).filter(([name]) => fields.includes(name)))
  if (after && isDeepStrictEqual(said(after), said(before))) return
  if (!takeBackNews(store, before._id)) return
  if (after) return void tellParents(store, kind, student, after, 'changed')
  notify(store, familyOf(store, student, 'parent'), {
    student: { ...before, _id: student },
    text: child => `A medical record of ${child} has been taken back. Please don’t go by it any more.`,
  })
}
