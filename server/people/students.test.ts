/*
 * Tries out who may read and change a student's record, and who is told of it, by signing in to
 * one sample school as the principal, a teacher, a driver, a parent or a student. The calls go
 * through those sessions, while the store is used directly to prepare a case or to look at the
 * result. The school is made once for all tests, so switches, names, sibling links and notices
 * left by one test are still there in the next. Tests therefore set the switches they depend on
 * and admit new students under numbers of their own.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { describe, expect, test } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { StudentFees, UniformItems, UniformOrders } from '../../contract/fees/kinds.ts'
import { sizesOf } from '../../contract/fees/uniform.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import type { School } from '../../contract/setup/school.ts'
import { fileOf } from '../core/wire/files.ts'
import { payUp } from '../fees/testing.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './leaving.ts'

/**
 * Calling as with a user name gives a session of that user. Without a name it gives one that still
 * has to sign in, as the parents added in the last long test do.
 */
const { store, as, classNamed } = sampleSchool()

/**
 * The first is the child of the parent account. The third is in the same class but of another
 * family, and is the student account's own record.
 */
const [ishaan, diya, kabir] = ['GRN-S1001', 'GRN-S1002', 'GRN-S1004']
const student = (id: string) => store.need(Students, id)
/**
 * Read anew at each call, and it throws if the first student is in no class.
 */
const fiveA = () => student(ishaan).currClasses![0]!.classId!
/**
 * Written straight to the store, past the rules for the school's record. A switch stays as it is
 * set until another test changes it.
 */
const switches = (set: Partial<School>) => store.change(() => store.update(Schools, 'GRN', { set }))
/**
 * Counts from today, so days(-1) is yesterday and days(1) tomorrow, and the tests hold on whatever
 * day they run.
 */
const days = (count: number) => dateOf(addDays(today(), count))
const parentsRole = () => store.first(RoleRecords, { userId: 'user-parent' })!
const refused = /not authori/i

/**
 * Two steps, since a new record is in no class: the office adds the student and then puts him or
 * her into the first student's class, both as of 30 days ago. The session is handed back so that a
 * test can go on as the same office.
 */
async function admit(studentID: string) {
  const office = await as('principal')
  await office.call('insStudent', { schoolID: 'GRN', studentID, admissionNo: studentID, status: true, doj: days(-30) })
  const idSelected = `GRN-${studentID}`
  await office.call('stdAddGroup', { idSelected, groupsName: fiveA(), joinDate: days(-30) })
  return { office, idSelected }
}

describe('the office', () => {
  // Each case replaces one field of a student who would otherwise be accepted. As all of them are
  // refused, N0 is never taken and can serve every time.
  test.each<[Partial<Student>, string | RegExp]>([
    [{ studentID: 'S1001' }, 'ID already exists!'],
    [{ studentID: 'a b' }, 'cannot have spaces'],
    [{ status: false }, 'Date of leaving is required!'],
    [{ schoolID: 'MINI' }, refused],
  ])('is refused a new student with %j', async (fields, text) => {
    const given = { schoolID: 'GRN', studentID: 'N0', admissionNo: 'N0', status: true, doj: days(0), ...fields }
    await expect((await as('principal')).call('insStudent', given)).rejects.toThrow(text)
  })

  // The first attempt fails on insert, where there is no former record, and the second on update,
  // where the number differs from the student's own. The rule leaves the record itself out of its
  // search, so saving an unchanged number is no clash.
  test('gives no admission number twice, at first or later', async () => {
    const { office, idSelected } = await admit('N1')
    const { admissionNo } = student(ishaan)
    const again = { schoolID: 'GRN', studentID: 'N2', admissionNo, status: true, doj: days(0) }
    await expect(office.call('insStudent', again)).rejects.toThrow('Admission No already exists!')
    await expect(office.update('Student', idSelected, { set: { admissionNo } })).rejects.toThrow('already exists')
  })

  test('notes a last day, which takes the student off the roll once it is over', async () => {
    const { office, idSelected } = await admit('N3')
    // Taken after the admission, so the new student's seat is already counted in before, and
    // leaving must bring it down by exactly one.
    const seats = () => store.need(Classes, fiveA()).currFilledSeat!
    const before = seats()
    await expect(office.call('exitStd', { idSelected })).rejects.toThrow('Enter the last day')
    await office.call('exitStd', { idSelected, lastDate: days(1) })
    // The same call without a date was refused two steps earlier, when no last day was noted. Now
    // that there is one, it takes the day back, and dol is gone from the record.
    await office.call('exitStd', { idSelected })
    expect(student(idSelected)).not.toHaveProperty('dol')
    // The last day is still ahead, so the daily run must leave status and class alone.
    await office.call('exitStd', { idSelected, lastDate: days(2), tc: 'TC 7' })
    await store.change(() => daily(store))
    expect(student(idSelected)).toMatchObject({ status: true, tc: 'TC 7', currClasses: [{ classId: fiveA() }] })

    // The day is moved into the past directly in the store, which stands for waiting until it is
    // over.
    await store.change(() => store.update(Students, idSelected, { set: { dol: days(-1) } }))
    await store.change(() => daily(store))
    expect(student(idSelected)).toMatchObject({ status: false, currClasses: [] })
    expect(seats()).toBe(before - 1)

    // Whoever is made active again must stay so: the next daily run may not take the student off
    // once more for the day that has passed.
    await office.update('Student', idSelected, { set: { status: true } })
    await store.change(() => daily(store))
    expect(student(idSelected).status).toBe(true)
  })

  // Both subscriptions bring the same record, the second with less of currClasses. What the
  // session holds must remain the fuller one.
  test('sees a student’s classes whole also after it has searched the list, which needs less of them', async () => {
    const office = await as('principal')
    const classes = () => office.holds('Student').find(each => each._id === 'GRN-S1001')?.currClasses
    office.subscribe('student1', 'GRN-S1001')
    const whole = classes()
    office.subscribe('studentshortlist')
    expect(classes()).toEqual(whole)
  })

  test('chooses a house, and the record says what it is called', async () => {
    const { office, idSelected } = await admit('N4')
    // Only the code is sent. The stamp in the students' rules looks up the badge and adds its
    // description, and a code without a house badge, like STAR, is turned down.
    await office.update('Student', idSelected, { set: { 'house.badgeId': 'TIGER' } })
    expect(student(idSelected).house).toMatchObject({ badgeId: 'TIGER', badgeDesc: 'Tiger House' })
    await expect(office.update('Student', idSelected, { set: { 'house.badgeId': 'STAR' } })).rejects.toThrow('no house')
  })

  test('deletes a record, and its number goes to nobody who would inherit fees and attendance', async () => {
    const rohan = 'GRN-S1003'
    // Paying first leaves fee records under this student's key. They outlast the deletion, and
    // because of them the last step can't give S1003 to a new student.
    await payUp(store, rohan)
    await (await as('principal')).remove('Student', rohan)
    expect(store.find(Classes, { 'studentList._id': rohan })).toEqual([])
    expect((await as('parent')).subscribe('studentone', rohan)).toBe(false)
    expect(store.count(StudentFees, { studentKey: rohan })).not.toBe(0)
    await expect(admit('S1003')).rejects.toThrow('still has records')
  })

  test('deletes a record that was a mistake, and gives its number again', async () => {
    const office = await as('principal')
    const given = { schoolID: 'GRN', studentID: 'N5', admissionNo: 'N5', status: true, doj: days(0) }
    await office.call('insStudent', given)
    // Makes the parent account answer for N5 as well. Deleting the record has to undo this, or the
    // next child with that number would be opened to the former one's parent.
    await store.change(() => store.update(RoleRecords, parentsRole()._id, { push: { parentOf: 'N5' } }))
    await office.remove('Student', 'GRN-N5')
    await admit('N5')
    expect((await as('parent')).subscribe('studentone', 'GRN-N5')).toBe(false)
  })
})

describe('a parent', () => {
  // The first three are fields that a family may not write even for its own child. The address is
  // one that it may, but the last student is another family's.
  test.each<[string, Partial<Student>]>([
    [ishaan, { status: false }],
    [ishaan, { points: 99 }],
    [ishaan, { studentName: 'Somebody' }],
    [kabir, { address: 'Elsewhere' }],
  ])('can’t change %s to %j', async (id, set) => {
    await expect((await as('parent')).update('Student', id, { set })).rejects.toThrow(refused)
  })

  test('corrects the record while the school allows it, and the home and health always', async () => {
    const parent = await as('parent')
    await parent.update('Student', ishaan, { set: { address: '1 New Road' } })
    // With the switch off, the address falls away, while loc and the health fields come from a
    // rule for the own family that asks for no switch. So the address stays at 1 New Road.
    await switches({ optSklPStudentInfo: false })
    await expect(parent.update('Student', ishaan, { set: { address: '2 New Road' } })).rejects.toThrow(refused)
    await parent.update('Student', ishaan, { set: { loc: '18.5,73.8', splAbled: true } })
    expect(student(ishaan)).toMatchObject({ address: '1 New Road', loc: '18.5,73.8' })
  })

  test('gets of a classmate the card, as far as the school’s switches say', async () => {
    // With 999 points this classmate comes first among the stars of the class, which the check on
    // S1004 relies on.
    await store.change(() => store.update(Students, kabir, { set: { picture: '/std.png', points: 999 } }))
    const parent = await as('parent')
    parent.subscribe('studentsbasic', fiveA())
    parent.subscribe('classesone', fiveA())
    const card = () => parent.holds('Student').find(each => each._id === kabir)
    const stars = async () => (await parent.call('stdBadge', 'GRN', fiveA(), null)).map(each => each.studentId)
    expect(card()).toMatchObject({ picture: '/std.png', points: 999 })
    for (const field of ['splAbled', 'allergies', 'needs', 'currClasses']) expect(card()).not.toHaveProperty(field)
    expect((await stars())[0]).toBe('S1004')

    // The session subscribes only once. What it holds has to follow the switch by itself, so the
    // same card loses its picture here, and below the whole classmate disappears.
    await switches({ optSklPhoto: false })
    expect(card()).not.toHaveProperty('picture')

    await switches({ optSklPhotoHide: true })
    expect(parent.holds('Student').map(each => each._id)).toEqual([ishaan])
    expect(parent.holds('Classyear')[0]!.studentList!.map(each => each._id)).toEqual([ishaan])
    // The best five of the class are others, and not the own child among those who show.
    expect(await stars()).toEqual([])
  })
})

describe('the staff', () => {
  // Gives the record as this user gets it, with the fields that he or she may not read missing. It
  // takes the first student held, so the session is a new one that has asked for this student
  // only.
  async function known(username: string, id: string) {
    const person = await as(username)
    person.subscribe('student1', id)
    return person.holds('Student')[0]!
  }

  test('a driver knows the health and the parents’ numbers only of those whom he carries', async () => {
    const { _id } = store.first(SchoolOptions, { schoolId: 'GRN' })!
    // Whoever has the school's student list counts as finding every student in it, so the option
    // is turned off to let the driver's own passengers make the difference.
    await store.change(() => store.update(SchoolOptions, _id, { set: { optSclStaffStd: false } }))
    // The empty object stands for a second contact with whatever fields: toMatchObject wants the
    // array to have the same length, but no more than that of its items.
    expect(await known('driver', diya)).toMatchObject({
      contact: [{ mobileNo: expect.any(String) }, {}],
      needs: { any: expect.any(Boolean), details: expect.any(String) },
    })
    const other = await known('driver', kabir)
    for (const field of ['address', 'loc', 'splAbled', 'needs']) expect(other).not.toHaveProperty(field)
    // Name and relation are what everybody on the school's side reads of a contact. The exact list
    // shows that not even the contact's _id comes along.
    expect(Object.keys(other.contact![0]!)).toEqual(['name', 'relation'])
  })

  // The teacher looks after this student, so it is the switch alone that withholds the numbers.
  // Sending back the contacts as they were read would wipe the numbers out, hence the write is
  // refused as a whole.
  test('a teacher who doesn’t get the numbers can’t save the contacts without them', async () => {
    await switches({ optSklTeachNoInfo: false })
    const { contact } = await known('teacher', kabir)
    expect(contact![0]).not.toHaveProperty('mobileNo')
    await expect((await as('teacher')).update('Student', kabir, { set: { contact } })).rejects.toThrow(refused)
  })

  test('a teacher knows the homes of her own classes only', async () => {
    expect(await known('teacher', diya)).not.toHaveProperty('address')
    expect(await known('teacher', kabir)).toHaveProperty('address')
  })
})

// The rule compares the pairs of mobile number and mail id before and after. A changed number and
// an added contact both alter that list and are refused to the student, while a new occupation
// leaves it equal and passes. The principal may make the very change that the student couldn't.
test('a student can’t put his own number where the parents’ access code would go', async () => {
  await switches({ optSklStudentInfo: true })
  const id = `GRN-${store.first(RoleRecords, { userId: 'user-student' })!.studentId}`
  const [first, ...others] = student(id).contact!
  const save = async (username: string, ...contact: NonNullable<Student['contact']>) =>
    (await as(username)).update('Student', id, { set: { contact } })
  const own = { mobileNo: '9000011111' }
  await expect(save('student', { ...first, ...own }, ...others)).rejects.toThrow('Only a parent')
  await expect(save('student', first!, ...others, { mailID: 'me@home.example' })).rejects.toThrow('Only a parent')
  await save('student', { ...first, occu: 'Pilot' }, ...others)
  await save('principal', { ...first, ...own }, ...others)
})

test('a wrong sibling is taken back on both sides, and siblings whose details were emptied can be linked again', async () => {
  const principal = await as('principal')
  // Two calls rather than one: a single call would link the two siblings with each other as well,
  // and then more than the first student's line would have to go.
  for (const id of ['S1005', 'S1006']) await principal.call('addSibling', { studentId: ishaan, sibling: [id] })
  const [right, wrong] = [student('GRN-S1005'), student('GRN-S1006')]
  expect(wrong.siblingDetails).toContain(student(ishaan).studentName)
  const siblingDetails = student(ishaan)
    .siblingDetails!.split('\n')
    .filter(line => !line.includes(wrong.studentName!))
  // Editing the text is enough to undo the link. The sibling whose line is missing now loses the
  // first student's line and id, but keeps the line about somebody else, and the other sibling
  // keeps the link.
  await principal.update('Student', ishaan, { set: { siblingDetails: siblingDetails.join('\n') } })
  expect(student(wrong._id).siblingDetails).toBe('Bhuvan Reddy, 4-A')
  expect(student(wrong._id).siblingIds).toEqual([])
  expect(student(right._id)).toMatchObject({ siblingIds: expect.arrayContaining(['S1001']) })
  expect(student(ishaan).siblingIds).not.toContain('S1006')

  const link = () => principal.call('addSibling', { studentId: ishaan, sibling: ['S1004'] })
  await link()
  // Unsetting removes the field instead of leaving an empty text, so linking again has to cope
  // with a record that has no siblingDetails at all.
  await principal.update('Student', ishaan, { unset: ['siblingDetails'] })
  await link()
  expect(student(ishaan).siblingDetails).toContain(student('GRN-S1004').studentName)
})

// One name is the beginning of the other, so a mere comparison of how the line starts would take
// both off the third record. The pattern has no m flag and its dot matches no line break, so it
// also proves that exactly one line is left.
test('who is taken out as a sibling keeps another whose name begins alike', async () => {
  const principal = await as('principal')
  const [short, long, wrong] = ['GRN-S1010', 'GRN-S1011', 'GRN-S1012'] as const
  await principal.update('Student', short, { set: { studentName: 'Ravi Das' } })
  await principal.update('Student', long, { set: { studentName: 'Ravi Dasgupta' } })
  await principal.call('addSibling', { studentId: short, sibling: ['S1011', 'S1012'] })
  await principal.update('Student', short, { set: { siblingDetails: 'Ravi Dasgupta' } })
  expect(student(wrong).siblingDetails).toMatch(/^Ravi Dasgupta.*$/)
})

test('a record that was deleted is named on none of the family’s', async () => {
  const principal = await as('principal')
  const doj = dateOf(today())
  const mistake = {
    schoolID: 'GRN',
    studentID: 'S8001',
    admissionNo: 'S8001',
    studentName: 'Made Twice',
    status: true,
    doj,
  }
  await principal.call('insStudent', mistake)
  // Kept from before the link, because the deletion must bring the text back to just this.
  const { siblingDetails } = student('GRN-S1020')
  await principal.call('addSibling', { studentId: 'GRN-S1020', sibling: ['S8001'] })
  expect(student('GRN-S1020').siblingDetails).toContain('Made Twice')
  await principal.remove('Student', 'GRN-S8001')
  expect(student('GRN-S1020')).toMatchObject({ siblingIds: [], siblingDetails })
})

// The switch may let the driver open the student, but addSibling also asks for a teaching role,
// and the student isn't the driver's own child either.
test('a driver links no siblings, even where every teacher of a class may open its students', async () => {
  await switches({ optSklStdTeacher: true })
  const link = (await as('driver')).call('addSibling', { studentId: ishaan, sibling: ['S1004'] })
  await expect(link).rejects.toThrow(refused)
})

test('the school hears what a family writes for all classmates, and of another admission number', async () => {
  await switches({ optSklStudentInfo: true })
  const { studentId } = store.first(RoleRecords, { userId: 'user-student' })!
  const set = { aboutYou: 'I can beat Ishaan.', admissionNo: '2026/0299' }
  await (await as('student')).update('Student', `GRN-${studentId}`, { set })
  // Holds all notices the user has had so far, from earlier tests too, so the checks look for one
  // among them and don't compare the whole list.
  const toldTo = (userId: string) => store.find(Notices, { userId }).map(each => each.data.post!.msg)
  expect(toldTo('user-teacher')).toContain('Classmates now read about Kabir Anand: “I can beat Ishaan.”')
  expect(toldTo('user-principal')).toContainEqual(expect.stringContaining('to 2026/0299'))
})

// The sibling is renamed and moved to another class between the two calls. Linking again must
// replace the former line instead of adding a second, and the lines follow the order of the
// numbers in the call.
test('brothers and sisters stand on each other’s records once, as they are called and placed now', async () => {
  const principal = await as('principal')
  const [one, other] = ['GRN-S1010', 'GRN-S1011']
  const add = (...sibling: string[]) => principal.call('addSibling', { studentId: one, sibling })
  await add('S1011')
  await principal.update('Student', other, { set: { studentName: 'Esther Lobo' } })
  const [from, toClass] = [student(other).currClasses![0]!.classId!, classNamed('9')._id]
  await principal.call('stdMoveGroup', { schoolID: 'GRN', idSelected: from, toClass, studentName: ['S1011'] })
  await add('S1011', 'S1012')
  expect(student(one).siblingDetails).toBe(
    `Esther Lobo, 9-A\n${student('GRN-S1012').studentName}, ${student('GRN-S1012').currClasses![0]!.cls}`,
  )
})

test('whoever relies on what the record says hears who changes it: the school, the child or one of the parents', async () => {
  const [office, teacher, child, mother] = [await as('principal'), await as('teacher'), await as('student'), await as()]
  await office.call('addUsrCls', 'kabirs-mother', '', 'a secret', kabir, '', 'Parent', 'GRN')
  await mother.call('signIn', 'kabirs-mother', 'a secret')
  await mother.call('changePassword', 'a secret', 'another secret')
  // Earlier tests have turned some of these off, and the writes by the mother and the child below
  // need them.
  await switches({ optSklStudentInfo: true, optSklPStudentInfo: true, optSklPhotoUpd: true })
  await switches({ orderOpenDt: days(-1), orderCloseDt: days(1) })
  const toldTo = (userId: string) => store.find(Notices, { userId }).map(each => each.data.post!.msg)
  // The mother's is the only parent account added for this student so far, and her user id is kept
  // here to read her notices.
  const { userId } = store.first(RoleRecords, { parentOf: 'S1004', parent: true })!

  await mother.update(Students, kabir, { set: { splAbled: true, allergies: 'Peanuts' } })
  for (const who of ['user-teacher', 'user-nurse'])
    expect(toldTo(who)).toContainEqual(expect.stringMatching('“Peanuts”'))
  // Only splAbled is switched off and the allergies aren't sent, yet the notice to the mother and
  // the nurse still quotes what the record said.
  await teacher.update(Students, kabir, { set: { splAbled: false } })
  for (const who of [userId, 'user-nurse'])
    expect(toldTo(who)).toContainEqual(expect.stringMatching(/^Asha Sundaram has changed the allergies .*“Peanuts”/))
  await teacher.update(Students, kabir, { set: { admissionNo: 'A-77' } })
  expect(toldTo('user-principal')).toContainEqual(
    expect.stringMatching(/^Asha Sundaram has changed .* of Kabir Anand: the admission number from .* to A-77/),
  )

  const item = store.first(UniformItems, { schoolID: 'GRN' })!
  const order = { schoolID: 'GRN', studentKey: kabir, code: item.code, sizes: sizesOf(item)[0]!, nosReq: '1' } as const
  await mother.insert(UniformOrders, { _id: 'shirt', ...order })
  await child.remove(UniformOrders, 'shirt')
  // Read before the child overwrites it, since the office's notice names the former address. The
  // mother's notice further down says only that the address was changed.
  const { address } = store.need(Students, kabir)
  await child.update(Students, kabir, { set: { address: 'Nowhere 1' } })
  // Whoever has to put it right reads what it was.
  expect(toldTo('user-principal')).toContain(
    `Kabir Anand has changed on the school’s record of Kabir Anand: the address from ${address} to Nowhere 1.`,
  )
  const photo = (id: string) => child.update(Students, kabir, { set: { picture: `/files/${id}/x.png` } })
  const elsewhere = 'https://elsewhere.example/x.png'
  const me = { set: { 'profile.picture': elsewhere } }
  // A path under /files/ isn't enough: no file with that id has been stored. A picture at an
  // outside address is refused in the same way, for an account as for a student.
  for (const write of [photo('elsewhere'), mother.update(Accounts, userId!, me)])
    await expect(write).rejects.toThrow('not stored at the school')
  mkdirSync(dirname(fileOf('stored')))
  // An empty file will do, and the same kind of write that failed above now goes through.
  writeFileSync(fileOf('stored'), '')
  await photo('stored')
  expect(toldTo(userId)).toEqual(
    expect.arrayContaining([
      expect.stringContaining('is no longer ordered for Kabir Anand'),
      'Kabir Anand has changed on the school’s record of Kabir Anand: the address.',
    ]),
  )
  expect(toldTo('user-tailor')).toContainEqual(expect.stringContaining('is no longer ordered for Kabir Anand'))
  expect(toldTo('user-teacher')).toContain('The family has changed the photo of Kabir Anand.')

  // A second account of the family stands for the father.
  await office.call('addUsrCls', 'kabirs-father', '', 'a secret', kabir, '', 'Parent', 'GRN')
  const father = await as()
  await father.call('signIn', 'kabirs-father', 'a secret')
  await father.call('changePassword', 'a secret', 'another secret')
  await mother.insert(UniformOrders, { _id: 'skirt', ...order })
  await father.remove(UniformOrders, 'skirt')
  // One notice for the shirt that the child took back and one for the skirt that the father did:
  // the mother, who ordered both, hears of each.
  expect(toldTo(userId).filter(text => text.includes('is no longer ordered'))).toHaveLength(2)
  // The notice reads as if nothing had been there before, though the teacher's write left the
  // allergies alone: with splAbled off, the record counts as saying nothing.
  await father.update(Students, kabir, { set: { splAbled: true, allergies: 'Eggs' } })
  await father.update(Students, kabir, { set: { modeTransport: 'Car' } })
  for (const who of [userId, 'user-teacher', 'user-nurse'])
    expect(toldTo(who)).toContainEqual(expect.stringMatching(/it said nothing, and now says “Eggs”/))
  expect(toldTo(userId)).toContainEqual(expect.stringMatching(/of Kabir Anand: the way to school/))
})
