/*
 * Changes accounts through the server methods of a sample school and checks who hears of it. What
 * was said is read in two ways: as notices kept in the store, and as letters recorded by sentTo.
 * One school serves all the tests, so their order counts: parent2, whose role the second test
 * borrows, is renamed and deleted by the third.
 */
import { expect, test } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { sampleSchool } from '../testing.ts'

/** What is done to accounts is heard of by those whom it concerns. */

const { store, as, sentTo, classNamed } = sampleSchool()
/**
 * Oldest first, which is why the tests below take the last with at(-1). The lookup counts on a
 * post in each notice and throws where there is none.
 */
const heard = (user: string) => store.find(Notices, { userId: user }).map(each => each.data.post!.msg)

test('the ids for a whole class leave out whom the office has refused before', async () => {
  const [teacher, principal, father] = [await as('teacher'), await as('principal'), await as()]
  const child = 'GRN-S1004'
  // One and the same id, asked for three times: the principal gets it before and after the
  // refusal, the teacher is turned away in between.
  const give = (who: typeof teacher) => who.call('addUsrCls', 'the.father', '', 'a secret', child, '', 'Parent', 'GRN')
  await give(principal)
  await father.call('signIn', 'the.father', 'a secret')
  // The id has to be in use before it is deleted. One that nobody has used leaves no refusal
  // behind, and the rest of this test would have nothing to find.
  await father.call('changePassword', 'a secret', 'another secret')
  const { _id } = store.first(Accounts, { username: 'the.father' })!
  await principal.call('setOwner', _id, child, store.need(Students, child).contact![0]!._id!)
  await principal.call('deleteUsrInSchool', 'the.father', 'change')
  // A teacher doesn't look after that family's ids any more.
  const made = await teacher.call('addIdsForCls', classNamed('5')._id, 'GRN', 'Parent')
  expect([made.res[child], made.msg]).toEqual([undefined, expect.not.stringContaining('Kabir Anand')])
  await expect(give(teacher)).rejects.toThrow('not authorised')
  // The principal's answer does have an entry for the child, with no parent's id in it, and the
  // message names the person left out. The teacher was told neither.
  const { res, msg } = await principal.call('addIdsForCls', classNamed('5')._id, 'GRN', 'Parent')
  expect([res[child]!.filter(each => !each.student), msg]).toEqual([[], expect.stringMatching(/office.*Kabir Anand/)])
  // Leaving out holds for the whole class only. By naming the id, the office can still give it
  // again.
  await give(principal)
  const reset = teacher.call('resetUsrInSchool', ['another one', 'another one'], 'the.father')
  await expect(reset).rejects.toThrow('not authorised')
})

test('parents who have read that a stranger sees their child hear that it was a slip', async () => {
  const principal = await as('principal')
  const { _id: _, alist, ...role } = store.first(RoleRecords, { userId: 'user-parent2' })!
  const child = `GRN-${role.parentOf![0]}`
  // Of an id that was never a child's, nobody knows whose it is when it becomes that one's.
  const owner = { userId: role.userId, student: child, contact: store.need(Students, child).contact![1]!._id! }
  const give = (some: object) => principal.call('users.roleUpdate', { ...role, ...some }, undefined, 'slip', [owner])
  const told = () => heard('user-parent').filter(each => each.startsWith('parent2'))
  // Two ways of losing the child: first no role is left at all, then the old role with the
  // person's own child comes back. S1001 is given anew before each, so both start from the same
  // slip.
  for (const right of [{ parent: false, parentOf: [] }, role]) {
    await give({ parentOf: ['S1001'] })
    expect(told().at(-1)).toMatch(/can see the pages of Ishaan/)
    await give(right)
    expect(told().at(-1)).toMatch(/doesn’t see the pages of Ishaan Krishnan any more/)
  }
})

test('a family hears of its new user name, and the office that a teacher has deleted one', async () => {
  const [teacher, parent2] = [await as('teacher'), store.first(Accounts, { username: 'parent2' })!]
  const emails = parent2.emails!.map(each => ({ ...each, verified: true }))
  await store.change(() => store.update(Accounts, parent2._id, { set: { emails } }))
  await teacher.call('renameUsrInSchool', 'parent2', 'zoyas-mother', emails[0]!.address)
  // Letters come newest first, unlike the notices above.
  expect(sentTo(emails[0]!.address)[0]!.body).toContain('please sign in as zoyas-mother')
  await teacher.call('deleteUsrInSchool', 'zoyas-mother')
  expect(heard('user-principal')).toContain(
    'teacher has deleted the user id zoyas-mother, which a family has been using.',
  )
})

test('the administrators hear of a new one', async () => {
  const principal = await as('principal')
  const role = { schoolId: 'GRN', oDate: new Date(), employee: true, admin: true }
  await principal.call('users.roleUpdate', { ...role, userId: 'user-finance', employeeId: 'E105' })
  // The order matters: finance is an administrator by now, and so hears of the librarian.
  await principal.call('users.roleUpdate', { ...role, userId: 'user-librarian', employeeId: 'E106' })
  expect(heard('user-finance')).toContain('principal has made librarian an administrator of the school.')
})

test('parents read once of somebody who sees all their children, and are greeted by the name that the school has', async () => {
  const principal = await as('principal')
  await principal.call('usrInSchool', ['rajan', '', 'a secret'])
  const { _id: userId } = store.first(Accounts, { username: 'rajan' })!
  const mother = store.first(RoleRecords, { userId: 'user-parent' })!
  const all = mother.alist!.addInfo!.stdlist!
  const role = { userId, schoolId: 'GRN', oDate: new Date(), parent: true, parentOf: mother.parentOf! }
  await principal.call('users.roleUpdate', role)
  // A list of exactly one notice, with the names of all the children joined in it, shows that
  // there wasn't one for each child.
  expect(heard('user-parent').filter(each => each.startsWith('rajan'))).toEqual([
    expect.stringContaining(`can see the pages of ${all.map(each => each.studentName).join(', ')} from now on`),
  ])
  const rajan = await as('rajan')
  // Asked anew each time, because setOwner below changes what this session holds.
  const owner = () => rajan.holds(Accounts)[0]!.owner
  expect(owner()).toBeUndefined()
  const [child] = all
  const [contact] = store.need(Students, child!.id).contact!
  await principal.call('setOwner', userId, child!.id, contact!._id!)
  expect(owner()).toBe(contact!.name)
})

test('a child’s own user id doesn’t look like a stranger’s to its parents', async () => {
  await (await as('principal')).call('addIdsForCls', classNamed('5')._id, 'GRN', 'Student')
  // The id is the child's key with an S behind it: GRN-S1001 becomes GRN-S1001S.
  expect(sentTo('user-parent')[0]!.body).toMatch(/^GRN-S1001S is the user id of Ishaan Krishnan from now on/)
})
