import type { Feeling } from './records.ts'

/** What the daily check-in asks, and about whom. */
export interface CheckIn
  extends Record<`student${Place}`, boolean>,
    Partial<Record<`studentId${Place}` | `studentName${Place}`, string>>,
    Partial<Record<`classes${Place}`, string[]>> {
  stdHappyChk: boolean
  staffHappyChk: boolean
  stdCovidChk: boolean
  staffCovidChk: boolean
  staff: boolean
  type1: 'Student' | 'Staff' | 'Parent' | 'StaffParent'
  /** The day where the person is. */
  gdfDt: string
  gdfFlgType: Half
  staffId?: string
  staffName?: string
}

/** Before and after the lessons. */
export type Half = 'Pre' | 'Post'

/** Whom an answer is about: the employee who answers, or the first, second or third student. */
export const everybody = ['S', '1', '2', '3'] as const
export type Whom = (typeof everybody)[number]
type Place = Exclude<Whom, 'S'>

export const personAt = (whom: Whom, asked: Partial<CheckIn>) =>
  whom === 'S'
    ? { isAsked: asked.staff, id: asked.staffId, name: asked.staffName }
    : { isAsked: asked[`student${whom}`], id: asked[`studentId${whom}`], name: asked[`studentName${whom}`] }

/** How the answers about one person are called on their way. */
export const answerNames = (whom: Whom) =>
  ({
    mood: `happy${whom}`,
    share: `happyChk${whom}`,
    reason: `happyChkR${whom}`,
    story: `happyChkMsg${whom}`,
    help: `happyChk${whom}Help`,
    unwell: `covidChk${whom}`,
    temperature: `covidTemp${whom}`,
    symptoms: `covidMsg${whom}`,
  }) as const satisfies Record<keyof Feeling, string>
export type AnswerName = ReturnType<typeof answerNames>[keyof Feeling]
