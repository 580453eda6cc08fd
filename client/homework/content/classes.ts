import { takersOf } from '../../../contract/classes/electives.ts'
import { type AnyDay, today } from '../../../contract/days.ts'
import type { Topic } from '../../../contract/homework/content.ts'
import { labelOf } from '../../../contract/reports/classChoice.ts'
import { acting } from '../../core/person/acting.ts'
import { ownLists } from '../../core/person/own.ts'
import { usrRole } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Classyear } from '../../core/service/caches.ts'

/** The own child, or oneself, whom the page is about. What was answered in a class outlives the place in it. */
export const ownStudent = () => ownLists()?.stdlist?.find(each => each.id === state.student)

/** Whether something in this subject is for the own child too: others may have chosen it in place of the child's elective. */
export function isForOwn({ subId }: Pick<Topic, 'subId'>, day: AnyDay = today()) {
  const aClass = Classyear.findOne(state.class)
  const own = aClass?.studentList?.find(line => line._id === ownStudent()?.id)
  return !aClass || !own || takersOf(aClass, subId)(own, day)
}

/** The class that a page is about, and for a parent the child: two may be in one class. */
export function classAndChild(classId = state.class) {
  const child = acting.value === 'Parent' && classId === state.class && ownStudent()?.studentName
  return child ? `${child} · ${formatcls(classId)}` : formatcls(classId)
}

/** Offers the subjects of the class in context. */
export const subjectLook = {
  input: 'select',
  missing: 'Subject not entered',
  choices: { pick: 'classSubjects' },
} as const

/** The classes that something can be copied into. */
export function copyTargets(mainOnly?: boolean) {
  const role = usrRole.value
  // A teacher who is a parent too knows the children's classes, and doesn't teach them.
  const visited = role?.admin || role?.seniorMgmt ? [] : (role?.alist?.addInfo?.classlistKey ?? [])
  const served = role?.alist?.addInfo?.classtlistKey ?? []
  return Classyear.find(
    { schoolID: state.school, status: true, ...(mainOnly && { typeOfClass: 'Main' }) },
    { sort: { _id: 1 } },
  )
    .filter(({ _id }) => served.includes(_id) || !visited.includes(_id))
    .map(each => ({ value: each._id, label: labelOf(each) }))
}
