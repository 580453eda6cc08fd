/*
 * Checks that a call made with a press is held back until its sender has seen what it would do.
 * The refusal carries an outlook with a mark, and repeating the call with that mark lets it
 * through. The other tests see to what an outlook gives away, and to the mark depending on content
 * alone. They share one sample school, so a fine charged by the first stays in the store.
 */
import { expect, test } from 'vitest'
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { dateOf, today } from '../../../contract/days.ts'
import { StudentFees } from '../../../contract/fees/kinds.ts'
import { consequencesIn, type Outlook } from '../../../contract/outlook.ts'
import { sampleSchool } from '../../testing.ts'
import { newId } from '../records/records.ts'
import { outlookOf } from './outlook.ts'

const { store, as, sentTo } = sampleSchool()
const accountOf = () => store.first(StudentFees, { studentKey: 'GRN-S1001' })!
const finesOf = () => accountOf().feePay!.filter(item => item.title === 'Broken window').length

/** Charges a fine, as somebody who has seen what the mark stands for. */
async function charge(seen: string, fpayIn = 500): Promise<Outlook | undefined> {
  const desk = await as('finance', { press: { number: newId(), seen } })
  const fee = { fyear: accountOf().year, fschool: 'GRN', fpayEn: dateOf(today()), fpayIn, ftitle: 'Broken window' }
  const rest = { fstudent: 'GRN-S1001', filter1: '', filter2: 'Adhoc' as const, filter3: [] }
  // Undefined means that the call went through; a refusal is turned into the outlook it carries.
  return desk.call('addStdFee', { ...fee, ...rest }).then(
    () => undefined,
    (error: { outlook: Outlook }) => error.outlook,
  )
}

test('a press shows what it would do, and does that once it was seen', async () => {
  const letters = sentTo('user-parent').length
  const shown = (await charge(''))!
  expect(shown.owes).toEqual([
    { account: accountOf()._id, name: expect.any(String), year: accountOf().year, more: 500 },
  ])
  expect(consequencesIn(shown).join(' ')).toMatch(/ owes 500 more for \d{4}\.( \d+ (person is|people are) notified\.)?/)
  expect([finesOf(), sentTo('user-parent').length]).toEqual([0, letters])

  // With 700 instead of 500 the families' debts come out differently, so the mark differs too and
  // the one shown before doesn't fit.
  const other = (await charge(shown.mark, 700))!
  expect([other.owes[0]!.more, finesOf()]).toEqual([700, 0])
  // The first mark still fits, because neither look has stored anything that would change the
  // outlook.
  expect(await charge(shown.mark)).toBeUndefined()
  expect(finesOf()).toBe(1)
})

test('what families owe is shown to nobody who may not know it', async () => {
  const { _id, studentList = [] } = store.first(Classes, { schoolID: 'GRN', class1: '5', section: 'A', status: true })!
  const { _id: student, studentID } = studentList.find(each => each._id === 'GRN-S1001')!
  const shownTo = async (username: string) => {
    const person = await as(username, { press: { number: newId(), seen: '' } })
    const taking = person.call('removeStd', student!, studentID!, _id, 'remove', 'GRN')
    return taking.then(
      () => undefined,
      (error: { outlook?: Outlook }) => error.outlook?.owes,
    )
  }
  // The teacher gets an empty list, not undefined: the outlook is there, without the debts.
  expect([await shownTo('principal'), await shownTo('teacher')]).toEqual([[expect.anything()], []])
})

test('nobody learns from what a letter would do whether the school knows the address', async () => {
  const [mail] = store.first(Accounts, { username: 'parent' })!.emails!
  const looks = [undefined, 'parent', 'principal'].flatMap(username =>
    [mail!.address, 'nobody@example.com'].map(async address => {
      const curious = await as(username, { press: { number: newId(), seen: '' } })
      return curious.call('forgotPassword', address).catch((error: { outlook: Outlook }) => error.outlook)
    }),
  )
  // Three askers with two addresses each make six outlooks. Comparing them whole includes the
  // mark, which would differ if the hashed content did.
  const [first, ...others] = await Promise.all(looks)
  expect(first).toMatchObject({ told: [], owes: [] })
  for (const other of others) expect(other).toEqual(first)
})

test('the same outlook has the same mark, however the computer keeps its lists', async () => {
  // This array is as empty as a plain one, but was made with a gap, which the engine may remember.
  // The mark is taken from the JSON text, which is the same for both.
  const emptied = Array(1)
  emptied.length = 0
  const marks = await store.change(() =>
    [[], emptied].map(result => outlookOf(store, store.by!, () => [].values(), result, 'anyone').outlook.mark),
  )
  expect(marks[0]).toBe(marks[1])
})
