import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { runningFirst, withYear } from '../../../contract/classes/years.ts'
import type { Selector } from '../../../contract/query.ts'
import { school } from '../person/session.ts'
import { state } from '../person/state.ts'
import { Classyear } from '../service/caches.ts'

/** The school's active classes to choose from: the running year's first, and with their year where there are two. */
export function classChoices(labelOf: (of: ClassRecord) => string, selector?: Selector<ClassRecord>) {
  const classes = Classyear.find(
    { schoolID: state.school, status: true, ...selector },
    { sort: { class1: 1, section: 1 } },
  )
  return runningFirst(classes, school()?.currYear).map(of => ({
    value: of._id,
    label: withYear(labelOf(of), of, classes),
  }))
}
