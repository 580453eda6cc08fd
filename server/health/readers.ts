import { isOwnStudent, management } from '../../contract/access.ts'
import { infirmary } from '../../contract/health/events.ts'
import { type Context, Refused } from '../core/access.ts'

/** Those who look after the health of the whole school. */
export const carers = [...infirmary, ...management]

/** Parents, and the students themselves unless the school has switched that off. */
export const isFamily = ({ asker: { role }, school }: Context, studentId: string) =>
  isOwnStudent(role, studentId) && (!!role?.parent || school().optSklStudentMedical !== false)

/** The staff of the class in which a record was made, and of the class that the student is in now. */
export const teaches = ({ store, opensClass }: Context, studentId: string, classId: string) =>
  opensClass(classId, 'staff') ||
  !!store
    .get('Student', studentId)
    ?.currClasses?.some(each => each.type === 'Main' && opensClass(each.classId, 'staff'))

/** A student about whom the asker may ask. Which of the records then show is for their rules to say. */
export function patientOf({ store, is, opensStudent, opensClass }: Context, studentId: string) {
  const student = store.get('Student', studentId)
  const isServed = student?.currClasses?.some(each => opensClass(each.classId, 'staff'))
  if (!student || !(is(carers) || opensStudent(studentId) || isServed)) throw new Refused()
  return student
}
