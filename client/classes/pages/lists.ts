import type { Classyear } from '../../../contract/classes/classyear.ts'

/** What is asked about each student of a class. Stops and electives only where the class has any to choose from. */
export const studentFields = ({ busStop, subList }: Classyear) =>
  [
    'studentList.studentID',
    'studentList.rollNo',
    ...(busStop?.length ? (['studentList.bstop'] as const) : []),
    'studentList.feeId',
    ...(subList?.some(each => each.elective) ? (['studentList.electives'] as const) : []),
    'studentList.doj',
    'studentList.dol',
  ] as const
