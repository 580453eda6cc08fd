import { asking } from '../core/work/actions.ts'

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

/** Whether a form's change takes the tick of "active" away. */
export const makesInactive = ({ set }: { set?: { status?: boolean } }, { status }: { status: boolean }) =>
  status && set?.status === false
