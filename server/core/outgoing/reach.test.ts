/*
 * Follows a family through the ways of reaching it, and then through the wording of its notices.
 * The first test changes one student step by step and asks `waysTo` again after each step, so
 * every expectation rests on the changes before it. The second moves a child into a class and
 * reads the parent's newest notice after each telling. Both work on one sample school.
 */
import { expect, test } from 'vitest'
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { addDays, today } from '../../../contract/days.ts'
import type { RecordId } from '../../../contract/ids.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { familyRole } from '../../accounts/classIds.ts'
import { addAccount } from '../../accounts/credentials.ts'
import { noteOwner } from '../../accounts/openOwners.ts'
import { assignRoles } from '../../accounts/roleLists.ts'
import { changeMembership } from '../../classes/members/membership.ts'
import { sampleSchool } from '../../testing.ts'
import { notifyFamilies, studentsIn } from './notify.ts'
import { waysTo } from './reach.ts'

const { store, as, sentTo, classNamed, listsOf } = sampleSchool()

test('a text message goes to the first parent whom nothing else reaches, whoever else has a user id', async () => {
  // Starts from a student without any parent reached in the application, so that only the account
  // made below can count.
  const student = store
    .find(Students, { schoolID: 'GRN', status: true })
    .find(each => !waysTo(store, each).users.length)!
  const contact = ['Mother', 'Father'].map((_id, at) => ({ _id, name: _id, mobileNo: `984802233${at}` }))
  const userId = await store.change(() => {
    store.update(Students, student._id, { set: { contact } })
    const { _id: userId } = addAccount(store, { username: 'made by office' })
    assignRoles(store, { userId, schoolId: 'GRN', oDate: new Date(), ...familyRole(student, 'Parent') })
    return userId
  })
  const ways = () => waysTo(store, store.need(Students, student._id))
  const [mothers, fathers] = contact.map(each => each.mobileNo)
  // Nobody has used the new account yet, so the text still goes to the first contact.
  expect(ways()).toMatchObject({ users: [], mobiles: [mothers] })
  // It may be the student who uses it.
  await as('made by office')
  expect(ways()).toMatchObject({ users: [], mobiles: [mothers] })
  // Once the account is known to be the mother's, she is reached by it and the text passes to the
  // father.
  await store.change(() => noteOwner(store, userId, student, 'Mother'))
  expect(ways()).toMatchObject({ users: [userId], mobiles: [fathers] })
  // A last visit seven days ago is no longer lately, so the account stops counting and the
  // mother's number is back.
  const since = addDays(today(), -7)
  await store.change(() => store.update(Accounts, userId, { set: { 'services.history.days': [since] } }))
  expect(ways()).toMatchObject({ users: [], mobiles: [mothers] })
  await store.change(() =>
    store.update(Students, student._id, {
      set: { contact: contact.map(each => ({ ...each, mailID: `${each.name}@home.example` })) },
    }),
  )
  // Each contact now has a mail address of their own, so no paid message is needed. The addresses
  // come out in lower case.
  expect(ways()).toMatchObject({ mails: ['mother@home.example', 'father@home.example'], mobiles: [] })
  // Where no code can show whose it is, it is believed.
  const another = await store.change(() => {
    // This contact has neither number nor address, so `codeWays` is empty and `isKnownParent`
    // accepts the account without a noted owner.
    store.update(Students, student._id, { set: { contact: [{ _id: 'Aunt', name: 'Aunt' }] } })
    return addAccount(store, { username: 'the aunt' })._id
  })
  const role = { userId: another, schoolId: 'GRN', oDate: new Date(), ...familyRole(student, 'Parent') }
  await store.change(() => void assignRoles(store, role))
  await as('the aunt')
  expect(ways().users).toEqual([another])
})

test('a notice says which child it is about, and opens its page', async () => {
  const [first, second, third] = listsOf('parent').stdlist!
  const school = classNamed('5')
  await store.change(() =>
    changeMembership(store, rolls => {
      // Now two of the parent's three children are in the class, which makes the notice name those
      // two and not the third.
      rolls.join(school._id, store.need(Students, second!.id), {})
    }),
  )
  const tell = (students: RecordId[]) =>
    store.change(() =>
      notifyFamilies(store, students, {
        schoolId: 'GRN',
        text: 'News',
        opens: { page: 'homework', class: school._id },
      }),
    )
  const last = () =>
    store.find(Notices, { userId: 'user-parent' }, { sort: { timestamp: -1 }, limit: 1 })[0]!.data.post!
  await tell(studentsIn(store, school._id))
  expect(last().msg).toBe(`${first!.studentName}, ${second!.studentName}: News`)
  // With two children meant, there is no single page to open, so `notify` sets no student.
  expect(last().opens!.student).toBeUndefined()
  // What is for all of them needs no names.
  await tell([first!.id, second!.id, third!.id])
  expect(last().msg).toBe('News')
  await tell([second!.id])
  // With one child meant, its id is added to what the notice opens, beside the class.
  expect(last()).toMatchObject({ msg: `${second!.studentName}: News`, opens: { student: second!.id } })
  // The push carries the same finished words as the notice, name included.
  expect(sentTo('user-parent')[0]!.body).toContain(second!.studentName)
})
