import { expect, test } from 'vitest'
import type { RecordId } from '../../../contract/ids.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { familyRole } from '../../accounts/classIds.ts'
import { addAccount } from '../../accounts/credentials.ts'
import { assignRoles } from '../../accounts/roleLists.ts'
import { changeMembership } from '../../classes/members/membership.ts'
import { sampleSchool } from '../../testing.ts'
import { notifyFamilies, studentsIn, waysTo } from './notify.ts'

const { store, as, sentTo, classNamed, listsOf } = sampleSchool()

test('an id that the office made reaches a family once somebody signs in with it, and a text message until then', async () => {
  const student = store
    .find(Students, { schoolID: 'GRN', status: true })
    .find(each => !waysTo(store, each).users.length)!
  const contact = [{ name: 'Mother', mobileNo: '9848022338' }]
  await store.change(() => {
    store.update(Students, student._id, { set: { contact } })
    const { _id: userId } = addAccount(store, { username: 'made by office' })
    assignRoles(store, { userId, schoolId: 'GRN', oDate: new Date(), ...familyRole(student, 'Parent') })
  })
  const ways = () => waysTo(store, store.need(Students, student._id))
  expect(ways()).toMatchObject({ users: [], mobiles: ['9848022338'] })
  await as('made by office')
  expect(ways().users).toHaveLength(1)
})

test('a notice says which child it is about, and opens its page', async () => {
  const [first, second, third] = listsOf('parent').stdlist!
  const school = classNamed('5')
  await store.change(() =>
    changeMembership(store, rolls => {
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
  expect(last().opens!.student).toBeUndefined()
  // What is for all of them needs no names.
  await tell([first!.id, second!.id, third!.id])
  expect(last().msg).toBe('News')
  await tell([second!.id])
  expect(last()).toMatchObject({ msg: `${second!.studentName}: News`, opens: { student: second!.id } })
  expect(sentTo('user-parent')[0]!.body).toContain(second!.studentName)
})
