import type { RoleList } from '../accounts/user.ts'
import type { Selector } from '../query.ts'
import type { CampaignMain, CampaignTarget } from './campaign.ts'
import type { Feeling } from './records.ts'

export interface WellbeingMethods {
  /** Brings the profile's list of campaigns to answer up to date. */
  chkcampPresent(now: Date): void
  /** Keeps a check-in, and notes on the profile that this half of the day is answered. */
  gdfUpdate(checkIn: CheckInAnswers): void
}

export interface WellbeingPublications {
  /** Campaigns to which the signed-in user has yet to respond. Of their lists of targets only what stands for the user. */
  camplistopen(): void
}

/** As whom a campaign can ask a person: as a student, for the children, or as an employee. */
const askedAs = (lists: RoleList | undefined): Record<CampaignTarget['type'], string[]> => ({
  Student: (lists?.student && lists.stdlistKey) || [],
  Guardian: (lists?.parent && lists.stdlistKey) || [],
  Staff: lists?.empIdf ? [lists.empIdf] : [],
})

/** Those entries of a campaign's list of targets that stand for a person. */
export function ownTargets({ targetList = [] }: CampaignMain, lists: RoleList | undefined) {
  const asked = askedAs(lists)
  return targetList.filter(({ type, _id }) => asked[type].includes(_id))
}

/** Campaigns in progress to which a person has yet to respond. */
export const toRespond = (lists: RoleList | undefined): Selector => ({
  doctype: 'Main',
  status: 'progress',
  $or: Object.entries(askedAs(lists)).map(([type, ids]) => ({
    targetList: { $elemMatch: { type, _id: { $in: ids }, done: { $ne: true } } },
  })),
})

/** What the daily check-in asks, and about whom. */
export interface CheckIn {
  stdHappyChk: boolean
  staffHappyChk: boolean
  stdCovidChk: boolean
  staffCovidChk: boolean
  student1: boolean
  student2: boolean
  student3: boolean
  staff: boolean
  type1: 'Student' | 'Staff' | 'Parent' | 'StaffParent'
  /** The day where the person is. */
  gdfDt: string
  gdfFlgType: Half
  studentId1?: string
  studentName1?: string
  classes1?: string[]
  studentId2?: string
  studentName2?: string
  classes2?: string[]
  studentId3?: string
  studentName3?: string
  classes3?: string[]
  staffId?: string
  staffName?: string
}

/** Before and after the lessons. */
export type Half = 'Pre' | 'Post'

/** Whom an answer is about: the employee who answers, or the first, second or third student. */
export const places = ['S', '1', '2', '3'] as const
export type Place = (typeof places)[number]

export const personAt = (place: Place, asked: CheckIn) =>
  place === 'S'
    ? { isAsked: asked.staff, id: asked.staffId, name: asked.staffName }
    : { isAsked: asked[`student${place}`], id: asked[`studentId${place}`], name: asked[`studentName${place}`] }

/** How the answers about one person are called on their way. */
export const answerNames = (place: Place) =>
  ({
    mood: `happy${place}`,
    share: `happyChk${place}`,
    reason: `happyChkR${place}`,
    story: `happyChkMsg${place}`,
    help: `happyChk${place}Help`,
    unwell: `covidChk${place}`,
    temperature: `covidTemp${place}`,
    symptoms: `covidMsg${place}`,
  }) as const satisfies Record<keyof Feeling, string>
type AnswerName = ReturnType<typeof answerNames>[keyof Feeling]

export type CheckInAnswers = { [name in AnswerName]?: string | number } & {
  sparm: CheckIn
  schoolID: string
  creationDate: Date
  regDate: string
}
