/*
 * Follows a family's account from its first sign-in to the question of whose it is: the name it
 * signs with, what the office may say about it, and what that means for access, password links,
 * requests and notes of illness. One sample school serves all tests, and each change to its
 * records stays. Tests that need a clean start therefore take a new family from familyOf and put
 * its key into the user names. Others use named accounts such as nurse or parent and delete them,
 * so a test that needs one of these has to run before.
 */
import { describe, expect, test } from 'vitest'
import { notKnown, type OpenOwner } from '../../contract/accounts/ids.ts'
import { Accounts, OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import { AttendanceDays } from '../../contract/attendance/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { addAccount } from './credentials.ts'
import { familiesIn, type Person, request, secret } from './testing.ts'

const school = sampleSchool()
const { store, as, sentTo, classNamed, employee } = school
const { roleOf, show, join, familyOf, signature, firstSignIn } = familiesIn(school)
/**
 * A function and not a constant, so that each call gets dates of its own.
 */
const dated = () => ({ creationDate: new Date(), oDate: new Date() })

describe('who signs', () => {
  test('is the parent to whom the code went, whatever either writes over a name', async () => {
    const { office, key, mails } = await familyOf()
    const [usha, mohan] = [await join('usha.code', mails[0]), await join('mohan.code', mails[1])]
    // Read before Mohan writes anything. The office's later update builds on these names, so it
    // starts from "Mohan Rao" whatever his own update did.
    const { contact = [] } = store.need(Students, key)
    // Mohan writes "Usha Rao" over both contacts and then another name into his own profile. His
    // signature must follow neither.
    await mohan.update(Students, key, { set: { contact: contact.map(each => ({ ...each, name: 'Usha Rao' })) } })
    await mohan.update(Accounts, store.first(Accounts, { username: 'mohan.code' })!._id, {
      set: { 'profile.userName': 'School Office' },
    })
    expect([await signature(usha, key), await signature(mohan, key)]).toEqual(['Usha Rao', 'Mohan Rao'])
    // The office's spelling does count. The signature changes without a new code, so the name is
    // looked up through the contact and isn't kept from the first sign-in.
    await office.update(Students, key, {
      set: { contact: contact.map(each => ({ ...each, name: `${each.name} MA` })) },
    })
    expect(await signature(mohan, key)).toBe('Mohan Rao MA')
  })

  test('is nobody by name with the paper alone, be it the student, until a code to that person shows it', async () => {
    const mobileNo = '9848022340'
    const { office, key, student } = await familyOf()
    const [usha, mohan] = student().contact!
    // Only Usha's entry gets this number, so a code sent to it points to one person. The test
    // after this one shows the opposite case, with one mail address for both parents.
    await office.update(Students, key, { set: { contact: [{ ...usha!, mobileNo }, mohan!] } })
    const username = `paper ${key}`
    const person = await firstSignIn(office, username, key)
    const nobody = `Parent of ${store.need(Students, key).studentName}`
    expect(await signature(person, key)).toBe(nobody)
    // Nor is it the parents' word that the child is ill, or who collects it.
    const classId = store.need(Students, key).currClasses!.find(each => each.type === 'Main')!.classId!
    const ill = { studentID: key, selectClass: [classId], leaveStartDate: dateOf(today()), leaveNote: 'Ill' }
    await person.call('leaveStudentApply', ill)
    // Takes away today's stored attendance of the class, past the rules, so that the absCheck
    // below starts with none for this day.
    await store.change(() => {
      for (const { _id } of store.find(AttendanceDays, { classId, createdDt: dateOf(today()) }))
        store.withoutRules.remove(AttendanceDays, _id)
    })
    // Asks as the office whether the child's absence counts as told by the parents. It is called
    // twice about the same leave: false while nobody knows who sent it, true once the account is
    // known to be Usha's.
    const isToldOf = async () =>
      (await office.call('absCheck', 'GRN', classId, today(), 'All Day', 'None')).aList.find(each => each._id === key)!
        .checkedN
    expect(await isToldOf()).toBe(false)
    await office.update(Schools, 'GRN', { set: { optSklPStudentPickInfo: true } })
    const rocky = {
      pickPersonName: 'Rocky',
      pickPersonRel: 'Relative',
      pickPersonPhno: '9848022338',
      pickUpType: 'all',
    }
    // Wrapped in a function because it runs twice: it is refused while the account is nobody's,
    // and passes at the end with the same details.
    const collect = () => person.call('pickR1', { ...rocky, schoolId: 'GRN', studentId: key, ...dated() } as never)
    await expect(collect()).rejects.toThrow('which of the parents you are')
    // Asking for a code isn't enough, and a wrong one is refused. The owner is settled only when
    // the right code is shown.
    await person.call('accessOne', { ...request, optionType: 'opt2', accessType: 'opt1', mobileCheck: mobileNo })
    expect(await signature(person, key)).toBe(nobody)
    await expect(person.call('accessOne', { ...request, optionType: 'opt1', accessCode: 'guessed' })).rejects.toThrow(
      'not right',
    )
    expect(await show(person, mobileNo)).toBe('You have access now')
    expect([await signature(person, key), await isToldOf()]).toEqual(['Usha Rao', true])
    await collect()
  })

  test('is known to the office alone where no code can tell, which finds them all in one list', async () => {
    // Both parents get the same address, so the right code proves that the person is one of the
    // family but not which one.
    const mailID = 'both.rao@home.example'
    const { office, key, usha, mohan, student } = await familyOf({ mailID })
    const username = `open ${key}`
    const person = await firstSignIn(office, username, key)
    // The office's list covers the whole school, so it is narrowed to this account.
    const open = async () => (await office.call('openOwners')).filter(each => each.username === username)
    expect(await show(person, mailID)).toMatch(/not who of it you are .* others have this contact too/)
    const [{ userId, contacts }] = (await open()) as [OpenOwner]
    // The choices end with notKnown, by which the office can say that it doesn't know either.
    expect(contacts).toMatchObject([{ label: 'Usha Rao' }, { label: 'Mohan Rao' }, notKnown])
    await expect(person.call('setOwner', userId, key, usha)).rejects.toThrow('not authorised')
    await office.call('setOwner', userId, key, mohan)
    // Once the office has named Mohan, the account signs with his name and is gone from the list
    // of open ones.
    expect([await signature(person, key), await open()]).toEqual(['Mohan Rao', []])
    // Another's code doesn't make him another.
    await show(person, '9848022330')
    expect(await signature(person, key)).toBe('Mohan Rao')
    // With Mohan off the contacts, the id stored for the account leads to nobody. The account
    // counts as open again and returns to the list.
    const contact = student().contact!.filter(each => each._id !== mohan)
    await office.update(Students, key, { set: { contact } })
    expect((await open()).length).toBe(1)
  })
})

describe('the same holds', () => {
  test('for a mother on the staff, who signs as an employee for as long as she is one', async () => {
    const mother = await as('staffparent')
    const [child] = store.first(RoleRecords, { userId: 'user-staffparent' })!.alist!.addInfo!.stdlistKey!
    expect(await signature(mother, child!)).toBe('Nandini Reddy')
    const [, nandini] = store.need(Students, child).contact!
    const office = await as('principal')
    // The entry to rename is found by identity, so this relies on both reads answering the same
    // objects. An entry that was copied in between would keep its old name.
    const { contact } = store.need(Students, child)
    await office.update(Students, child!, {
      set: { contact: contact!.map(each => (each === nandini ? { ...each, name: 'Nandini R.' } : each)) },
    })
    // Her last day is yesterday, so today she is no longer an employee. The contact is spelt
    // "Nandini R." and the employee "Nandini Reddy", which shows from which record the signature
    // comes.
    await office.call('removeEmp', {
      idSelected: employee('Nandini Reddy')._id,
      lastDate: dateOf(addDays(today(), -1)),
    })
    expect(await signature(mother, child!)).toBe('Nandini R.')
  })
})

test('what the office says of a user id is stored with what it was asked for, and only the office says it', async () => {
  const [one, other] = [await familyOf(), await familyOf()]
  const { office, mohan } = one
  const username = `both ${one.key}`
  const teacher = await as('teacher')
  await firstSignIn(office, username, one.key)
  const { alist, ...role } = roleOf(username)!
  // Asks about a child of the other family, which the account doesn't have yet. The office can
  // thus be asked before the role is saved.
  const [open] = await office.call('openOwnersFor', role.userId, [other.key])
  expect(open).toMatchObject({ username, student: other.key })
  // Nothing was stored by the question.
  expect([roleOf(username)!.parentOf, store.need(Accounts, role.userId).contactIds]).toEqual([[one.id], {}])
  // The account needs a word for each child: Mohan of the first family for the child it loses,
  // Mohan of the second for the one it gains.
  const [his, hers] = [
    { userId: role.userId, student: one.key, contact: mohan },
    { userId: role.userId, student: other.key, contact: other.mohan },
  ]
  // The new parentOf leaves out the first child. With the reason "change" this ends the access of
  // the person, not just of the account: Mohan's id lands in accessEnded of that child.
  await office.call('users.roleUpdate', { ...role, parentOf: [other.id] }, undefined, 'change', [his, hers])
  expect([one.student().accessEnded, roleOf(username)!.parentOf]).toEqual([[mohan], [other.id]])
  expect(store.need(Accounts, role.userId).contactIds).toMatchObject({ [other.key]: other.mohan })

  // Where an access has ended, a new id is somebody's from the beginning.
  expect(await office.call('openOwnersFor', undefined, [one.key])).toHaveLength(1)
  // Usha is named as the owner. Only Mohan's access has ended, so her id opens the child's pages
  // from the start; without a name it would stay closed, since it might be his.
  await office.call('addUsrCls', `hers ${one.key}`, '', secret, one.key, '', 'Parent', 'GRN', one.usha)
  expect(roleOf(`hers ${one.key}`)!.alist!.addInfo!.stdlistKey).toEqual([one.key])
  await expect(teacher.call('deleteUsrInSchool', username, 'change', [hers])).rejects.toThrow('not authorised')
})

test('a parent whose new mail address the office has entered gets the link for a new password there, and no longer at the old one', async () => {
  const { office, key, mails, student } = await familyOf()
  // The new address is the old one with "new." in front, so the two can't be mixed up in the count
  // of mails.
  const [username, next] = [`mother ${key}`, `new.${mails[0]}`]
  await store.change(() => addAccount(store, { username, emails: [mails[0]] }))
  await join(username, mails[0])
  const [usha, mohan] = student().contact!
  await office.update(Students, key, { set: { contact: [{ ...usha!, mailID: next }, mohan!] } })
  for (const address of [mails[0], next]) await (await as()).call('forgotPassword', address)
  // Only mails with a token are counted, as other notices may go to the same address. The old
  // address must get none, the new one exactly one.
  const links = [mails[0], next].map(address => sentTo(address).filter(each => each.body.includes('token=')).length)
  expect(links).toEqual([0, 1])
})

test('so does an employee, and a student with a user id of the own', async () => {
  const office = await as('principal')
  const [teacher, pupil] = ['GRN-E104', `GRN-${roleOf('student')!.studentId}`]
  for (const [username, set] of [
    ['teacher', (mailID: string) => office.update(Employees, teacher, { set: { mailID } })],
    ['student', (mailID: string) => office.update(Students, pupil, { set: { mailID } })],
  ] as const) {
    // The office sets the first address and then the second, so that the second is a change from a
    // known one.
    const [was, is] = [`${username}@orbilane.example`, `${username}@new.example`]
    await set(was)
    await set(is)
    for (const address of [was, is]) await (await as()).call('forgotPassword', address)
    const links = [was, is].map(address => sentTo(address).filter(each => each.body.includes('token=')).length)
    // The user name stands on both sides only to show in a failure which of the two accounts it
    // was.
    expect([username, ...links]).toEqual([username, 0, 1])
    expect(sentTo(`user-${username}`)[0]!.body).toContain(`${is} as your mail address now`)
  }
  // What she enters herself may be mistyped.
  await (await as('teacher')).update(Employees, teacher, { set: { mailID: 'teachr@new.example' } })
  await (await as()).call('forgotPassword', 'teachr@new.example')
  // An address that she entered herself gets no link for a password. Her account is asked to
  // confirm it first.
  expect(sentTo('teachr@new.example')).toEqual([])
  expect(sentTo('user-teacher')[0]!.body).toContain('Please confirm it')
})

test('what somebody has asked the office for is there under the next user id, and so is the answer', async () => {
  const { office, key, usha, mohan } = await familyOf()
  const ask = (person: Person, rdesc: string) =>
    person.insert(OfficeRequests, {
      ...request,
      wrkType: 'Others',
      ref: 'x',
      rst: 'in Progress',
      rdesc,
      oreq: 'Please',
    })
  await ask(await firstSignIn(office, `mother ${key}`, key, usha), `hers ${key}`)
  await ask(await as('nurse'), 'the nurse’s')
  // What is left after taking out the ids and alist is sent again below for the new user id, which
  // makes it the same nurse's.
  const { _id: _, userId: __, alist, ...nurse } = roleOf('nurse')!
  await office.call('deleteUsrInSchool', `mother ${key}`, 'slip')
  await office.call('deleteUsrInSchool', 'nurse', 'slip')
  await office.call('usrInSchool', ['the nurse', '', secret])
  await office.call('users.roleUpdate', { ...nurse, userId: store.first(Accounts, { username: 'the nurse' })!._id })
  await (await as('the nurse')).call('changePassword', secret, 'my own words')
  // The father's id is made before the mother's second one. If requests went to the next id of the
  // family and not of the person, he would get hers.
  await firstSignIn(office, `father ${key}`, key, mohan)
  await firstSignIn(office, `again ${key}`, key, usha)
  const requestsOf = async (username: string) => {
    const person = await as(username)
    person.subscribe('wrkflw')
    return person.holds(OfficeRequests).map(each => each.rdesc)
  }
  expect(await Promise.all([`father ${key}`, `again ${key}`, 'the nurse'].map(requestsOf))).toEqual([
    [],
    [`hers ${key}`],
    ['the nurse’s'],
  ])
  // The request was made under an id that has since been deleted. The answer has to reach the
  // account that Usha has now.
  const { _id } = store.first(OfficeRequests, { rdesc: `hers ${key}` })!
  await office.update(OfficeRequests, _id, { set: { rst: 'Completed' } })
  const { _id: hers } = store.first(Accounts, { username: `again ${key}` })!
  expect(sentTo(hers)[0]!.body).toContain('Your request has been answered')
})

test('the roles of a student who isn’t there bring nobody what others have asked the office for', async () => {
  const office = await as('principal')
  const whose = () => store.find(OfficeRequests, {}).map(each => each.creationId)
  const before = whose()
  await office.call('usrInSchool', ['too early', '', secret])
  const { _id: userId } = store.first(Accounts, { username: 'too early' })!
  const role = { userId, schoolId: 'GRN', oDate: new Date(), student: true, studentId: 'S9999' }
  await office.call('users.roleUpdate', role)
  // The length is checked too, because with no requests at all the comparison would hold without
  // proving anything.
  expect([before.length > 0, whose()]).toEqual([true, before])
})

test('a mother’s word that her child is ill holds, also once her id was lost and deleted', async () => {
  const [office, mother, { _id: classId }] = [await as('principal'), await as('parent'), classNamed('5')]
  const ill = { studentID: 'GRN-S1001', selectClass: [classId], leaveStartDate: dateOf(today()) }
  await mother.call('leaveStudentApply', { ...ill, leaveNote: 'Ill' })
  // The leave was sent while the id still existed. Deleting the id afterwards must not turn it
  // into the word of somebody unknown.
  await office.call('deleteUsrInSchool', 'parent', 'slip')
  const { aList } = await office.call('absCheck', 'GRN', classId, today(), 'All Day', 'None')
  expect(aList.find(each => each._id === ill.studentID)!.checkedN).toBe(true)
})
