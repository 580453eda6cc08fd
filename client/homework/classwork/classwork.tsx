import { isStaff } from '../../core/person/acting.ts'
import ClsWorklistStd from './clsWorklistStd.tsx'
import ClsWorklistTeach from './clsWorklistTeach.tsx'

/** The class work of the class in context, as fits the role in which the person acts. */
export default function Classwork() {
  return isStaff() ? <ClsWorklistTeach /> : <ClsWorklistStd />
}
