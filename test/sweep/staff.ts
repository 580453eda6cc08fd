import { Classes } from '../../contract/classes/kinds.ts'
import type { Cache } from '../../contract/collections.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import type { Method } from '../../contract/index.ts'
import type { Kind } from '../../contract/kind.ts'
import { schoolOf } from '../../contract/kinds.ts'
import { PtmAttendances } from '../../contract/meetings/kinds.ts'
import { actingLine } from '../../contract/messages/audiences.ts'
import { Galleries } from '../../contract/people/pictures.ts'
import type { Student } from '../../contract/people/student.ts'
import { connectTo } from '../client.ts'
import type { School } from '../server.ts'
import {
  type Intruder,
  isAmong,
  mentioning,
  mentioningPeople,
  neighbour,
  numberOf,
  partyOf,
  victims,
} from './intruders.ts'
import type { Records, Stored } from './records.ts'

/** Intruders from the school's own staff. */

type Person = 'driver' | 'tailor' | 'teacher'

/** With the switches that open students to the staff on or off. What is closed to a teacher then is closed to the others too. */
export const colleagues: [title: string, Person, isOn: boolean][] = [
  ['the driver', 'driver', true],
  ['the tailor', 'tailor', true],
  ['a teacher of other classes', 'teacher', true],
  ['a teacher of other classes, with the switches off', 'teacher', false],
]

/** What all staff may read of any child. */
const forStaff: Kind[] = [Galleries, PtmAttendances]

/** What somebody reads, keeps and asks for any child, in the way of work. */
const work: Record<Person, { reads?: Kind[]; keeps?: Cache[]; asks?: Method[] }> = {
  driver: {},
  tailor: { reads: [Classes], keeps: ['StudentExtra'], asks: ['getMeasure'] },
  teacher: { keeps: ['ResGallery'] },
}

/** The list of students, which leaves out the home, the allergies and the family's papers. */
function listed(
  {
    contact,
    address,
    allergies,
    aadharID,
    siblingDetails,
    transportContact,
    mailID,
    studentMobileNo,
    ...card
  }: Student,
  isOn: boolean,
) {
  return isOn ? [card, contact, mailID, studentMobileNo] : [card, contact?.map(each => each.name)]
}

/** Sets the switches, and takes the teacher out of the classes of the family's children. */
async function prepare(school: School, records: Records, person: Person, isOn: boolean) {
  const operator = await connectTo(school, 'operator')
  const set = { optSklStdTeacher: isOn, optSklTeachNoInfo: isOn, optSklAllowTeacherCreateId: isOn }
  const options = records.of('SchoolOpt').find(each => each.schoolId === 'GRN')!
  const outcomes = [
    await operator.write('school', { update: 'GRN', change: { set } }),
    await operator.write('schoolopt', { update: options._id, change: { set: { optSclStaffStd: isOn } } }),
  ]
  const theirs = partyOf(records, victims.family).classId
  const number = numberOf(partyOf(records, person).employeeId[0]!)
  for (const classId of person === 'teacher' ? servedBy(records, person) : [])
    if (theirs.includes(classId)) outcomes.push(await operator.call('removeTeacher', number, classId, 'GRN', 'remove'))
  operator.close()
  for (const { error } of outcomes) if (error) throw new Error(error.text)
  records.changes()
}

const servedBy = (records: Records, person: Person) =>
  records.of('UsrRole').find(role => role.userId === `user-${person}`)!.alist!.addInfo!.classtlistKey!

/** An employee, to whom those of the family's children are closed that he or she has nothing to do with. */
export async function colleague(school: School, records: Records, person: Person, isOn: boolean): Promise<Intruder> {
  await prepare(school, records, person, isOn)
  const { reads = [], keeps = [], asks } = work[person]
  const served = servedBy(records, person)
  const own = { ...partyOf(records, person), classId: served }
  const family = partyOf(records, victims.family)
  const children = records
    .of('Student')
    .filter(each => family.studentId.includes(each._id) && !each.currClasses?.some(of => served.includes(of.classId!)))
  const victim = {
    ...family,
    studentId: children.map(each => each._id),
    classId: children.flatMap(each => each.currClasses!.map(of => of.classId!)),
    employeeId: partyOf(records, 'staffparent').employeeId,
  }
  const [namesThem, namesOurClass] = [mentioningPeople({ ...victim, userId: [] }), mentioning(served)]
  // What they wrote for these children in the past stays theirs.
  const namesUs = mentioning([...own.userId, ...own.employeeId, ...own.employeeId.map(numberOf)])
  const written = new Set([...records.all.values()].filter(namesUs).map(each => each.record._id))
  const isVictims = (stored: Stored) =>
    schoolOf(stored.cache, stored.record) === victim.school[0] &&
    namesThem(stored) &&
    !namesOurClass(stored) &&
    !keeps.includes(stored.cache) &&
    !written.has(stored.record._id)
  const partOf = (stored: Stored) =>
    stored.cache === 'Student'
      ? listed(stored.record as unknown as Student, isOn)
      : isAmong([...forStaff, ...reads], stored) && stored.record
  return {
    person,
    asks,
    own,
    victim,
    isVictims,
    partOf,
    isClosed: isVictims,
    isOwn: stored => !isVictims(stored),
    mayRead: stored => !isVictims(stored) || !!partOf(stored),
  }
}

/**
 * A parent who was a teacher until yesterday. What she wrote as one is the school's, though she may like a message that her
 * child's class has got, and take back what she has asked of the office.
 */
export async function former(school: School, records: Records): Promise<Intruder> {
  const person = 'staffparent'
  const { userId, employeeId } = partyOf(records, person)
  const [teacher, principal] = [await connectTo(school, person), await connectTo(school, 'principal')]
  const of = records.of('UsrRole').find(role => role.userId === userId[0])!.alist!.addInfo!.classtlist![0]!
  const told = { msgRole: 'Teacher', msgFor: 'Class', msgClass: [of.id], msgFrom: `from ${actingLine('Teacher', of)}` }
  const message = { school: 'GRN', appr: of.id, message: 'Bring a pencil', ...told }
  const outcomes = [
    await teacher.write('msgstemp', { insert: { _id: 'taught1', ...message } }),
    await teacher.write('msgstemp', { insert: { _id: 'taught2', ...message } }),
    await principal.call('addMessages', 'taught1', null),
    await principal.call('removeEmp', { idSelected: employeeId[0], lastDate: dateOf(addDays(today(), -1)) }),
  ]
  for (const client of [teacher, principal]) client.close()
  for (const { error } of outcomes) if (error) throw new Error(error.text)
  records.changes()
  const family = neighbour(records, person)
  const atWork = ({ cache, record }: Stored) =>
    !['Messages', 'WrkFlw'].includes(cache) &&
    [record.creationId, record.creationUId, record.createdUId].includes(userId[0]) &&
    !('studentID' in record)
  const written = new Set([...records.all.values()].filter(atWork).map(each => each.record._id))
  const isWritten = ({ record }: Stored) => written.has(record._id)
  return {
    ...family,
    isVictims: isWritten,
    isClosed: stored => family.isClosed(stored) && !isWritten(stored),
    isOwn: stored => family.isOwn(stored) && !isWritten(stored),
    mayRead: stored => family.mayRead(stored) || isWritten(stored),
  }
}
