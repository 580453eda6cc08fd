import { list, type RecordOf, record, required, text } from '../fields.ts'

/** Students who are brothers and sisters, by their `studentID`; the first by the id of the record. */
export const SiblingLink = record({
  studentId: required(text()),
  sibling: required(list(text(), 'Brothers and sisters', { min: 1, input: 'search' })),
})
export type SiblingLink = RecordOf<typeof SiblingLink>

export interface PeopleMethods {
  /**
   * Takes a student out of one class with "remove"; with "change" out of all classes and of the school. Who asks and when,
   * the service knows by itself.
   */
  changeStd(
    student: string,
    studentID: string,
    classId: string,
    school: string,
    action: 'change' | 'remove',
    now: Date,
  ): void
  /** Answers what to tell the person. */
  addSibling(link: SiblingLink): string
  /** Gathers anew the classes and groups on an employee's record. */
  getTeachClassList(employee: string): void
  /** Take an entry out of the school's repository of pictures, or of that of other files. Its files stay: texts show them. */
  repdel1(entry: RepositoryEntry): void
  repdel2(entry: RepositoryEntry): void
  /** File a photo or a video that was just uploaded in the school's repositories. */
  cameraload(address: string): void
  videoload(address: string): void
}

export interface RepositoryEntry {
  id: string
  /** Who asks; services go by the session instead. */
  userl: string
}

export interface PeoplePublications {
  /** The students of a class as those who teach them know them. */
  studentsbasic(classId: string): void
  /** A student's record, for those who may open the student's home. */
  studentone(student: string): void
  /** Pictures and videos for a student or a class. */
  imagesgallery(id: string): void
  /** The school's employees as colleagues know each other. */
  teachers(): void
  /** One of them. */
  teachershortlistone(employee: string): void
  /** An employee's whole record, for the employee and the school's management. */
  teacherSingle(employee: string): void
  /** The badges that an employee was given. */
  awardsTeach(employee: string): void
  /** The school's repository of pictures. */
  filerepC(): void
  /** The school's repository of other files. */
  filerepF(): void
}
