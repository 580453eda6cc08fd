/*
 * Checks how people gain and lose access to a school: by access codes, by roles that the office
 * saves, and by the start and end of an employment. The tests share one sample school and act
 * through the same calls as its users, then read the stored role record, where a missing record
 * means that no role is left. Changes stay in that shared store, so some tests build on what
 * earlier ones left, above all on who is an administrator.
 */
import { describe, expect, test } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import type { Meant } from '../../contract/meant.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { writerOf } from '../core/rights/writer.ts'
import { sampleSchool } from '../testing.ts'
import { addAccount } from './credentials.ts'
import { assignRoles } from './roleLists.ts'

const { store, as, sentTo, listsOf, employee, classNamed } = sampleSchool()

/**
 * Undefined where the account has no role record. The account itself must exist, or this throws.
 */
const roleOf = (username: string) => store.first(RoleRecords, { userId: store.first(Accounts, { username })!._id })
/**
 * The last day is yesterday, so the employment is already over when the call returns.
 */
const dismiss = async (by: string, idSelected: string) =>
  (await as(by)).call('removeEmp', { idSelected, lastDate: dateOf(addDays(today(), -1)) })

describe('an access code', () => {
  const request = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }

  /** A new account asks for the code that goes to an address. Answers how to hand it in. */
  async function fetchCode(username: string, emailCheck: string) {
    await store.change(() => addAccount(store, { username }))
    const person = await as(username)
    await person.call('accessOne', { ...request, optionType: 'opt2', accessType: 'opt1', emailCheck })
    // The code is read out of the message itself, as the person would get it, and not from the
    // store.
    const [, accessCode] = sentTo(emailCheck)[0]!.body.match(/code is (\S+)\./)!
    // Handing in is left to the caller, so that a test can end the employment or strike the
    // address between sending and redeeming.
    return () => person.call('accessOne', { ...request, optionType: 'opt1', accessCode })
  }

  test('ends with the employment', async () => {
    const { _id, mailID } = employee('Celine Fernandes')
    const redeem = await fetchCode('dismissed', mailID!)
    // The code was sent while the employment still ran, so it is the redeeming that has to look at
    // the employment again.
    await dismiss('principal', _id)
    await expect(redeem()).rejects.toThrow('works no longer')
  })

  test('ends when its address is struck from the contacts', async () => {
    const office = await as('principal')
    await office.update('Student', 'GRN-S1004', { set: { contact: [{ mailID: 'father@home.example' }] } })
    const redeem = await fetchCode('father', 'father@home.example')
    // Replaces the whole contact list, so the address that the code went to is no longer on record
    // when it is handed in.
    await office.update('Student', 'GRN-S1004', { set: { contact: [{ mailID: 'mother@home.example' }] } })
    await expect(redeem()).rejects.toThrow('works no longer')
  })

  // The ids are given as functions, so they are looked up when the test runs and not while the
  // table is built. The second row takes a driver other than the one with an account.
  test.each([
    ['a driver who has an account', () => listsOf('driver').empIdf!, () => classNamed('5')._id, 'Teacher'],
    [
      'a team’s helper',
      () => store.first(Employees, { designation: 'Driver', _id: { $ne: listsOf('driver').empIdf } })!._id,
      () => store.first(Classes, { class1: 'Football' })!._id,
      'Teacher',
    ],
  ])('makes no teacher of %s', async (username, idOf, classOf, classTeacher) => {
    const office = await as('principal')
    // The employee joins the class before redeeming the code, so the new role is made with the
    // class post 'Teacher' already there, and still must not say teacher.
    await office.call('empAddGroup', { idSelected: idOf(), groupsName: [classOf()], classTeacher })
    await (await fetchCode(username, store.need(Employees, idOf()).mailID!))()
    expect(roleOf(username)).toMatchObject({ employee: true, teacher: false })
  })
})

describe('an administrator', () => {
  // Spreads the present role first because assignRoles stores a whole record: a role left out
  // would be lost.
  const appoint = (username: string, more: object) =>
    store.change(() => assignRoles(store, { ...roleOf(username)!, ...more }))

  test('leaves like anybody else, but only at the word of another', async () => {
    await appoint('librarian', { admin: true })
    await appoint('leaves', { seniorMgmt: true })
    const id = listsOf('librarian').empIdf!
    // Senior management may take back an employee, as the call further down shows, but may not
    // dismiss an administrator.
    await expect(dismiss('leaves', id)).rejects.toThrow('Only an administrator')
    await dismiss('principal', id)
    expect(roleOf('librarian')).toBeUndefined()
    // Without a last day the same call takes the employee back. The employee role returns with it,
    // but the administration doesn't.
    await (await as('leaves')).call('removeEmp', { idSelected: id })
    expect(roleOf('librarian')).toMatchObject({ employee: true })
    expect(roleOf('librarian')!.admin).toBeFalsy()
  })

  test('who is the last one stays', async () => {
    // Depends on the test before having left the librarian without the administration, and on the
    // nurse not being appointed yet. With either as administrator, the principal wouldn't be the
    // last.
    await expect(dismiss('principal', listsOf('principal').empIdf!)).rejects.toThrow('last administrator')
  })

  test('says which employee she is, and can’t take the administration from herself', async () => {
    // Starts as an administrator without an employee role, so that the first save has to add the
    // employee while keeping the administration.
    await appoint('nurse', { admin: true, employee: false })
    const { userId, schoolId, oDate } = roleOf('nurse')!
    const [nurse, employeeId] = [await as('nurse'), employee('Celine Fernandes').teacherID]
    const save = (admin: boolean) =>
      nurse.call('users.roleUpdate', { userId, schoolId, oDate, admin, employee: true, employeeId })
    await save(true)
    expect(roleOf('nurse')).toMatchObject({ admin: true, employeeId })
    // The same save with admin off is refused, although the principal remains as an administrator:
    // what counts is that the nurse would take it from herself.
    await expect(save(false)).rejects.toThrow('another administrator')
  })

  test('who is no employee stays one when the roles are saved as they are', async () => {
    await (await as('operator')).call('addUsr', { type1: 'C', list: 'first.head,,GRN', passset: 'a secret' })
    const { userId, schoolId, oDate } = roleOf('first.head')!
    const save = async (admin: boolean) =>
      (await as('principal')).call('users.roleUpdate', { userId, schoolId, oDate, employee: false, admin })
    // Saves the roles unchanged, with employee false. Having no employee behind the account must
    // not cost it the administration.
    await save(true)
    expect(roleOf('first.head')).toMatchObject({ admin: true })
    await save(false)
    // With the administration gone no role is left, and assignRoles removes the record instead of
    // keeping an empty one.
    expect(roleOf('first.head')).toBeUndefined()
  })
})

test('an employee who was away once has no roles back that the office has taken since', async () => {
  const [office, id] = [await as('principal'), listsOf('counsellor').empIdf!]
  // Sets the ids and derived lists apart, so that the remaining role fields can be sent back later
  // just as they were.
  const { userId, schoolId, _id, alist, ...role } = roleOf('counsellor')!
  const [gone, back] = [false, true].map(
    status => (meant: Meant) => office.update(Employees, id, { set: { status } }, undefined, meant),
  )
  // The first absence and return, after which the office saves the old roles again and then takes
  // them all by saving none.
  await gone!('change')
  await back!('change')
  await office.call('users.roleUpdate', { ...role, userId, schoolId })
  await office.call('users.roleUpdate', { userId, schoolId, oDate: new Date() }, undefined, 'change')
  await gone!('change')
  // This return follows a second absence that began without roles. What was held before the first
  // one must not come back.
  await back!('slip')
  expect(roleOf('counsellor')).toBeUndefined()
})

test('the operator stays in the school when an employment there ends', async () => {
  // Employee ids that a role record already holds. The employee picked next has none of them, so
  // the dismissal meets no account but the operator's.
  const taken = store.find(RoleRecords, { schoolId: 'GRN' }).flatMap(each => each.employeeId ?? [])
  const { _id, teacherID } = store.first(Employees, { schoolID: 'GRN', status: true, teacherID: { $nin: taken } })!
  await store.change(() => assignRoles(store, { ...roleOf('operator')!, employee: true, employeeId: teacherID }))
  await dismiss('principal', _id)
  // assignRoles withdraws an account without roles unless it is an operator's, so the record stays
  // and only the employment goes.
  expect(roleOf('operator')).toMatchObject({ schoolId: 'GRN' })
  expect(roleOf('operator')!.employee).toBeFalsy()
})

test('an access code by text message is refused in words where the school sends none', async () => {
  const newcomer = await as('newcomer')
  const request = {
    schoolID: 'MINI',
    creationId: 'x',
    creationBy: 'x',
    creationDate: new Date(),
    optionType: 'opt2',
  } as const
  // Giving a mobile number in place of an email address asks for the code by text message.
  const asking = newcomer.call('accessOne', { ...request, accessType: 'opt1', mobileCheck: '9848022338' })
  await expect(asking).rejects.toThrow('sends no text messages')
})

test('an employee signs with the name that the school has on record', async () => {
  // The user changes the name in their own profile, yet writerOf must still sign with the employee
  // record's name.
  await (await as('finance')).update('Users', 'user-finance', { set: { 'profile.userName': 'Meenakshi Rao' } })
  expect(writerOf({ store, asker: { userId: 'user-finance', role: roleOf('finance') } }).name).toBe('Dinesh Agarwal')
})

// The last spelling uses full-width letters. They are other characters than the plain ones but
// read the same, so they must count as the name already taken.
test.each(['Principal', 'PRINCIPAL', 'ｐｒｉｎｃｉｐａｌ'])('nobody signs up as %s', async username => {
  await expect((await as()).call('signUp', { username, password: 'a secret' })).rejects.toThrow('already exists')
})

// One number with a leading zero and a space, and one with a country code, a hyphen and a second
// number behind a slash. Both must match the plain ten digits typed in below.
test.each(['098480 22338', '+91 98480-22338 / 040 1234567'])(
  'an access code reaches the mother whose mobile the office keeps as %j',
  async mobileNo => {
    await (await as('principal')).update('Student', 'GRN-S1004', { set: { contact: [{ mobileNo }] } })
    // The number is part of the username, so each row gets an account of its own in the shared
    // store.
    const username = `mother ${mobileNo}`
    await store.change(() => addAccount(store, { username }))
    const mother = await as(username)
    const request = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }
    await mother.call('accessOne', { ...request, optionType: 'opt2', accessType: 'opt1', mobileCheck: '9848022338' })
    const [, accessCode] = sentTo('9848022338')[0]!.body.match(/code is (\S+)\./)!
    expect(await mother.call('accessOne', { ...request, optionType: 'opt1', accessCode })).toContain('access now')
  },
)
