import {
  answers,
  classId,
  form,
  id,
  method,
  oneOf,
  optional,
  publication,
  school,
  studentId,
  text,
  unheeded,
} from '../args.ts'
import { meant } from '../meant.ts'
import { JoiningEmployee, JoiningStudents, NewClass, SchemaGroupMove } from './forms.ts'

/** School, class, the fee template if the office names one, and the student's id in the school; who asks, and when. */
const enrolment = [school, classId, optional(text), id, unheeded, unheeded, unheeded, unheeded] as const

export const methods = {
  insClass: method([form(NewClass)]),
  /** Copies active students to another class; moving also ends their time in this one. Both answer what was done. */
  stdPromoGroup: method([form(SchemaGroupMove)], answers<string>()),
  stdMoveGroup: method([form(SchemaGroupMove), optional(meant)], answers<string>()),
  insertStudentToClass: method([form(JoiningStudents)]),
  insertTeachersToClass: method([form(JoiningEmployee)]),
  /** These take somebody off the class. The employee goes by the id in the school. A student may never have been there. */
  removeStd: method([studentId, unheeded, classId, oneOf('remove'), school, optional(meant)]),
  removeTeacher: method([id, classId, school, oneOf('remove')]),
  /** Puts a student into a class at once: for the office, and for parents where the class allows it. */
  addEnrollAuto: method(enrolment),
  /** Asks the office to do so. */
  addEnrollManual: method(enrolment),
  /** Lists on every student's record the classes, groups and bus routes that have the student. */
  updStdCurrCls: method([school]),
}

export const publications = {
  /** The classes that are open for enrolment; one of them with its fee templates. */
  enrollopt: publication([]),
  enrolloptOne: publication([classId]),
  /** The classes, groups and bus routes that the signed-in user may open. */
  classes1: publication([optional(unheeded)]),
  /** One class, group or bus route. */
  classesone: publication([classId]),
}
