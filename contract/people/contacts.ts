import { notKnown, type OwnerChoices } from '../accounts/ids.ts'
import type { User } from '../accounts/user.ts'
import { isSameId } from '../ids.ts'
import { withId } from '../words.ts'
import { studentCalled } from './names.ts'
import { exchanged, reachOf } from './reach.ts'
import type { ContactSchema, Student } from './student.ts'

/** Which of a student's contacts an account belongs to; nobody where that was never said, or the person is off the list. */
export const personOf = (user: Pick<User, 'contactIds'> | undefined, { _id, contact }: Student) =>
  contact?.find(each => each._id === user?.contactIds?.[_id])

/** To whom the school turns: nobody whose access has ended. */
export const contactsOf = ({ contact = [], accessEnded = [] }: Pick<Student, 'contact' | 'accessEnded'>) =>
  contact.filter(each => !accessEnded.includes(each._id!))

/** Of a student's contacts those who can have an account. */
export const ownersAmong = (student: Student): OwnerChoices => ({
  student: student._id,
  studentName: studentCalled(student),
  contacts: [
    ...(student.contact ?? []).flatMap(({ _id = '', ...each }) => {
      const ended = student.accessEnded?.includes(_id) ? ', whose access has ended' : ''
      return calledAs(each) ? { value: _id, label: calledAs(each) + ended } : []
    }),
    notKnown,
  ],
})

export const calledAs = ({ name, relation = '' }: ContactSchema) => (name ? withId(name, relation) : relation)

/** A user id, or the end of an access, hangs on who that is. */
const isKnown = ({ accessEnded = [], idWithAccess = [] }: Student, { _id = '' }: ContactSchema) =>
  [...accessEnded, ...idWithAccess.map(each => each.type)].includes(_id)
export const isRenamed = (was: ContactSchema, now: ContactSchema) =>
  (['name', 'relation'] as const).some(field => was[field] && was[field] !== now[field])

/** Whoever is called otherwise on a changed list may be somebody else in that place: the office is asked where it makes a difference. */
export function perhapsAnother(student: Student, now: ContactSchema) {
  const was = student.contact?.find(each => each._id === now._id)
  return was && isKnown(student, was) && isRenamed(was, now)
    ? `${calledAs(was)} → ${calledAs(now) || 'nobody'}`
    : undefined
}

/** Whether somebody is still on a changed list. Where nobody was asked, who is called otherwise is somebody else. */
export const isStillOn = (contact: readonly ContactSchema[] = [], student: Student, was: ContactSchema) =>
  contact.some(each => each._id === was._id && (isKnown(student, was) || !isRenamed(was, each)))

const said = ({ name, relation, mobileNo, phoneNo, mailID }: ContactSchema) =>
  [name, relation, mobileNo, phoneNo, mailID].filter(Boolean).join(', ') || 'nobody'

export type Contacts = Pick<Student, 'contact' | 'studentMobileNo' | 'mailID'>

export const contactsIn = ({ contact = [], studentMobileNo, mailID }: Contacts): Contacts => ({
  contact,
  studentMobileNo,
  mailID,
})

const reaches = (one: ContactSchema, other: ContactSchema) => reachOf([one]).some(way => reachOf([other]).includes(way))

/** Whether the contacts of two children may be one person: they share a number or an address, and aren't called otherwise. */
function perhapsSame(one: ContactSchema, other: ContactSchema) {
  const called = (['name', 'relation'] as const).filter(field => one[field] && other[field])
  return reaches(one, other) && (!called.length || called.some(field => isSameId(one[field], other[field])))
}

/**
 * What another record of the family would say with the changes of one child's contacts: brothers and sisters have the former numbers
 * too. So may the student, who has one of the parents' where nobody else on the record has it.
 */
export function renewed(student: Contacts, was: readonly ContactSchema[] = [], now: readonly ContactSchema[] = []) {
  const changes = was.flatMap(then => now.filter(each => each._id === then._id).map(each => [then, each] as const))
  const contact = (student.contact ?? []).map(each => {
    const [then, next] = changes.find(([then]) => perhapsSame(each, then)) ?? []
    if (!then || !next) return each
    const reach = (['mobileNo', 'phoneNo', 'mailID'] as const).flatMap(field =>
      each[field] ? [[field, exchanged(each[field], then[field], next[field])]] : [],
    )
    return { ...each, ...(each.name === then.name && { name: next.name }), ...Object.fromEntries(reach) }
  })
  const own = (field: string | undefined, name: 'mobileNo' | 'mailID') =>
    field && !reachOf(contact).some(way => reachOf([{ [name]: field }]).includes(way))
      ? changes.reduce((text, [then, next]) => exchanged(text, then[name], next[name]), field)
      : field
  return { contact, studentMobileNo: own(student.studentMobileNo, 'mobileNo'), mailID: own(student.mailID, 'mailID') }
}

/** What somebody would change of a student's contacts, person by person. */
export function changesOf(student: Student, proposal: Contacts): string[] {
  const all = ({ contact = [], studentMobileNo, mailID }: Partial<Student>) => [
    { _id: student._id, name: studentCalled(student), mobileNo: studentMobileNo, mailID },
    ...contact,
  ]
  const [now, then] = [all(student), all(proposal)]
  const gone = now.filter(each => !then.some(({ _id }) => _id === each._id)).map(each => `${said(each)}: taken off`)
  const changed = then.flatMap(each => {
    const was = now.find(({ _id }) => _id === each._id)
    if (!was) return `${said(each)}: new`
    return said(was) === said(each) ? [] : `${said(was)} → ${said(each)}`
  })
  return gone.length + changed.length ? [...gone, ...changed] : ['They stand in another order']
}
