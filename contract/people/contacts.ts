import type { OwnerChoices } from '../accounts/ids.ts'
import type { User } from '../accounts/user.ts'
import { withId } from '../words.ts'
import { studentCalled } from './names.ts'
import type { ContactSchema, Student } from './student.ts'

/** Which of a student's contacts an account belongs to; nobody where that was never said, or the person is off the list. */
export const personOf = (user: Pick<User, 'contactIds'> | undefined, { _id, contact }: Student) =>
  contact?.find(each => each._id === user?.contactIds?.[_id])

/** Of a student's contacts those who can have an account. */
export const ownersAmong = (student: Student): OwnerChoices => ({
  student: student._id,
  studentName: studentCalled(student),
  contacts: (student.contact ?? []).flatMap(({ _id = '', name, relation }) => {
    const called = name ? withId(name, relation) : relation
    const ended = student.accessEnded?.includes(_id) ? ', whose access has ended' : ''
    return called ? { value: _id, label: called + ended } : []
  }),
})

const said = ({ name, relation, mobileNo, phoneNo, mailID }: ContactSchema) =>
  [name, relation, mobileNo, phoneNo, mailID].filter(Boolean).join(', ') || 'nobody'

/** What a family or a teacher would change of a student's contacts, person by person. */
export function proposedFor(student: Student): string[] {
  if (!student.proposed) return []
  const all = ({ contact = [], studentMobileNo, mailID }: Partial<Student>) => [
    { _id: student._id, name: studentCalled(student), mobileNo: studentMobileNo, mailID },
    ...contact,
  ]
  const [now, then] = [all(student), all(student.proposed)]
  const gone = now.filter(each => !then.some(({ _id }) => _id === each._id)).map(each => `${said(each)}: taken off`)
  const changed = then.flatMap(each => {
    const was = now.find(({ _id }) => _id === each._id)
    if (!was) return `${said(each)}: new`
    return said(was) === said(each) ? [] : `${said(was)} → ${said(each)}`
  })
  return gone.length + changed.length ? [...gone, ...changed] : ['They stand in another order']
}
