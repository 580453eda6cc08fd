import type { RollLine } from '../../contract/classes/classyear.ts'
import { hasLeft, leavesNoTrace } from '../../contract/classes/stays.ts'
import { formatDay } from '../../contract/days.ts'
import { type Meant, meanings } from '../../contract/meant.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { type Asking, asking } from '../core/work/actions.ts'

/** The questions before somebody is made inactive, by a button or by the tick in a form. */

export const askStudentLeft = asking.toDelete(
  'Change Status to Inactive only when a Student has left School. This will also remove Student from other classes if present in them.',
  'Yes, Change status to inactive!',
)

export const askEmployeeLeft = asking.toDelete(
  'Change Status to Inactive only when a Teacher has left School. This will also remove Teacher from other classes if present in them. The sign-in loses its staff roles.',
  'Yes, Change status!',
)

/** Before a student is taken off a class: a place that was given by mistake leaves no fees and no absences. */
export const askOffClass = (student: string, of: string) =>
  asking.meant(`${student} in ${of}`, {
    change: 'Leaves today. Fees and attendance until now stay.',
    slip: 'Was never there. Fees and absences of this class go too.',
  })()

/** The same for lines of the class's list. Who has left stays there for the days before, unless that was never so. */
export const askOffRoll = async (students: RollLine[], of: string): Promise<Meant | undefined> => {
  const names = students.map(studentCalled).join(', ')
  if (students.some(hasLeft)) {
    const text = `Who was in ${of} stays listed, for the days there. Were these never there? Then fees and absences of this class go too: ${names}`
    return (await asking.toDelete(text, 'Was never there')()) && 'slip'
  }
  if (!students.every(leavesNoTrace)) return askOffClass(names, of)
  return (await asking.toDelete(`This removes from the class: ${names}`, 'Yes, remove!')()) && 'slip'
}

/**
 * The question that goes with the tick for "active", where a form changes that: whether somebody has left, or whether the
 * leaving was a mistake. Without an answer nothing is saved.
 */
export async function askActive(
  { set }: { set?: { status?: boolean } },
  { status, dol, leaving }: Pick<Student | Teacher, 'status' | 'dol' | 'leaving'>,
  askLeft: Asking<true>,
): Promise<Meant | undefined> {
  if (set?.status === undefined || set.status === status) return 'change'
  if (!set.status) return (await askLeft()) && 'change'
  if (!leaving) return 'change'
  return asking.meant(`Left on ${formatDay(dol)}`, meanings.return)()
}
