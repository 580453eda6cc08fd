import type { Doc } from '../collections.ts'
import { type Day, schoolDay } from '../days.ts'
import { choice, type Look, text } from '../fields.ts'
import type { Directive } from '../files.ts'

/** What homework, class work and assessments have in common. */

export const grades = [
  ...Array.from({ length: 12 }, (_, index) => `Grade${index + 1}`),
  'GradeKG',
  'GradePreKG',
  'Others',
]

export const grade = (label: string) => choice(label, grades)

/** People press on it: it leads to the web or to a stored file, and runs nothing. */
export const webAddress = (label: string, look: Look = {}) =>
  text(label, { like: /^(https?:\/\/\S|\/[^/\\])/i, message: 'must begin with https:// or http://', ...look })

/** One file, of which the record keeps the address. */
export const attachment = (label: string, directive: Directive = 'otherLoad') =>
  webAddress(label, { input: 'files', upload: [{ directive }] })

/** Where an item stands in the syllabus. */
export interface Topic extends Doc {
  shortDesc: string
  subId?: string
  subject?: string
  lesson?: string
  subtopic?: string
  keywords?: string
  gradeId?: string
  docType?: string
}

/** The service says it. `creationId` is the employee, `creationUId` the account. */
export interface Authored {
  createdDt?: Date
  creationId?: string
  creationBy?: string
  creationUId?: string
}

/** Given to a class from one day to another. Only methods change this. */
export interface Assigned {
  show?: boolean
  relDt?: Day
  submitDt?: Day
  /** The item that it is a copy of, also by way of the repository. */
  sourceId?: string
}

/** The day of submission itself still counts. */
export const isPastDue = ({ submitDt }: Assigned) => !!submitDt && submitDt < schoolDay()

export function datesProblem(relDt: Day | undefined, submitDt: Day | undefined) {
  if (!relDt || !submitDt) return 'Both dates are needed.'
  if (submitDt < relDt) return 'The submit date can’t be before the release date.'
}

/** Stands in place of a student, where the whole class is meant. */
export const wholeClass = 'DUMMY'

export interface SubjectGroup {
  subject: string
  lessons: {
    lesson: string
    /** How many topics there are, and how many of them are answered. */
    totcnt: number
    anscnt: number
    topics: { _id: string; shortDesc: string; ans: boolean }[]
  }[]
}

/** Its text is markup. What opens something holds an element of the class `btntreedet` with its id in `data-id`. */
export interface TreeNode {
  text: string
  nodes?: TreeNode[]
}

/** The items of a class as a skyline and as folders. */
export interface Views {
  n: SubjectGroup[]
  f: TreeNode[]
}
