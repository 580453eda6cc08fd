/*
 * Checks how records are signed by an administrator who has a role but no entry as an employee.
 * Such a person has no number, so writerOf yields no `employee` and the name comes from the
 * account's profile. The account gets its role once, before the tests, and signs in after that.
 */
import { beforeAll, expect, test } from 'vitest'
import { addDays, momentOn, today } from '../../../contract/days.ts'
import { MedicalEvents } from '../../../contract/health/kinds.ts'
import { PtmAttendances, StaffMeetings } from '../../../contract/meetings/kinds.ts'
import { assignRoles } from '../../accounts/roleLists.ts'
import { sampleSchool } from '../../testing.ts'

/** A new school's first administrator runs it without being on its lists. Noor Bakshi signs all the same. */

const { store, as, sentTo, employee, student } = sampleSchool()
let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  await store.change(() =>
    assignRoles(store, { userId: 'user-newcomer', schoolId: 'GRN', admin: true, oDate: new Date() }),
  )
  office = await as('newcomer')
})

test('a meeting says who expects the other', async () => {
  const startDtTime = momentOn(addDays(today(), 1), '15:00')
  // This employee is the person behind the account `user-nurse`, who gets the message.
  const staffIdKey = employee('Anjali Thomas')._id
  await office.insert(StaffMeetings, { schoolId: 'GRN', staffIdKey, startDtTime, status: 'Scheduled' })
  expect(sentTo('user-nurse')[0]!.body).toContain('Meeting of Anjali Thomas with Noor Bakshi')
})

test('a corrected visit bears the name of who corrected it', async () => {
  const { _id } = store.first(PtmAttendances, { stdID: student('Ishaan Krishnan')._id, ptcAttend: true })!
  // The principal corrects first, so that an employee's number can be on the record.
  // modifiedByEmployee then returns `modiId` as undefined, and assigning that must clear the old
  // number instead of leaving it beside the new name.
  await (await as('principal')).update(PtmAttendances, _id, { set: { guardian: 'Uncle' } })
  await office.update(PtmAttendances, _id, { set: { guardian: 'Uncle Ramesh' } })
  expect(store.need(PtmAttendances, _id)).toMatchObject({ modiBy: 'Noor Bakshi', modiUId: 'user-newcomer' })
  expect(store.need(PtmAttendances, _id).modiId).toBeUndefined()
})

test('a medical event names who wrote in the nurse’s place, also before it was handed on', async () => {
  const { _id: studentId, currClasses } = student('Ishaan Krishnan')
  const whose = { schoolID: 'GRN', classId: currClasses![0]!.classId!, studentId }
  await (await as('teacher')).insert(MedicalEvents, { _id: 'sting', ...whose, shortDesc: 'Bee sting' })
  // One change fills in both the nurse's and the doctor's part, so both signatures are expected
  // along with the general one.
  await office.update(MedicalEvents, 'sting', { set: { medGiven: 'Cetirizine', drReport: 'Rest' } })
  expect(store.need(MedicalEvents, 'sting')).toMatchObject({
    ...{ modiBy: 'Noor Bakshi', nurseName: 'Noor Bakshi', drName: 'Noor Bakshi' },
    ...{ modiUId: 'user-newcomer', nurseUId: 'user-newcomer', drUId: 'user-newcomer' },
  })
})
