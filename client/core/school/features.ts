import { mainAmong } from '../../../contract/people/student.ts'
import { type FeatureName, isOn } from '../../../contract/setup/features.ts'
import { ownLists } from '../person/own.ts'
import { roles, school } from '../person/session.ts'
import { state } from '../person/state.ts'
import { Classyear, SchoolOpt, Student } from '../service/caches.ts'

/** The id of a student's main class: from the record, or for a family from its own list. */
const mainClassOf = (student: string | undefined) =>
  mainAmong(Student.findOne(student)?.currClasses)?.classId ??
  ownLists()?.classlist?.find(each => each.studentId === student && each.type === 'Main')?.id

/**
 * Whether the person finds a feature where the screens are now, or with this student: neither the operator nor the school or the class has switched
 * it off.
 */
export const shows = (name: FeatureName, student = state.student): boolean =>
  !!state.school &&
  isOn(name, {
    options: SchoolOpt.findOne({ schoolId: state.school }),
    school: school(),
    class: Classyear.findOne(state.class),
    ownClass: Classyear.findOne(mainClassOf(student)),
    acting: state.role,
    roles: roles.value,
  })
