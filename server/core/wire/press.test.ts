/*
 * Sends the same press number again and again to a sample school, and checks that it changes the
 * records once, gets one answer and is refused to anybody else. The tests share one store, so the
 * first compares counts before and after, and each test takes new numbers so that it can't meet
 * another's outcome.
 */
import { cpSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { dateOf, today } from '../../../contract/days.ts'
import { StudentFees } from '../../../contract/fees/kinds.ts'
import { WaitingMessages } from '../../../contract/messages/kinds.ts'
import { sampleSchool } from '../../testing.ts'
import { Store } from '../records/store.ts'
import { outcomeOf } from './press.ts'

const { store, as, data, classNamed } = sampleSchool()

let presses = 0
/**
 * The first is 19 characters long, within the 16 to 50 that pressOf accepts.
 */
const newPress = () => `press-of-the-test-${++presses}`

type Person = Awaited<ReturnType<typeof as>>
const child = 'GRN-S1001'
const accountOf = () => store.first(StudentFees, { studentKey: child })!
const ids = () => store.find(Accounts).map(each => each._id)

const charge = (person: Person) =>
  person.call('addStdFee', {
    fstudent: child,
    fyear: accountOf().year,
    fschool: 'GRN',
    fpayEn: dateOf(today()),
    fpayIn: 500,
    ftitle: 'Broken window',
    filter1: '',
    filter2: 'Adhoc',
    filter3: [],
  })
const write = (person: Person) =>
  person.insert('MessagesTemp', {
    school: 'GRN',
    appr: 'GRN',
    msgRole: 'SchoolAdmin',
    msgFor: 'Admin',
    msgSchool: 'GRN',
    msgSubject: 'Once',
    stdTeachMsg: ['Students'],
  })
const createIds = (person: Person) => person.call('addIdsForCls', classNamed('5')._id, 'GRN', 'Student')

test.each<[string, string, (person: Person) => Promise<unknown>, () => unknown[]]>([
  ['a fee', 'finance', charge, () => accountOf().feePay!.filter(item => item.title === 'Broken window')],
  ['a message', 'principal', write, () => store.find(WaitingMessages, { msgSubject: 'Once' })],
  ['the ids of a class, with their passwords,', 'principal', createIds, ids],
])('%s comes of a press once, however often the line breaks, and of two presses twice', async (_, who, act, made) => {
  const before = made().length
  const press = newPress()
  // Both are sent before either has an answer; the third, below, comes when the work is done.
  const answers = await Promise.all([1, 2].map(async () => act(await as(who, { press }))))
  const after = made().length
  expect(after).toBeGreaterThan(before)
  answers.push(await act(await as(who, { press })))
  expect(new Set(answers.map(answer => JSON.stringify(answer))).size).toBe(1)
  await expect(act(await as('librarian', { press }))).rejects.toThrow('not authorised')
  expect(made().length).toBe(after)
  // Compares the function itself, so the row of ids stops before the second press.
  if (made !== ids) {
    await act(await as(who, { press: newPress() }))
    // The second press must add as many as the first: from 0 to 1, then to 2.
    expect(made().length).toBe(after + after - before)
  }
})

test('the answer outlives the service, and nobody reads a password from its disk', async () => {
  const press = newPress()
  const { msg } = await (await as('principal', { press })).call('addIdsForCls', classNamed('6')._id, 'GRN', 'Student')
  const [, password] = msg.match(/<td>([a-z2-9]{10})<\/td>/)!
  const copy = `${data}/copy`
  // The second store works on a folder of its own, since the first one still has its records open.
  cpSync(`${data}/records`, `${copy}/records`, { recursive: true })
  cpSync(`${data}/seal.key`, `${copy}/seal.key`)
  const restarted = new Store(copy)
  expect(outcomeOf(restarted, press)!.result).toMatchObject({ msg })
  await restarted.close()
  expect(readFileSync(`${data}/records/data.mdb`).includes(password!)).toBe(false)
})

test('a new account is signed in, even if its answer was lost, unless its password has changed since', async () => {
  const press = newPress()
  const signUp = (person: Person) => person.call('signUp', { username: 'lost.answer', password: 'a password' })
  await signUp(await as(undefined, { press }))
  const finder = await as(undefined, { press })
  // A visitor is known by a hash of what was said, so the same number with another username is
  // somebody else's press.
  await expect(finder.call('signUp', { username: 'finder', password: 'a password' })).rejects.toThrow('not authorised')
  expect(finder.holds('Users')).toEqual([])
  const back = await as(undefined, { press })
  await signUp(back)
  const { _id, username } = back.holds('Users')[0]!
  expect(username).toBe('lost.answer')

  // Without its sign-ins the account must stay shut, though the repeated press is still answered
  // without an error.
  await store.change(() => store.update(Accounts, _id, { set: { 'services.signIns': [] } }))
  const thief = await as(undefined, { press })
  await signUp(thief)
  expect(thief.holds('Users')).toEqual([])
})
