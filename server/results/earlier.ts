import { isDeepStrictEqual } from 'node:util'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'

/**
 * Takes over what was stored before report cards bore the id of their report: they had its name and terms. Whose report is issued again
 * would have two cards, and the teacher's remarks on the old one.
 */
export function daily({ withoutRules: store }: Records) {
  const reports = groupBy(store.find(MarkSheets, { status: 'PrepLoad' }), report => report.classId)
  for (const card of store.find(ResultSheets, { loadMarks: { $exists: true } })) {
    const ofClass = reports.get(card.classId) ?? []
    if (ofClass.some(({ _id }) => _id === card.reference)) continue
    const terms = new Set(card.loadMarks!.flatMap(grid => grid.term ?? []))
    const own = ofClass.find(
      ({ description, termIdA }) =>
        description === card.resType && (!terms.size || isDeepStrictEqual(terms, new Set(termIdA))),
    )
    if (own) store.put(ResultSheets, { ...card, reference: own._id })
  }
  for (const report of [...reports.values()].flat()) {
    const { c1section, termIdA = [] } = report
    // A section that named no terms meant those of that day.
    const sections =
      c1section && (c1section.length ? c1section : [{}]).map(each => ({ termOrder: `${termIdA}`, ...each }))
    if (!isDeepStrictEqual(sections, c1section)) store.put(MarkSheets, { ...report, c1section: sections })
  }
}
