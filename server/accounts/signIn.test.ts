/*
 * Tries signing in, passwords, links and codes through calls as people make them, and reads the
 * letters that went out. One sample school is made at the top and serves the whole run, with
 * nothing here putting it back, so a test finds what earlier ones changed. That matters most where
 * letters are counted or read by position: a new test should take an account and an address that
 * no other uses. A name given to as signs in that person, and without one it is a visitor.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { today } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { asNumber } from '../../contract/people/reach.ts'
import { hashPassword } from '../core/signIn/passwords.ts'
import { historyOf } from '../core/signIn/signIns.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, sentTo } = sampleSchool()
const refused = 'You are not authorised'

beforeAll(async () => {
  // The account gets a password that is known here, because the test of the forced change has to
  // give the present one.
  const hash = await hashPassword('orbilane')
  await store.change(() => store.update(Accounts, 'user-locked', { set: { 'services.password': hash } }))
})
// Without this, a date moved by one test would stay moved for the next.
afterEach(() => vi.useRealTimers())

test('a sign-in is noted, and ends 90 days after it was last used', async () => {
  const nurse = await as('nurse')
  expect(historyOf(store.get(Accounts, 'user-nurse')).days.at(-1)).toBe(today())
  // Only Date is replaced, so waiting goes on as usual. The days count from the real present and
  // don't add up from call to call.
  const after = (days: number) =>
    vi.useFakeTimers({ toFake: ['Date'], now: vi.getRealSystemTime() + days * 86_400_000 })
  // The second use is on day 178, 89 days after the first. It works only if the first one started
  // the 90 days again.
  for (const days of [89, 89 + 89]) {
    after(days)
    await nurse.call('usrAList')
  }
  // Day 269 is 91 days after the last use. The call is refused, and what the person's connection
  // held is taken away too.
  after(89 + 89 + 91)
  await expect(nurse.call('usrAList')).rejects.toThrow(refused)
  expect(nurse.holds('Users')).toEqual([])
})

test('a forced change shuts the school until another password is chosen against the present one', async () => {
  const locked = await as('locked')
  await expect(locked.call('stdList', 'GRN')).rejects.toThrow(refused)
  expect(locked.subscribe('teachers')).toBe(false)
  // Clearing the mark comes after the change of password. Asked for before it, it is refused, or
  // the change could be skipped.
  await expect(locked.call('resetUserPwdFlg')).rejects.toThrow('new password first')
  // The cast gets null past the type checker, as a caller could send it over the wire. It must be
  // turned down as no text at all, and the empty token after it like any link that has ended.
  await expect(locked.call('resetPassword', null as never, 'something new')).rejects.toThrow('not a text')
  await expect(locked.call('resetPassword', '', 'something new')).rejects.toThrow('no longer works')
  await expect(locked.call('changePassword', 'a guess', 'something new')).rejects.toThrow('not right')
  await expect(locked.call('changePassword', 'orbilane', 'orbilane')).rejects.toThrow('another password')
  await locked.call('changePassword', 'orbilane', 'something new')
  await locked.call('resetUserPwdFlg')
  // The records arrive once the mark is cleared, though the subscription made while locked was
  // refused.
  expect(locked.holds('Teacher')).not.toEqual([])
})

test('a link goes to the address as it is kept, not to one that looks like it', async () => {
  // This is the Kelvin sign, which becomes an ordinary k in small letters. The address therefore
  // matches the stored one when compared that way, but the letter must go to the stored spelling.
  const lookalike = 'loc\u212Aed@orbilane.example'
  await (await as()).call('forgotPassword', lookalike)
  expect(sentTo(lookalike)).toEqual([])
  expect(sentTo('locked@orbilane.example')).toHaveLength(1)
})

test('an address or a name is taken, and signs in, in whatever letters it is typed', async () => {
  const visitor = await as()
  await visitor.call('signUp', { username: 'meera.k', email: 'Meera@Home.example', password: 'my password' })
  const again = { username: 'meera.2', email: 'meera@home.EXAMPLE', password: 'my password' }
  await expect(visitor.call('signUp', again)).rejects.toThrow('Email already exists')
  // The account is found by its address and by its user name, both typed in other letters than at
  // sign-up.
  for (const name of ['MEERA@home.example', 'Meera.K']) await visitor.call('signIn', name, 'my password')
})

const request = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }
const forCode = { ...request, optionType: 'opt2', accessType: 'opt1' } as const

/** Asks for the code that goes to an employee's address, and hands it in. Answers who the account is then. */
async function redeem(username: string, emailCheck: string) {
  // The code is whatever stands between "code is" and the full stop, without the full stop. The
  // letter at index 0 has to be the newest, because two people ask at the same address in the test
  // below.
  const person = await as(username)
  await person.call('accessOne', { ...forCode, emailCheck })
  const [, accessCode] = sentTo(emailCheck)[0]!.body.match(/code is (\S+)\./)!
  await person.call('accessOne', { ...request, optionType: 'opt1', accessCode })
  return person.holds('UsrRole')[0]!
}

test('a code makes a teacher of who has classes, not of who calls himself one', async () => {
  const employeeOf = (userId: string) => store.first(RoleRecords, { userId })!.alist!.addInfo!.empIdf!
  const mailID = 'ramesh@home.example'
  // The driver may write his own designation and address. The address is needed to receive a code,
  // and the designation must not make him a teacher.
  await (await as('driver')).update('Teacher', employeeOf('user-driver'), { set: { designation: 'Teacher', mailID } })
  expect((await redeem('driver', mailID)).teacher).toBeFalsy()
  // A second person redeems a code for the same employee and becomes an employee without being a
  // teacher. The third takes the address of a teacher with classes, and that does give the role.
  expect(await redeem('newcomer', mailID)).toMatchObject({ employee: true, teacher: false })
  expect((await redeem('hopeful', store.need(Employees, employeeOf('user-teacher')).mailID!)).teacher).toBe(true)
})

/**
 * Letters without a link drop out, so counting the result counts links and not letters.
 */
const linksTo = (address: string) => sentTo(address).flatMap(mail => mail.body.match(/token=(\S+)/)?.[1] ?? [])

test('of several links and codes, whichever is opened first works, and then no other', async () => {
  const [visitor, newcomer] = [await as(), await as('own')]
  const address = 'nurse@orbilane.example'
  for (const _ of [1, 2]) await visitor.call('forgotPassword', address)
  // Letters come newest first, so the second token is the older link. It is opened although a
  // newer one was sent, and using it ends the newer.
  const [later, first] = linksTo(address)
  await visitor.call('resetPassword', first!, 'a new password')
  await expect(visitor.call('resetPassword', later!, 'another password')).rejects.toThrow('no longer works')

  // This person starts with a role in another school. It is removed so that the code is redeemed
  // by somebody without one.
  await store.change(() => store.remove(RoleRecords, store.first(RoleRecords, { userId: 'user-own' })!._id))
  const emailCheck = store.need(Employees, 'GRN-E106').mailID!
  for (const _ of [1, 2]) await newcomer.call('accessOne', { ...forCode, emailCheck })
  const codes = sentTo(emailCheck).map(mail => mail.body.match(/code is (\S+)\./)![1]!)
  // Index 1 is the earlier of the two codes. The role that follows must be for the employee whose
  // address received it.
  await newcomer.call('accessOne', { ...request, optionType: 'opt1', accessCode: codes[1]! })
  expect(newcomer.holds('UsrRole')).toMatchObject([{ employeeId: 'E106' }])
})

test('a corrected address ends the links that went to the mistyped one, and the person hears of it', async () => {
  const [office, stranger] = [await as('principal'), await as()]
  const [mistyped, right] = ['deepa.krishan@home.example', 'deepa.krishnan@home.example']
  // The user name is given again unchanged, so only the address changes. The stranger who reads
  // that mailbox then asks for a link while it is still valid.
  await office.call('renameUsrInSchool', 'parent', 'parent', mistyped)
  await stranger.call('forgotPassword', mistyped)
  await office.call('renameUsrInSchool', 'parent', 'parent', right)
  // The person is told under their account's id. The letter to the mistyped address must not show
  // the right one, since a stranger may be reading it.
  expect(sentTo('user-parent')[0]!.body).toContain('principal has changed the mail address')
  expect(sentTo(mistyped)[0]!.body).not.toContain(right)
  // The link was sent before the correction and has not been used, so it is the change of address
  // that ended it.
  await expect(stranger.call('resetPassword', linksTo(mistyped)[0]!, 'mine now')).rejects.toThrow('no longer works')
})

test('a link for a new password goes to an address that is confirmed, or known to the school, and to no other', async () => {
  const [visitor, office] = [await as(), await as('principal')]
  const [mistyped, right, known] = ['ushaa@home.example', 'usha@home.example', 'mohan@home.example']
  const contact = [{ name: 'Usha' }, { name: 'Mohan', mailID: known }]
  await office.update(Students, 'GRN-S1070', { set: { contact } })
  // The contacts are read back because their ids, needed for setOwner below, are given when they
  // are stored.
  const [usha, mohan] = store.need(Students, 'GRN-S1070').contact!
  // Usha signs up with an address that the school doesn't have, Mohan with the one in the school's
  // record. Everything else is the same for both, so the difference in links comes from that
  // alone.
  for (const [username, email, { _id }] of [
    ['usha.rao', mistyped, usha!],
    ['mohan.rao', known, mohan!],
  ] as const) {
    await visitor.call('signUp', { username, email, password: 'my password' })
    const { _id: userId } = store.first(Accounts, { username })!
    const words = {
      preqStudentName: 'Anil',
      preqStudentClass: '5',
      preqStudentParent: 'Rao',
      preqStudentContact: '555',
    }
    await visitor.call('accessOne', { ...request, optionType: 'opt3', pchk: true, ...words })
    const role = { userId, schoolId: 'GRN', oDate: new Date(), parent: true, parentOf: ['S1070'] }
    // The office first gives the role and then says which contact the account belongs to, as the
    // contact is one of a child that the role opens.
    await office.call('users.roleUpdate', role)
    await office.call('setOwner', userId, 'GRN-S1070', _id!)
  }
  await visitor.call('forgotPassword', mistyped)
  await visitor.call('forgotPassword', known)
  // Usha gets no link although her account has a role and an owner. The office hears of it instead
  // and can help her.
  expect([linksTo(mistyped), linksTo(known).length]).toEqual([[], 1])
  expect(sentTo('user-principal')[0]!.body).toContain('Somebody has forgotten the password of usha.rao')

  // Its owner can have the letter that confirms it, but not the password.
  await visitor.call('sendVerificationEmail', mistyped)
  const [token] = linksTo(mistyped)
  // The link alone doesn't confirm the address: the password of the account has to come with it. A
  // wrong guess doesn't use the link up, as the same token works on the next line.
  await expect(visitor.call('verifyEmail', token!, 'a guess')).rejects.toThrow('not right')
  await visitor.call('verifyEmail', token!, 'my password')
  await visitor.call('forgotPassword', mistyped)
  // Two links by now: the one that confirmed the address and the one for a password, which is sent
  // since it is confirmed.
  expect(linksTo(mistyped)).toHaveLength(2)
  await office.call('renameUsrInSchool', 'usha.rao', 'usha.rao', right)
  await visitor.call('forgotPassword', right)
  // The office has entered this address itself, and a link goes there without the person
  // confirming it first.
  expect(linksTo(right)).toHaveLength(1)
})

test('a password that somebody else has set opens nothing before the person has chosen another', async () => {
  const teacher = await as('teacher')
  await teacher.call('resetUsrInSchool', ['known to her', 'known to her'], 'student')
  const hers = await as()
  await hers.call('signIn', 'student', 'known to her')
  // The teacher knows the password and can sign in with it, but the child's records stay shut.
  expect(hers.subscribe('student1', 'GRN-S1004')).toBe(false)
  const own = await as()
  await own.call('signIn', 'student', 'known to her')
  await own.call('changePassword', 'known to her', 'the child’s own')
  await expect((await as()).call('signIn', 'student', 'known to her')).rejects.toThrow('forbidden')
  // The change made in the child's session also empties the teacher's, which was opened with the
  // old password.
  expect(hers.holds('Users')).toEqual([])
})

test('one phone gets a few codes, and one visitor sends a few mails', async () => {
  // All calls start at once, and those refused are left out of the count instead of failing the
  // test. It therefore shows how many got through.
  const many = (ask: (number: number) => Promise<unknown>, length = 60) =>
    Promise.allSettled(Array.from({ length }, (_, number) => ask(number))).then(
      all => all.filter(each => each.status === 'fulfilled').length,
    )
  const [parent, other, visitor] = [await as('parent'), await as('parent2'), await as()]
  const mobileCheck = store.need(Students, 'GRN-S1001').contact![0]!.mobileNo!
  await many(() => parent.call('accessOne', { ...forCode, mobileCheck }))
  // Sixty calls for one phone bring five messages. Letters are counted here, not calls, since it
  // is the phone that is spared.
  expect(sentTo(asNumber(mobileCheck)!)).toHaveLength(5)
  // Each call names another phone, from 9000000000 to 9000000059, so the limit of ten belongs to
  // the person asking.
  expect(await many(number => other.call('accessOne', { ...forCode, mobileCheck: `${9e9 + number}` }))).toBe(10)
  // Every address is a different one, so here too it is the visitor who is limited, to 500 of 600
  // at most.
  expect(await many(number => visitor.call('forgotPassword', `${number}@home.example`), 600)).toBeLessThanOrEqual(500)
  const query = { name: 'A visitor', mailID: 'me@home.example', mobileNo: '9000000000', message: 'Is there a place?' }
  expect(await many(() => visitor.call('sendEmailQuery', { ...query, check: false }))).toBe(10)
})
