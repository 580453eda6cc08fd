/*
 * Checks how user ids are made, renamed, listed, moved to another school and ended, by calling the
 * server as different people of one sample school. A test gets a client from `as`, signed in under
 * the name given or under none, makes calls with it, and then looks at the answer, at what the
 * client holds by subscription, or straight into the store. The store is set up once and not
 * reset, so the order of the tests matters: the id `the.teacher`, made in place of `teacher`, is
 * used again by a later test, and the school's option for teachers stays off until a test turns it
 * on.
 */
import { expect, test } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { ClassworkItems } from '../../contract/homework/kinds.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { sampleSchool } from '../testing.ts'

/**
 * One store serves all the tests below, so an account that one test deletes or moves stays so for
 * those after it.
 */
const { store, as, employee, sentTo } = sampleSchool()
const refused = 'You are not authorised'
/**
 * The hyphen before the name matters: `-5-A` ends the key of class 5-A, but not one that ends in
 * `-15-A`. A name without an active class in GRN makes the lookup throw, because the result is
 * used unchecked.
 */
const classId = (name: string) =>
  store.find(Classes, { schoolID: 'GRN', status: true }).find(aClass => aClass._id.endsWith(`-${name}`))!._id
/**
 * The type keeps this a pair; without it TypeScript would infer `string[]`, which doesn't fit
 * where a tuple is expected.
 */
const secret: [string, string] = ['a secret', 'a secret']

test('the ids that a class lacks are made once, and each opens its own child only', async () => {
  const [teacher, visitor] = [await as('teacher'), await as()]
  const before = await teacher.call('getclsuserlist', classId('5-A'), 'GRN')
  // The list is keyed by student, with the ids as its values, so an empty value marks a child who
  // has none yet.
  const [child] = Object.keys(before).filter(id => !before[id]!.length)
  // Somebody else takes the name that the child's parent id would get, which forces the server on
  // to the next one, ending in `P2`.
  await (await as()).call('signUp', { username: `${child}P`, password: 'a squatter' })

  // Both calls start before either has answered. If each made ids from what it saw at the start, a
  // child would end up with two.
  const both = await Promise.all([1, 2].map(() => teacher.call('addIdsForCls', classId('5-A'), 'GRN', 'Parent')))
  const { res } = both[1]!
  // Counts the ids per child that aren't the student's own and expects exactly one for each child,
  // however the two calls overlapped.
  expect(
    Object.values(await teacher.call('getclsuserlist', classId('5-A'), 'GRN')).map(
      ids => ids.filter(id => !id.student).length,
    ),
  ).toEqual(Object.keys(res).map(() => 1))
  // Which of the two calls made this id isn't fixed, so both messages are joined before the
  // password is read out of the table.
  const [, password] = both
    .map(each => each.msg)
    .join()
    .match(new RegExp(`${child}P2</span></td><td>(\\w+)`))!
  await visitor.call('signIn', `${child}P2`, password!)
  // `toMatchObject` compares arrays in full, so a second child in `stdlistKey` would fail here,
  // while `arrayContaining` lets the class list hold more than 5-A.
  expect(visitor.holds('UsrRole')[0]!.alist!.addInfo).toMatchObject({
    stdlistKey: [child],
    classlistKey: expect.arrayContaining([classId('5-A')]),
  })
  // The password is shown in the message to the teacher, but must not stand in plain text anywhere
  // in the accounts.
  expect(JSON.stringify(store.find(Accounts))).not.toContain(password)
})

test('nobody keeps an address from whom it belongs to, and a misspelt id keeps what was written under it', async () => {
  const [office, stranger] = [await as('principal'), await as()]
  const mail = 'right.person@home.example'
  const signUp = (username: string, email?: string) =>
    stranger.call('signUp', { username, email, password: 'a secret' })
  await expect(signUp(mail)).rejects.toThrow('your own')
  await signUp('squatter', mail)
  // The office enters an address that a sign-up has already claimed. The office's entry wins, as
  // the lookup of the owner then shows.
  await office.call('usrInSchool', ['right.persn', mail, 'a secret'])
  const owner = () => store.first(Accounts, { 'emails.address': mail })!
  expect(owner().username).toBe('right.persn')
  await expect((await as()).call('signUp', { username: 'another', email: mail, password: 'a secret' })).rejects.toThrow(
    'Email',
  )

  // The key is kept from before the renaming, so that the check after it proves that the same
  // account got the new name, not a new account. Whatever refers to the key therefore still holds.
  const { _id } = owner()
  await expect(office.call('renameUsrInSchool', 'right.persn', 'teacher', '')).rejects.toThrow('already exists')
  await office.call('renameUsrInSchool', 'right.persn', 'right.person', 'right@home.example')
  expect(store.get(Accounts, _id)).toMatchObject({
    username: 'right.person',
    emails: [{ address: 'right@home.example' }],
  })
  await (await as()).call('signIn', 'right.person', 'a secret')
})

test('a teacher looks after the families of her classes, while the school lets her, and never after staff', async () => {
  const [teacher, principal] = [await as('teacher'), await as('principal')]
  const add = (student: string) =>
    teacher.call('addUsrCls', `id of ${student}`, '', 'a secret', student, '', 'Student', 'GRN')
  expect(await add('GRN-S1001')).toMatchObject({
    student: true,
    name: 'Ishaan Krishnan',
    lastlogin: 'never',
    pass: 'a secret',
  })
  await teacher.call('resetUsrInSchool', secret, 'id of GRN-S1001')

  // A child from a class that isn't the teacher's; the office makes an id for it, so that the loop
  // below also meets a family outside her classes.
  const stranger = store.need(Classes, classId('8-A')).studentList![0]!._id!
  await principal.call('addUsrCls', 'of class 8', '', 'a secret', stranger, '', 'Student', 'GRN')
  await expect(add(stranger)).rejects.toThrow(refused)
  await expect(teacher.call('getclsuserlist', classId('8-A'), 'GRN')).rejects.toThrow(refused)
  await expect((await as('driver')).call('getclsuserlist', classId('Route1'), 'GRN')).rejects.toThrow(refused)
  // The first is a teacher too, with a child in a class of hers.
  for (const other of ['staffparent', 'principal', 'of class 8', 'newcomer', 'nobody']) {
    await expect(teacher.call('resetUsrInSchool', secret, other)).rejects.toThrow(refused)
    await expect(teacher.call('deleteUsrInSchool', other)).rejects.toThrow(refused)
  }

  // The teacher stays signed in while the option changes, so the refusals that follow show that it
  // is read at the time of the call. It also stops her from deleting an id she had made herself,
  // which the principal still can.
  await principal.update('School', 'GRN', { set: { optSklAllowTeacherCreateId: false } })
  await expect(add('GRN-S1004')).rejects.toThrow(refused)
  await expect(teacher.call('addIdsForCls', classId('5-A'), 'GRN', 'Student')).rejects.toThrow(refused)
  await expect(teacher.call('deleteUsrInSchool', 'id of GRN-S1001')).rejects.toThrow(refused)
  await principal.call('deleteUsrInSchool', 'id of GRN-S1001')
})

// A row holds what is typed, as name, address and password, and a part of the expected refusal.
// The lengths fall just where they must fail: `abc` has 3 characters of at least 5, `short` has 5
// of at least 6.
test.each([
  [['abc', '', 'a secret'], 'at least 5'],
  [['teacher,nurse', '', 'a secret'], 'without commas'],
  [['teacher', '', 'a secret'], 'Username already'],
  [['somebody', 'Teacher@orbilane.example', 'a secret'], 'Email already'],
  [['somebody', 'no address', 'a secret'], 'Invalid email'],
  [['somebody', '', 'short'], 'at least 6'],
])('there is no new id of %j', async (typed, why) => {
  await expect((await as('principal')).call('usrInSchool', typed)).rejects.toThrow(why)
})

test('the recent ids follow a new id, its roles and its end', async () => {
  const principal = await as('principal')
  principal.subscribe('usrlst')
  // A function, not a value, because the subscribed list changes with the calls below and has to
  // be read afresh.
  const listed = () => principal.holds('Usrlst').find(each => each.username === 'new.clerk')
  await principal.call('usrInSchool', ['new.clerk', '', 'a secret'])
  const userId = listed()!._id
  await principal.call('users.roleUpdate', {
    userId,
    schoolId: 'GRN',
    oDate: new Date(),
    employee: true,
    employeeId: 'E105',
  })
  expect(listed()).toMatchObject({ employee: true, employeeId: 'E105' })
  // The role was given by the number E105 alone; the list for the office resolves it to the
  // employee's name.
  expect((await principal.call('getuserlistp')).find(line => line.rid === userId)).toMatchObject({
    eid: true,
    employee: 'Celine Fernandes',
  })
  await principal.call('deleteUsrInSchool', 'new.clerk')
  expect(listed()).toBeUndefined()
  expect(principal.holds('Usrlst')).toHaveLength(20)
})

test('the operator sees and adds the accounts of the school whose pages are open', async () => {
  // The same account twice, told apart by the school being visited. That decides what the calls
  // see, not the account itself.
  const [away, home] = [await as('operator', { visited: 'MINI' }), await as('operator')]
  await away.call('usrInSchool', ['mini.clerk', '', 'a secret'])
  const namesFor = async (operator: typeof home) => (await operator.call('getuserlistp')).map(line => line.username)
  expect(await namesFor(away)).toContain('mini.clerk')
  expect(await namesFor(away)).not.toContain('teacher')
  expect(await namesFor(home)).not.toContain('mini.clerk')
  // An account of another school is reported as unknown here, not as forbidden.
  await expect(away.call('usrForceResetPwd', 'teacher')).rejects.toThrow('no user teacher')
})

test('a change of password is forced on all who are named, or on none', async () => {
  const [principal, nurse] = [await as('principal'), await as('nurse')]
  await expect(principal.call('usrForceResetPwd', 'nurse, own')).rejects.toThrow('no user own')
  await expect(principal.call('usrForceResetPwd', 'nurse, operator')).rejects.toThrow(refused)
  await expect(principal.call('usrForceResetPwd', 'nurse, principal')).rejects.toThrow('principal is your own account')
  // `nurse` was named first in all three refused calls, so her call still working proves that
  // nothing was applied before the bad name was met.
  await nurse.call('usrAList')
  // Spaces, a line break and a trailing comma are all accepted in the list of names.
  await principal.call('usrForceResetPwd', ' doctor,\nnurse, ')
  await expect(nurse.call('usrAList')).rejects.toThrow(refused)
})

test('the reports count sign-ins as they happen, and escape what people call themselves', async () => {
  const principal = await as('principal')
  // The last value of the first data set is today's, read from a fresh report at each call.
  const staffToday = async () =>
    (await principal.call('usrAnalytics', 'GRN')).empFreq!.data.data.datasets[0]!.data.at(-1) as number
  const before = await staffToday()
  // Two sign-ins by one person raise today's figure by one, so people are counted, not sign-ins.
  await as('tailor')
  await as('tailor')
  expect(await staffToday()).toBe(before + 1)

  // A name that would close the attribute and open a tag if it were put into the report as it is.
  await principal.call('addUsrCls', '"><b>bold', '', 'a secret', 'GRN-S1001', '', 'Parent', 'GRN')
  const report = await principal.call('usrclsrep', { school: 'GRN', cls: classId('5-A') })
  expect(report).toContain('data-a1="&quot;&gt;&lt;b&gt;bold,parent"')
  expect(report).not.toContain('Rohan Krishnan')
  // `[^"]*` keeps the match within one attribute, so the name is looked for anywhere in a list of
  // ids, but not in the text after it.
  expect(await principal.call('usrstdrep', { school: 'GRN' })).not.toMatch(/data-a1="[^"]*staffparent/)
  expect(await principal.call('usremprep', { school: 'GRN' })).not.toMatch(/data-a1="(principal|operator|own)"/)
})

test('the operator loads all lines or none', async () => {
  const operator = await as('operator')
  const run = (type1: 'C' | 'S', list: string, passset = 'a secret') =>
    operator.call('addUsr', { type1, list, passset })
  const good = 'mini.head, head@mini.example, mini, The Head'
  await expect(run('C', `${good}\n\nother.head\t\tNONE`)).rejects.toThrow('Line 3: There is no school')
  expect(await run('C', good)).toBe('User ids created: 1')
  const head = await as('mini.head')
  expect(head.holds('UsrRole')).toMatchObject([{ schoolId: 'MINI', admin: true }])
  // A new password set by the operator also ends the session that is open: the head's client loses
  // its roles and has to sign in again.
  await run('S', 'mini.head', 'another secret')
  expect(head.holds('UsrRole')).toEqual([])
  await head.call('signIn', 'mini.head', 'another secret')
})

test('only the operator gives an account to another school, and its roles stay behind', async () => {
  const [operator, finance] = [await as('operator'), await as('finance')]
  const move = (by: typeof operator, to: string) =>
    by.update('Users', 'user-finance', { set: { 'profile.schoolID': to } })
  await expect(move(finance, 'OWN')).rejects.toThrow(refused)
  await expect(move(await as('principal'), 'OWN')).rejects.toThrow(refused)
  await expect(move(operator, 'NONE')).rejects.toThrow('no school with the code')
  await move(operator, 'OWN')
  // The open client loses the roles at once, though the account itself goes on and is listed at
  // the new school.
  expect(finance.holds('UsrRole')).toEqual([])
  expect((await (await as('own')).call('getuserlistp')).map(line => line.username)).toContain('finance')
})

test('a parent’s id is among those of leavers only once the last child has left', async () => {
  const principal = await as('principal')
  const children = store.first(RoleRecords, { userId: 'user-parent' })!.alist!.addInfo!.stdlistKey!
  const offered = []
  for (const idSelected of children) {
    await principal.call('exitStd', { idSelected, lastDate: dateOf(addDays(today(), -1)) })
    // Takes the part of the report after the heading for leavers; without such a heading it is
    // empty, and no id counts as offered.
    const [, leavers = ''] = (await principal.call('usrstdrep', { school: 'GRN' })).split('who have left')
    // Matches `parent` only as a whole name in the comma-separated list, so `staffparent` doesn't
    // count.
    offered.push(/data-a1="([^"]*,)?parent[,"]/.test(leavers))
  }
  // With two children this expects `[false, true]`: the id is offered after the last exit, not
  // before.
  expect(offered).toEqual(children.map(id => id === children.at(-1)))
})

test('next year’s class doesn’t stand in the charts for this year’s of the same name', async () => {
  const principal = await as('principal')
  const bars = async () => (await principal.call('usrAnalytics', 'GRN')).classAFreq!.data.data.labels!.length
  const before = await bars()
  // A second 5-A, for another year, has to add a bar of its own; merged by name, the count would
  // stay the same.
  await principal.call('insClass', { schoolID: 'GRN', year: '2090', class1: '5', section: 'A', typeOfClass: 'Main' })
  expect(await bars()).toBe(before + 1)
})

test('a teacher whose id was deleted and made anew finishes what was begun under the old one', async () => {
  const work = { schoolID: 'GRN', classID: classId('5-A'), workTitle: 'Draft', status: '1' }
  // Written past the rules, so that the work can carry the old account as its creator without her
  // having to make it.
  await store.change(
    () => void store.withoutRules.put(ClassworkItems, { _id: 'begun', ...work, creationId: 'user-teacher' } as never),
  )
  // The role is copied without its own key, the account and the derived list. What remains
  // includes the employee's number, which links the new account to the old: `keepWritings` notes a
  // deleted id in the `formerIds` of that employee.
  const { _id: _, userId: __, alist: ___, ...role } = store.first(RoleRecords, { userId: 'user-teacher' })!
  const office = await as('principal')
  await office.call('deleteUsrInSchool', 'teacher')
  await office.call('usrInSchool', ['the.teacher', '', 'a secret'])
  const { _id: userId } = store.first(Accounts, { username: 'the.teacher' })!
  await office.call('users.roleUpdate', { ...role, userId })
  const again = await as('the.teacher')
  await again.call('changePassword', 'a secret', 'her own secret')
  again.subscribe('classwork', classId('5-A'))
  expect(JSON.stringify(again.holds('Classwork' as never))).toContain('begun')
})

test('teachers who make their classes’ ids together don’t hold up who is signing in beside them', async () => {
  const visitor = await as()
  const classes = ['1-A', '2-A', '3-A', '4-A', '6-A', '7-A'].map(classId)
  const people = await Promise.all(classes.map(() => as('principal')))
  let made = 0
  // Started but not awaited; `made` goes up as each class is finished.
  const ids = people.map((person, place) =>
    person.call('addIdsForCls', classes[place]!, 'GRN', 'Parent').then(() => made++),
  )
  await expect(visitor.call('signIn', 'parent', 'a guess')).rejects.toThrow('forbidden')
  // The failed sign-in has been answered before any of the six classes was done. Had it queued
  // behind them, `made` would be above 0.
  expect(made).toBe(0)
  // Waits for the rest, so that the work doesn't run on into the next test and a failure in it is
  // noticed.
  await Promise.all(ids)
})

test('with a teacher go the passwords that she has given and nobody has changed; the office hears who uses the others unproven', async () => {
  const [teacher, principal, family] = [await as('staffparent'), await as('principal'), await as()]
  // An earlier test has turned this off, and without it she couldn't give ids at all.
  await principal.update('School', 'GRN', { set: { optSklAllowTeacherCreateId: true } })
  const child = store.need(Classes, classId('1-A')).studentList![0]!._id!
  const give = (username: string) => teacher.call('addUsrCls', username, '', 'a secret', child, '', 'Parent', 'GRN')
  // What a family does with a password on paper: signs in with it and chooses its own. From then
  // on the given one no longer has to be ended.
  const takeOver = async (username: string) => {
    await family.call('signIn', username, 'a secret')
    await family.call('changePassword', 'a secret', 'another secret')
  }
  // Four ids with four fates: changed but unproven, changed and proven, untouched, and later reset
  // by the office.
  for (const name of ['taken over', 'the mother', 'never used', 'by office']) await give(name)
  await takeOver('the mother')
  const mother = store.first(Accounts, { username: 'the mother' })!._id
  const say = () => principal.call('setOwner', mother, child, store.need(Students, child).contact![0]!._id!)
  await say()
  // She has a new password given to the mother, who hears of it, and has to show again who it is.
  await teacher.call('resetUsrInSchool', ['a secret', 'a secret'], 'the mother')
  expect(sentTo(mother)[0]?.body ?? '').toBe(
    'staffparent has changed the password of your user id. If that is not right, please tell the school’s office.',
  )
  await takeOver('the mother')
  await say()
  await teacher.call('renameUsrInSchool', 'taken over', 'taken over', 'hers@private.example')
  await takeOver('taken over')
  // The new password is the same text as the teacher's, so only who gave it last can explain why
  // this id still works after she leaves.
  await principal.call('resetUsrInSchool', secret, 'by office')
  // A last day of yesterday ends her access at once, and with it the passwords she gave.
  await principal.call('removeEmp', {
    idSelected: employee('Nandini Reddy')._id,
    lastDate: dateOf(addDays(today(), -1)),
  })

  const signIn = async (name: string, password: string) => (await as()).call('signIn', name, password)
  await expect(signIn('never used', 'a secret')).rejects.toThrow('Login forbidden')
  await signIn('taken over', 'another secret')
  await signIn('by office', 'a secret')
  await signIn('the mother', 'another secret')
  // Nobody has confirmed the address that she had entered.
  await (await as()).call('forgotPassword', 'hers@private.example')
  expect(sentTo('hers@private.example')).toEqual([])
  const told = store.find(Notices, { userId: 'user-principal' }).map(each => each.data.post?.msg)
  // The full stop right after `never used` shows that no other id is named as ended.
  expect(told).toContainEqual(expect.stringMatching(/^Nandini Reddy has no access .* have ended: never used\./))
  // It may be she who has taken one over.
  expect(told).toContainEqual(expect.stringMatching(/^Nobody has shown .*: taken over\./))

  // It was somebody else who has left.
  await principal.call('removeEmp', { idSelected: employee('Nandini Reddy')._id })
  // Removing the employee without a last day takes the end back. `resumeGivenPasswords` restores
  // the password that was set aside in `services.ended`, so the old one works again.
  await signIn('never used', 'a secret')
})

test('so do those of a teacher who loses her user id, once she uses no other', async () => {
  const [teacher, principal] = [await as('the.teacher'), await as('principal')]
  const idOf = (username: string) => store.first(Accounts, { username })!._id
  const { _id: _, alist, ...role } = store.first(RoleRecords, { userId: idOf('the.teacher') })!
  // Gives the same employee two more ids, neither of them used so far. An unused id doesn't count
  // as a way for her to work on.
  for (const username of ['her second', 'her third']) {
    await principal.call('usrInSchool', [username, '', 'a secret'])
    await principal.call('users.roleUpdate', { ...role, userId: idOf(username) })
  }
  await teacher.call('addUsrCls', 'on paper', '', 'a secret', 'GRN-S1004', '', 'Parent', 'GRN')
  const signIn = async () => (await as()).call('signIn', 'on paper', 'a secret')
  // The question says what the answer does, also where the roles alone go.
  const ends = async (username: string) => [
    await principal.call('whatEnds', [username]),
    await principal.call('whatEnds', [username], { userId: idOf(username), schoolId: 'GRN', oDate: new Date() }),
  ]
  const open = expect.stringMatching(/ access ends.* But nobody has used her second, her third yet/)
  expect(await ends('the.teacher')).toEqual([open, open])
  await as('her second')
  const worksOn = expect.stringMatching(/ works on under the\.teacher\. Only her second loses/)
  expect(await ends('her second')).toEqual([worksOn, worksOn])
  // With both used ids going together, only the never used third would remain, so she no longer
  // works on.
  expect(await principal.call('whatEnds', ['her second', 'the.teacher'])).not.toContain('works on')
  await principal.call('deleteUsrInSchool', 'her second', 'change')
  // Her first id is still in use, so she keeps her access and the password she gave still holds.
  await signIn()
  await principal.call('deleteUsrInSchool', 'the.teacher', 'change')
  // Now the last id she has used is gone. The unused third doesn't keep the given password alive.
  await expect(signIn()).rejects.toThrow('Login forbidden')
})

test('roles that say nothing are refused, and not “updated”', async () => {
  const principal = await as('principal')
  await principal.call('usrInSchool', ['nobody yet', '', 'a secret'])
  const { _id: userId } = store.first(Accounts, { username: 'nobody yet' })!
  // All three kinds are switched off and no other role is named, so there would be nothing to
  // save.
  const nothing = { userId, schoolId: 'GRN', oDate: new Date(), student: false, parent: false, employee: false }
  await expect(principal.call('users.roleUpdate', nothing)).rejects.toThrow('choose whose id nobody yet is')
})
