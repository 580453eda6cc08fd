import type { Classyear } from '../../../contract/classes/classyear.ts'
import { hasLeft } from '../../../contract/classes/stays.ts'
import type { School } from '../../../contract/setup/school.ts'

/** Who looks at the list of a class. */
export interface Viewer {
  isAdmin: boolean
  /** The role in which the person acts. */
  role: string | undefined
  employee: string | undefined
  /** The person's children, or the person as a student. */
  students: readonly string[]
}

type Switches = Pick<School, 'optSklPhoto' | 'optSklPhotoHide' | 'optSklStdTeacher'> | undefined

/** How much of a student the list shows. While the school's switches are unknown, classmates stay hidden. */
export function shownOf(student: string, { role, students }: Viewer, school: Switches): 'all' | 'no photo' | 'nothing' {
  if (role === 'Teacher' || role === 'SchoolAdmin' || students.includes(student)) return 'all'
  if (!school || school.optSklPhotoHide) return 'nothing'
  return school.optSklPhoto ? 'all' : 'no photo'
}

/** Where a press on a student leads. */
export function openingOf(
  student: string,
  { isAdmin, role, employee, students }: Viewer,
  school: Switches,
  { typeOfClass, classTeacher = [], studentList = [] }: Pick<Classyear, 'typeOfClass' | 'classTeacher' | 'studentList'>,
): 'home' | 'panel' | 'unconfirmed' | 'refused' {
  if (isAdmin) return 'home'
  if (role === 'Parent' || role === 'Student') return students.includes(student) ? 'home' : 'refused'
  const line = studentList.find(each => each._id === student)
  const leadsClass = classTeacher.some(each => each._id === employee && each.headTeacher === 'Class-Teacher')
  const teaches = role === 'Teacher' && (school?.optSklStdTeacher || leadsClass) && !(line && hasLeft(line))
  if (role !== 'SchoolAdmin' && !teaches) return 'refused'
  if (teaches && line?.enteredBy) return 'unconfirmed'
  return typeOfClass === 'Main' ? 'home' : 'panel'
}
