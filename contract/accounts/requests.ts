import type { RecordIn } from '../collections.ts'
import type { Selector } from '../query.ts'
import { literally } from '../words.ts'
import type { AccessRequest } from './workflow.ts'

/** The requests that were raised from one moment up to another and have a text in what was asked, answered or noted. */
export const requestsIn = (from?: Date, before?: Date, search?: string): Selector<RecordIn<'WrkFlw'>> => ({
  type: { $ne: 'studentLeave' },
  ...(from && { creationDate: { $gte: from, $lt: before } }),
  ...(search && { $or: ['rcom', 'astr', 'oreq'].map(field => ({ [field]: { $regex: literally(search) } })) }),
})

type Rule = [field: keyof AccessRequest, letters: number, otherwise: string]

const family: Rule[] = [
  ['preqStudentName', 3, 'Student Name missing or to short'],
  ['preqStudentClass', 1, 'Class missing'],
  ['preqStudentParent', 3, 'Parent Name missing or too short'],
]

/** What a school has to know of those who ask as a parent, an employee or a student. */
const rules = {
  pchk: [...family, ['preqStudentContact', 3, 'Parent Contact No missing or too short']],
  tchk: [
    ['treqTeacherName', 3, 'Teacher/Staff Name missing or to short'],
    ['treqTeacherId', 1, 'Teacher/Staff Id missing'],
    ['treqTeacherContact', 3, 'Contact No missing or too short'],
  ],
  schk: [...family, ['preqStudentContact', 3, 'Contact No missing or too short']],
} satisfies Partial<Record<keyof AccessRequest, Rule[]>>

type Problem = { [F in keyof AccessRequest]?: string } | undefined

/** The first thing that an access request lacks, by field. */
export function accessProblem(request: Partial<AccessRequest>): Problem {
  const { optionType, accessCode, emailCheck = '', mobileCheck = '', pchk, tchk, schk } = request
  if (optionType === 'opt1') return accessCode ? undefined : { accessCode: 'Code too short!' }
  if (optionType === 'opt2') {
    if (!emailCheck && !mobileCheck) return { emailCheck: 'Need to enter MobileNo or EmailID!' }
    if (emailCheck && !emailCheck.includes('@')) return { emailCheck: 'mailid wrong' }
    if (mobileCheck && mobileCheck.length !== 10)
      return { mobileCheck: 'MobileNo wrong. Do not enter country code or prefix with 0' }
    return undefined
  }
  if (schk && (pchk || tchk)) return { schk: 'Student cannot be Parent or Teacher. All other options should be No' }
  const asked = (Object.keys(rules) as (keyof typeof rules)[]).filter(role => request[role])
  const lacking = asked
    .flatMap(role => rules[role])
    .find(([field, letters]) => String(request[field] ?? '').length < letters)
  return lacking && { [lacking[0]]: lacking[2] }
}
