import {
  answers,
  classId,
  count,
  either,
  employeeId,
  form,
  id,
  method,
  object,
  oneOf,
  publication,
  school,
  studentId,
  text,
  textUpTo,
  unheeded,
  yesNo,
} from '../args.ts'
import { type Directive, directives } from '../files.ts'
import { SiblingLink } from './siblings.ts'

const repositoryEntry = object({ id, userl: unheeded })
const address = textUpTo(2000)

export const methods = {
  /**
   * Takes a student out of one class with "remove"; with "change" out of all classes and of the school. Who asks and when,
   * the service knows by itself.
   */
  changeStd: method([studentId, unheeded, classId, school, oneOf('change', 'remove'), unheeded]),
  /** Flat records for a spreadsheet: a field's name is its heading. */
  excelLoadData: method([object({ schoolID: school })], answers<Record<string, string>[]>()),
  excelLoadDataClsStd: method([object({ schoolID: school, all: yesNo })], answers<Record<string, string>[]>()),
  /** Answers what to tell the person. */
  addSibling: method([form(SiblingLink)], answers<string>()),
  /** Gathers anew the classes and groups on an employee's record. */
  getTeachClassList: method([employeeId]),
  /** Take an entry out of the school's repository of pictures, or of that of other files. Its files stay: texts show them. */
  repdel1: method([repositoryEntry]),
  repdel2: method([repositoryEntry]),
  /** File a photo or a video that was just uploaded in the school's repositories. */
  cameraload: method([address]),
  videoload: method([address]),
  /**
   * Asks to store a file. Answers the address that its bytes go to, once, in a PUT request; from then on the file is
   * found there.
   */
  upload: method(
    [oneOf(...(Object.keys(directives) as Directive[])), object({ name: text, type: text, size: count })],
    answers<string>(),
  ),
}

export const publications = {
  /** The students of a class as those who teach them know them. */
  studentsbasic: publication([classId]),
  /** A student's record, for those who may open the student's home. */
  studentone: publication([studentId]),
  /** What is noted of a student, of one kind: its `msgType`. The rules of that kind say who gets what. */
  studentother: publication([studentId, text, unheeded]),
  /** One such record, where the rules of its kind give it to the asker. */
  studentotherS: publication([id]),
  /** Pictures and videos for a student or a class. */
  imagesgallery: publication([either(studentId, classId)]),
  /** The school's employees as colleagues know each other. */
  teachers: publication([]),
  /** One of them. */
  teachershortlistone: publication([employeeId]),
  /** An employee's whole record, for the employee and the school's management. */
  teacherSingle: publication([employeeId]),
  /** The badges that an employee was given. */
  awardsTeach: publication([employeeId]),
  /** The school's repository of pictures. */
  filerepC: publication([]),
  /** The school's repository of other files. */
  filerepF: publication([]),
}
