/*
 * Follows how people get into a school: by a request that the office answers, by a code sent to a
 * contact on record, or by a role that is given to them. Pages are used where the two sides must
 * see each other's changes at once, and bare clients where the server has to refuse what no page
 * need offer. The tests share one school and its sample requests. GRN-request-0 is changed, must
 * survive an attempt to remove it, and is withdrawn by its owner only in a later test, so their
 * order matters.
 */
import { expect, test } from 'vitest'
import { connectTo } from './client.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

test('a newcomer signs up, asks a school for access and is at its home the moment it says yes', async () => {
  // The principal is already there when the request is made, so it has to turn up on an open page.
  const [newcomer, principal] = await Promise.all([visit(undefined, phone, '/sign-up'), visit('principal', desk)])
  await newcomer.getByLabel('username(').fill('leela.b')
  await newcomer.getByLabel('Password', { exact: true }).fill('my password')
  await newcomer.getByLabel('Password (again)').fill('my password')
  await newcomer.getByRole('button', { name: 'Register Now' }).click()

  await newcomer.getByRole('combobox', { name: 'School' }).fill('green')
  await newcomer.getByRole('option', { name: 'Green Valley' }).click()
  await newcomer.getByRole('button', { name: 'Select' }).click()
  await newcomer.getByRole('button', { name: 'Create Request' }).click()
  await newcomer.getByRole('group', { name: 'Are you a Parent?' }).getByLabel('Yes').check()
  await newcomer.getByLabel('Student Name').fill('Zoya Sheikh')
  await newcomer.getByLabel('Student Class/Section').fill('5-A')
  await newcomer.getByLabel('Parent Name').fill('Leela Sheikh')
  await newcomer.getByLabel('Contact number').fill('5550012345')
  await newcomer.getByRole('button', { name: 'Send Request' }).click()
  await newcomer.getByText('Your request is with Green Valley').waitFor()
  await newcomer.getByRole('button', { name: 'OK' }).click()
  // Looked up anew at each use, so it follows the request through its states without being asked
  // for again.
  const own = newcomer.getByRole('article').filter({ hasText: 'Leela Sheikh' })
  await own.getByText('in Progress').waitFor()

  await principal.getByRole('link', { name: 'Request', exact: true }).click()
  await principal.getByRole('link', { name: 'leela.b' }).click()
  await principal.getByText('Leela Sheikh').waitFor()
  await principal.getByRole('button', { name: 'Update request' }).click()
  await principal.getByRole('textbox', { name: 'Admin Comments' }).fill('Is Zoya your niece?')
  await principal.getByLabel('Status').selectOption('Clarification')
  await principal.getByRole('dialog').getByRole('button', { name: 'Update request' }).click()
  // The office's question has to reach the newcomer's page without a reload, and the answer goes
  // back the same way.
  await own.getByText('Is Zoya your niece?').waitFor()
  await own.getByRole('button', { name: 'Update request' }).click()
  await newcomer.getByRole('textbox', { name: 'Add details if needed' }).fill('She is my daughter.')
  await newcomer.getByRole('dialog').getByRole('button', { name: 'Update request' }).click()
  // The answer alone puts the request back from "Clarification" to "in Progress"; the newcomer
  // chooses no status.
  await own.getByText('in Progress').first().waitFor()
  await principal.getByText('She is my daughter.').waitFor()

  await principal.getByRole('button', { name: 'Update user profile' }).click()
  await principal.getByLabel('Id is of a Parent').check()
  await principal.getByLabel('Children').fill('zoya')
  await principal.getByRole('option', { name: 'Zoya Sheikh' }).click()
  await principal.keyboard.press('Tab')
  await principal.getByRole('button', { name: 'Update', exact: true }).click()
  await principal.getByText('Who of Zoya Sheikh’s family uses leela.b?').waitFor()
  // Not knowing who in the family uses the id doesn't keep the office from giving access.
  await principal.getByRole('radio', { name: 'I don’t know' }).check()
  await principal.getByRole('button', { name: 'OK' }).click()

  // Nothing is pressed on the newcomer's page after the answer above: the home screen has to come
  // by itself once the role is given.
  await newcomer.locator('[data-screen=schlHome]').waitFor()
  await newcomer.getByText('You have access now').waitFor()
  await newcomer.getByRole('heading', { name: 'Zoya Sheikh' }).waitFor()
})

test('nobody gives themselves a role, or answers requests that are not theirs to answer', async () => {
  const [newcomer, parent, principal, other] = await Promise.all(
    ['newcomer', 'parent', 'principal', 'own'].map(person => connectTo(school, person)),
  )
  // Matches only an error that is marked as refused. Where a test just wants `error` to be
  // defined, any failure will do.
  const refused = { error: expect.objectContaining({ refused: true }) }
  const role = (userId: string, more: object) => ({ userId, schoolId: 'GRN', oDate: new Date(), ...more })
  // Borrows its parameters from `role`, so the two can't drift apart.
  const give = (client: typeof parent, ...of: Parameters<typeof role>) => client!.call('users.roleUpdate', role(...of))

  expect(await give(newcomer, 'user-newcomer', { employee: true, employeeId: 'E120', admin: true })).toEqual(refused)
  // Even the principal can't use this call to take on a role as librarian.
  expect(
    (await give(principal, 'user-principal', { employee: true, employeeId: 'E120', librarian: true })).error,
  ).toBeDefined()
  // Who has not asked this school, or belongs to another, is none of its business.
  expect(await give(principal, 'user-newcomer', { employee: true, employeeId: 'E120' })).toEqual(refused)
  // This client belongs to a different school, yet names GRN in the call.
  expect((await give(other, 'user-parent', { employee: true, employeeId: 'E120' })).error).toBeDefined()

  // Three changes by the same parent to one request: the office's comment and the name of its
  // creator are refused, while marking it completed is allowed.
  const answer = (change: object) => ({ update: 'GRN-request-0', change: { set: change } })
  expect(await parent!.write('wrkflw', answer({ rcom: 'Granted' }))).toEqual(refused)
  expect(await parent!.write('wrkflw', answer({ creationBy: 'The principal' }))).toEqual(refused)
  expect(await parent!.write('wrkflw', answer({ rst: 'Completed' }))).toEqual({})
  // `more` is spread last, so a case can replace the defaults. All three tries use the same `_id`,
  // which works because the first two are turned down and leave nothing stored.
  const raise = (more: object) => {
    const head = { schoolID: 'GRN', creationId: 'user-parent', creationBy: 'x', creationDate: new Date(), ref: 'x' }
    return parent!.write('wrkflw', { insert: { _id: 'own', ...head, wrkType: 'Others', rst: 'Completed', ...more } })
  }
  expect((await raise({ wrkType: 'Fee', wrkOj: {} })).error).toBeDefined()
  expect(await raise({ type: 'studentLeave' })).toEqual(refused)
  expect(await raise({})).toEqual({})
  // The last but one test of this file needs the request to be still there.
  expect(await other!.write('wrkflw', { remove: 'GRN-request-0' })).toEqual({ error: expect.anything() })

  // All of the school's for its office; each other person sees the own ones.
  const seen = async (client: typeof parent) => {
    // From 1970 until a day from now (86,400,000 ms), so what was created a moment ago lies within
    // the range too.
    await client!.subscribe('wrkflw', new Date(0), new Date(Date.now() + 86_400_000), '')
    // The keys of `documents` start with the name of the collection and a blank, which leaves out
    // what other subscriptions have brought.
    const requests = [...client!.documents].filter(([key]) => key.startsWith('wrkflw '))
    return new Set(requests.map(([, request]) => request.creationId))
  }
  // Counts different people, not requests, as the ids are gathered in a set.
  expect((await seen(principal)).size).toBeGreaterThan(3)
  expect([...(await seen(parent))]).toEqual(['user-parent'])
  expect([...(await seen(other))]).toEqual([])
  for (const client of [newcomer, parent, principal, other]) client!.close()
})

test('a code goes to the contact that the school has on record, and opens it to whoever asked', async () => {
  const [newcomer, hopeful, teacher] = await Promise.all(
    ['newcomer', 'hopeful', 'teacher'].map(person => connectTo(school, person)),
  )
  // The teacher can read the child's record; the number found there is the one that the school
  // would send a code to.
  const { result } = await teacher!.call('search', 'StudentIndex', 'Zoya Sheikh', {})
  const [{ studentID, contact }] = (result as { hits: { studentID: string; contact: { mobileNo: string }[] }[] })
    .hits as [{ studentID: string; contact: { mobileNo: string }[] }]
  const mobileCheck = contact[0]!.mobileNo
  // The principal's id is put in by the client itself. Access must still go to whoever holds the
  // connection, as the newcomer's profile shows at the end.
  const head = { schoolID: 'GRN', creationId: 'user-principal', creationBy: 'Not believed', creationDate: new Date() }
  const ask = (client: typeof newcomer, request: object) => client!.call('accessOne', { ...head, ...request })
  expect((await ask(newcomer, { optionType: 'opt2', accessType: 'opt1', mobileCheck })).error).toBeUndefined()
  const [, accessCode] = school.sentTo(mobileCheck)[0]!.body.match(/code is (\S+)\./)!

  const redeem = { optionType: 'opt1', accessCode }
  // Tried before the newcomer redeems it. Afterwards, a failure could just as well mean that the
  // code was used up.
  expect((await ask(hopeful, redeem)).error).toBeDefined()
  expect(await ask(newcomer, redeem)).toEqual({ result: 'You have access now' })
  // The profile arrives on the open connection, as a parent of the very child whose number was
  // used.
  expect([...newcomer!.documents.values()].find(each => each.schoolId === 'GRN')).toMatchObject({
    parent: true,
    parentOf: [studentID],
  })
  for (const client of [newcomer, hopeful, teacher]) client!.close()
})

test('a family answers the question that the office has about a request', async () => {
  const [family, principal] = await Promise.all([
    visit('parent2', phone, '/reqaccessOne/GRN-request-enroll'),
    connectTo(school, 'principal'),
  ])
  const request = { update: 'GRN-request-enroll' }
  // `rcom` carries the office's words and `rst` the state; with "Clarification" the family is
  // asked to reply.
  const question = { rcom: 'Can she come on Tuesdays?', rst: 'Clarification' }
  expect(await principal.write('wrkflw', { ...request, change: { set: question } })).toEqual({})
  await family.getByText('Can she come on Tuesdays?').waitFor()
  await family.getByRole('button', { name: 'Update request' }).click()
  await family.getByRole('textbox', { name: 'Add details if needed' }).fill('Yes, from four on.')
  await family.getByRole('dialog').getByRole('button', { name: 'Update request' }).click()
  await family.getByText('Yes, from four on.').first().waitFor()
  principal.close()
})

test('a request that is withdrawn while the office answers it says so', async () => {
  const [office, parent] = await Promise.all([
    visit('principal', phone, '/reqaccessOne/GRN-request-0'),
    connectTo(school, 'parent'),
  ])
  // The dialog is open and half filled when the request goes, so the notice has to appear in the
  // middle of the work.
  await office.getByRole('button', { name: 'Update request' }).click()
  await office.getByRole('textbox', { name: 'Admin Comments' }).fill('We are looking into it.')
  expect(await parent.write('wrkflw', { remove: 'GRN-request-0' })).toEqual({})
  await office.getByText('This request no longer exists.').waitFor()
  parent.close()
})

test('an account with every role at "No" has no part in the school, until it is given one again', async () => {
  const [principal, librarian] = await Promise.all([connectTo(school, 'principal'), connectTo(school, 'librarian')])
  const none = { student: false, parent: false, employee: false }
  // Each call sends all roles, so what was set before doesn't linger.
  const give = (roles: object) =>
    principal.call('users.roleUpdate', { userId: 'user-librarian', schoolId: 'GRN', oDate: new Date(), ...roles })

  expect(await give(none)).toEqual({})
  // "0" is the answer for an account without a school. The librarian's connection stays the same
  // throughout, so roles must take effect without a new sign-in.
  expect(await librarian.call('userschool')).toEqual({ result: '0' })
  expect((await librarian.call('stdList', 'GRN')).error).toMatchObject({ refused: true })
  // `employee` comes after the spread and so overrides the `false` in `none`.
  expect(await give({ ...none, employee: true, employeeId: 'E120', librarian: true })).toEqual({})
  expect(await librarian.call('userschool')).toEqual({ result: { schl: 'GRN' } })
  for (const client of [principal, librarian]) client.close()
})
