import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays } from '../../contract/days.ts'
import type { Acting } from '../core/rights/writer.ts'
import type { Sample } from '../sample/sample.ts'
import { authored } from './content.ts'

/** The classes of the families that can sign in, and who sets their work. */
const taughtBy = { '5-A': 'teacher', '1-A': 'staffparent', '2-A': 'principal', '4-A': 'principal', '8-A': 'principal' }

export interface SampleClass {
  of: Classyear
  teacher: Acting
  /** Those whose families can sign in, and some of the others. */
  known: RollLine[]
  others: RollLine[]
}

export function sampleClasses(sample: Sample): SampleClass[] {
  const signedUp = new Set(sample.all(RoleRecords).flatMap(role => role.alist?.addInfo?.stdlistKey ?? []))
  return Object.entries(taughtBy).map(([name, username]) => {
    const aClass = sample.get(Classes, `GRN-${sample.year}-${name}`)
    const students = aClass.studentList ?? []
    return {
      of: aClass,
      teacher: sample.as(username),
      known: students.filter(each => signedUp.has(each._id!)),
      others: students.filter(each => !signedUp.has(each._id!)).slice(0, name === '5-A' ? 16 : 6),
    }
  })
}

export const topicIn = (aClass: Classyear, subId: string, lesson: string) => ({
  schoolID: aClass.schoolID!,
  gradeId: `Grade${aClass.class1}`,
  subId,
  subject: aClass.subList!.find(each => each.subId === subId)!.subject,
  lesson,
})

/** Given and due so many days from today; without them it is still being written. */
export type Days = [given: number, due: number]

export const assigned = (sample: Sample, { of, teacher }: SampleClass, days: Days | undefined) => ({
  ...authored(teacher, sample.at((days?.[0] ?? 0) - 1, '16:00')),
  classId: of._id,
  show: !!days,
  ...(days && { relDt: addDays(sample.today, days[0]), submitDt: addDays(sample.today, days[1]) }),
})

/** The main classes of the school, one of each grade. */
export const oneOfEachGrade = (sample: Sample) =>
  sample.store.find(Classes, { schoolID: 'GRN', year: sample.year, typeOfClass: 'Main', section: 'A' })
