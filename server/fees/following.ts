import { isDeepStrictEqual } from 'node:util'
import { Classes } from '../../contract/classes/kinds.ts'
import { today } from '../../contract/days.ts'
import type { FeeTemplate, FormerTerms } from '../../contract/fees/records.ts'
import type { Meant } from '../../contract/meant.ts'
import { Students } from '../../contract/people/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import type { Terms } from './charges.ts'
import { reprice } from './repricing.ts'

/** What has changed for the fees of some classes, and what somebody means by it. */
export interface Altered {
  /** As they were; a new one wasn't there. */
  classes: FormerTerms['classes']
  /** What they ask by, where that was changed and not the classes themselves. */
  template?: FeeTemplate
  rates?: Terms['rates']
  meant: Meant | undefined
}

/** What a class asks and of whom hangs on these, beside its roll. */
const priced = ['feeTemplate', 'busStop', 'closedOn', 'year', 'typeOfClass'] as const

/** Of several changes to one, the first knows what it was. */
const firstOf = <T extends { _id: string }>(list: readonly T[]) => [
  ...new Map(list.toReversed().map(each => [each._id, each])).values(),
]

/** The accounts follow whatever changes a price or a place. `moved` are the students whose place has changed. */
export function followFees(store: Records, all: readonly Altered[], moved: ReadonlySet<string> = new Set()) {
  const resting = new Set(all.flatMap(({ classes, template, rates }) => (template || rates ? classes : [])))
  const changes = firstOf(all.flatMap(({ classes }) => classes)).map(each => {
    const [{ before }, after] = [each, store.get(Classes, each._id)]
    const isOther = !!before && priced.some(field => !isDeepStrictEqual(before[field], after?.[field]))
    return { ...each, after, isRepriced: isOther || resting.has(each) }
  })
  const charged = changes.flatMap(({ after, isRepriced }) => (isRepriced && after?.studentList) || [])
  const students = groupBy(
    [...new Set([...moved, ...charged.map(line => line._id!)])].flatMap(id => store.get(Students, id) ?? []),
    student => student.schoolID,
  )
  const former: FormerTerms = {
    classes: changes.flatMap(({ _id, before, after }) => (before === after ? [] : { _id, before })),
    templates: firstOf(all.flatMap(({ template }) => template ?? [])),
    rates: all.flatMap(({ rates }) => (rates ? [[...rates]] : []))[0],
    wrong: all.flatMap(({ classes, meant }) => (meant === 'slip' ? classes.map(({ _id }) => _id) : [])),
  }
  const classes = changes.flatMap(({ before, after }) => [before ?? [], after ?? []].flat())
  for (const [schoolID, some] of groupBy(classes, aClass => aClass.schoolID!)) {
    const own = students.get(schoolID)?.map(student => student._id)
    const years = [...new Set(some.flatMap(({ year }) => year ?? []))]
    if (own) reprice(store, { schoolID, day: today(), years, students: own, former })
  }
}
