/*
 * Stores a family and two accounts in the shape they had before accounts belonged to single
 * contacts, runs daily over them and checks what became of them. A second run starts from the
 * converted student with one earlier field put back, and has to end at the same record.
 */
import { expect, test } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { familyReach } from '../../contract/people/reach.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './earlier.ts'
import { familiesIn } from './testing.ts'

const school = sampleSchool()
const { store } = school
const { familyOf } = familiesIn(school)

test('accounts and contacts from before find each other where they fit alone, once', async () => {
  const { key, id, mails, usha } = await familyOf()
  await store.change(() => {
    const records = store.withoutRules
    for (const [userId, ties] of [
      ['by-code', [{ as: 'parent', id, contact: mails[0] }]],
      ['by-class', undefined],
    ] as const) {
      // There is no contactIds here, which is how daily knows an account it still has to take
      // over; afterwards it has at least an empty one.
      records.put(Accounts, { _id: userId, username: userId, createdAt: new Date(), profile: { userName: 'Usha Rao' } })
      const alist = { addInfo: { stdlistKey: [key], stdlist: [{ id: key, studentName: 'A child' }] } }
      records.put(RoleRecords, {
        userId,
        schoolId: 'GRN',
        oDate: new Date(),
        parent: true,
        parentOf: [id],
        alist,
        ties,
      } as never)
    }
    const { contact, ...student } = store.need(Students, key)
    const barred = [{ userId: 'gone', contacts: [mails[1], '9848022331'] }]
    // The unconfirmed number is the mother's, the barred address and number are both the father's.
    records.put(Students, { ...student, contact, barred, unconfirmed: ['9848022330'], familyEntered: [] } as never)
    daily(store)
  })
  const owners = ['by-code', 'by-class'].map(userId => store.need(Accounts, userId).contactIds)
  expect(owners).toEqual([{ [key]: usha }, {}])
  const student = store.need(Students, key)
  expect(student).not.toHaveProperty('barred')
  expect([student.accessEnded, familyReach(student)]).toEqual([
    [student.contact![1]!._id],
    { mails: [mails[0]], mobiles: [] },
  ])
  // The number has left her contact and waits in a proposal for the office.
  expect(student.proposals![0]!.contact![0]!.mobileNo).toBe('9848022330')

  // Once there was one for all, without the account.
  const { proposals, ...others } = student
  await store.change(() => {
    // takeOver wraps the single proposal in a list and, with nothing barred, leaves accessEnded as
    // it was.
    store.withoutRules.put(Students, { ...others, proposed: proposals![0] } as never)
    daily(store)
  })
  expect(store.need(Students, key)).toEqual(student)
})
