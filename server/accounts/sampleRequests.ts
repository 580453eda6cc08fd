/*
 * Fills the sample school's office with requests: a run of everyday wishes in different states, an
 * old one, and one each for access, enrolment and a fee. They all pass through ask, which takes
 * the asker's names from their account, so the accounts must exist first. One more account is made
 * here for somebody who has no role yet. The last three copy their details from students, classes
 * and fees in the sample, so that they fit real records.
 */
import { Accounts, OfficeRequests } from '../../contract/accounts/kinds.ts'
import type { OfficeRequest } from '../../contract/accounts/workflow.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { isMember } from '../../contract/classes/stays.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Sample } from '../sample/sample.ts'

/**
 * A request's kind must be given. Everything else is optional, because ask fills in the rest.
 */
type Content = Pick<OfficeRequest, 'wrkType'> & Partial<OfficeRequest>

const wishes: Content[] = [
  { wrkType: 'Others', rdesc: 'Copy of the birth certificate', oreq: 'Could we have it back for the passport office?' },
  { wrkType: 'EnrollA', rdesc: 'Football on Tuesdays', oreq: 'Our son would like to join. Is there a place?' },
  { wrkType: 'FeeA', rdesc: 'Sibling discount', oreq: 'Two of ours are with you now. <b>Does the discount apply?</b>' },
  { wrkType: 'Others', rdesc: 'New address', oreq: 'We have moved to 7 Mango Grove. Please note it for the bus.' },
]

/** What people have asked the office for in the last weeks, and what it has answered. */
export default function requests({ add, all, get, at, pick, student, year }: Sample) {
  const answer = {
    rcom: 'Done. Please write again if anything is missing.',
    rid: 'user-principal',
    rby: 'Meenakshi Rao',
  }
  // The spreads at the end build on each other: the usual answer comes first, Clarification then
  // replaces its rcom, and content can override both. The answer is dated one day after the
  // question, as 5 days ago is answered at -4. A question of today would be answered tomorrow, so
  // those stay in progress.
  const ask = (
    id: string,
    userId: string,
    daysAgo: number,
    content: Content,
    rst: OfficeRequest['rst'] = 'in Progress',
  ) => {
    const { username, profile } = get(Accounts, userId)
    const creationDate = at(-daysAgo, '10:00')
    // The reference is the day of creation and five characters from the id, filled up with 7 on
    // the left. So 3 ends in 77773, old in 77OLD, and access is cut to ACCES.
    add(OfficeRequests, {
      _id: `GRN-request-${id}`,
      schoolID: 'GRN',
      creationId: userId,
      creationBy: profile!.userName!,
      creationDate,
      ref: `${creationDate.toISOString().slice(0, 10)}-${id.slice(0, 5).toUpperCase().padStart(5, '7')}`,
      astr: `${profile!.userName} (${username})`,
      rst,
      ...(rst !== 'in Progress' && { ...answer, rdt: at(1 - daysAgo) }),
      ...(rst === 'Clarification' && {
        rcom: 'Please tell us the names and classes of the children whom it concerns.',
      }),
      ...content,
    })
  }

  const families = ['user-parent', 'user-parent2', 'user-staffparent']
  // Three families and four wishes take turns, so a pair comes back after 12 requests. Numbers 4,
  // 9, 14 and 19 are completed, 3, 10 and 17 need clarification, and the other 15 are in progress.
  for (let i = 0; i < 22; i++)
    ask(
      `${i}`,
      families[i % 3]!,
      1 + i,
      wishes[i % wishes.length]!,
      i % 5 === 4 ? 'Completed' : i % 7 === 3 ? 'Clarification' : 'in Progress',
    )
  ask('old', 'user-parent', 50, wishes[0]!, 'Completed')

  // This account has neither a school in its profile nor a role record, and must be added before
  // ask looks it up.
  add(Accounts, {
    _id: 'user-hopeful',
    username: 'hopeful',
    emails: [{ address: 'hopeful@orbilane.example', verified: true }],
    createdAt: at(-1),
    profile: { userName: 'Vivek Rana' },
    contactIds: {},
  })
  // Only a student of GRN with a status set is picked, and the request repeats that student's own
  // details, so the office can find who is meant.
  const child = pick(all(Students).filter(each => each.schoolID === 'GRN' && each.status))
  const [father] = child.contact!
  ask('access', 'user-hopeful', 0, {
    wrkType: 'AccessReq',
    optionType: 'opt3',
    pchk: true,
    preqStudentName: child.studentName,
    preqStudentClass: child.currClasses![0]!.cls,
    preqStudentReg: child.admissionNo,
    preqStudentParent: father!.name,
    preqStudentContact: father!.mobileNo,
  })

  const pupil = student('Zoya Sheikh')
  const groups = all(Classes).filter(each => ['Sport', 'Extra', 'Other'].includes(each.typeOfClass!))
  // The group must be one that the pupil isn't in yet, or there would be nothing to enrol in. The
  // sample has to contain such a group, as its fields are read without a check.
  const group = groups.find(each => each.schoolID === 'GRN' && !isMember(each, pupil.studentID))!
  ask('enroll', 'user-parent2', 0, {
    wrkType: 'Enroll',
    rdesc: `Enrolment in ${group.classDescription}`,
    wrkOj: {
      desc: `${pupil.studentName} (${pupil.studentID}) would like to join ${group.classDescription}.`,
      classId: group._id,
      studentId: pupil.studentID,
    },
  })

  // The fee record's key is the student's _id and the year, joined by a hyphen.
  const { _id: studentFeeKey, feePay = [] } = get(StudentFees, `${pupil._id}-${year}`)
  // At most two payments are taken, each as a copy with the whole payIn as the amount to pay, so
  // the stored fee record keeps its own.
  ask('fee', 'user-parent2', 1, {
    wrkType: 'Fee',
    rdesc: 'Paid at the bank on Monday, receipt 4471',
    wrkOj: {
      studentName: pupil.studentName,
      studentKey: pupil._id,
      studentFeeKey,
      paylist: feePay.slice(0, 2).map(each => ({ ...each, amtToPay: each.payIn })),
    },
  })
}
