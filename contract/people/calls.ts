import {
  answers,
  change,
  classId,
  count,
  either,
  employeeId,
  form,
  id,
  method,
  object,
  oneOf,
  optional,
  publication,
  school,
  studentId,
  text,
  textUpTo,
  unheeded,
  was,
  yesNo,
} from '../args.ts'
import { type Directive, directives } from '../files.ts'
import { meant } from '../meant.ts'
import { EmpActionSchema, EmpDeptLocSchema, NewEmployee, NewStudent, StudentActionSchema } from './office.ts'
import { SiblingLink } from './siblings.ts'

const repositoryEntry = object({ id, userl: unheeded })
const address = textUpTo(2000)

export const methods = {
  /** Makes the record, whose id joins the school's code and `studentID`. */
  insStudent: method([form(NewStudent)]),
  /** Notes the last day at school; when it comes, the student leaves all classes. These three answer what to tell. */
  exitStd: method([form(StudentActionSchema), was], answers<string>()),
  stdAddGroup: method([form(StudentActionSchema)], answers<string>()),
  stdRemoveGroup: method([form(StudentActionSchema), optional(meant)], answers<string>()),
  /** The five of a class with the most points. */
  stdBadge: method(
    [school, classId, unheeded],
    answers<{ studentId: string; noOfPoints: number; studentName: string }[]>(),
  ),
  /**
   * Takes a student out of one class with "remove"; with "change" out of all classes and of the school. Who asks and when,
   * the service knows by itself.
   */
  changeStd: method([
    studentId,
    unheeded,
    optional(classId),
    school,
    oneOf('change', 'remove'),
    unheeded,
    optional(meant),
  ]),
  /** Flat records for a spreadsheet: a field's name is its heading. */
  excelLoadData: method([object({ schoolID: school })], answers<Record<string, string>[]>()),
  excelLoadDataClsStd: method([object({ schoolID: school, all: yesNo })], answers<Record<string, string>[]>()),
  /** Answers what to tell the person. */
  addSibling: method([form(SiblingLink)], answers<string>()),
  /**
   * Changes a child's record as a direct write does, and what changes of its family on those of brothers and sisters too, where the
   * same stands. Answers what changes there.
   */
  renewFamily: method([studentId, change, was, optional(meant)], answers<string[]>()),
  /** Making, retiring, placing and ranking employees go as they do for students. */
  insTeacher: method([form(NewEmployee)]),
  removeEmp: method([form(EmpActionSchema), was], answers<string>()),
  empAddGroup: method([form(EmpActionSchema)], answers<string>()),
  empBadge: method([school, unheeded], answers<{ teacherId: string; noOfPoints: number; staffName: string }[]>()),
  /** Notes an employee's department and location from a day on. */
  addStaffDeptLoc: method([form(EmpDeptLocSchema), was]),
  /** Takes an employee, named by `teacherID`, out of the school and all its classes. */
  changeTeacher: method([id, classId, school, unheeded]),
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
  /** The names, numbers and classes of all the school's students. */
  studentshortlist: publication([]),
  /** One of them, as far as the asker may know the student. */
  student1: publication([studentId]),
  /** The cards of a class's students, as far as the school shows them to the asker. */
  studentsbasic: publication([classId]),
  /** A student's record, for those who may open the student's home. */
  studentone: publication([studentId]),
  /** What is noted of a student, of one kind: its `msgType`. The rules of that kind say who gets what. */
  studentother: publication([studentId, text, unheeded]),
  /** One such record, where the rules of its kind give it to the asker. */
  studentotherS: publication([id]),
  /** Pictures and videos for a student or a class. */
  imagesgallery: publication([either(studentId, classId)]),
  /** All the school's galleries, the hidden ones too. */
  imagesgalleryS: publication([]),
  /** Those who work with a class. */
  teachersCls: publication([classId]),
  /** An employee's departments and locations, past and present. */
  getDeptLoc: publication([employeeId]),
  /** The school's employees as colleagues know each other. */
  teachers: publication([]),
  /** No more than their ids and names. */
  teachershortlist: publication([]),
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
