import type { Classyear as ClassRecord, RollLine } from '../../../contract/classes/classyear.ts'
import { presentIn } from '../../../contract/classes/stays.ts'
import { runningFirst, withYear } from '../../../contract/classes/years.ts'
import { studentCalled } from '../../../contract/people/names.ts'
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

/** The students of the class in context to choose from, each by the name and what tells it from others. */
export const studentChoices = (more: (line: RollLine) => string) =>
  presentIn(Classyear.findOne(state.class)).map(line => ({
    value: `${state.school}-${line.studentID}`,
    label: `${studentCalled(line)} ${more(line)}`,
  }))
