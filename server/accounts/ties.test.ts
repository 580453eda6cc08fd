/*
 * Follows how an account is tied to a child or an employee by an address on that record, and how
 * the tie ends. Most tests go the same way: the office writes a contact into a record, join
 * fetches a code by that address and hands it in, and roleOf shows what the account has got. Then
 * the record or the role is changed, and the test looks at what is left, who is asked and who is
 * told. One school and its store serve all the tests, and some go on with what earlier ones have
 * left, such as the account mother, so they have to run in this order.
 */
import { expect, test } from 'vitest'
import { Accounts, OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { familyReach } from '../../contract/people/reach.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { PickUpPersons } from '../../contract/transport/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { addAccount } from './accounts.ts'

const { store, as, sentTo, employee, classNamed } = sampleSchool()

/**
 * Undefined means that the account is there but has no role. For a name without an account it
 * throws, so a mistyped name can't pass as lost access.
 */
const roleOf = (username: string) => store.first(RoleRecords, { userId: store.first(Accounts, { username })!._id })
/**
 * The x is no real user. What the server stores under creationId is the asker's own id, and a test
 * below relies on that to give access back.
 */
const request = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }
/**
 * Keys are the school and the student's number. Roles keep the number alone, so GRN-S1020 appears
 * in parentOf as S1020.
 */
const own = 'GRN-S1020'
const strangers = 'GRN-S1021'

/**
 * Can be called again for the same name: the account is made only once, while the code is asked
 * for each time. The answer is the session, whether or not access came of it.
 */
async function join(username: string, emailCheck: string) {
  if (!store.first(Accounts, { username })) await store.change(() => addAccount(store, { username, emails: [] }))
  const person = await as(username)
  await person.call('accessOne', { ...request, optionType: 'opt2', accessType: 'opt1', emailCheck })
  // Takes the code out of the newest letter. Without a letter, or with one that has no code in it,
  // accessCode is undefined and nothing is handed in.
  const [, accessCode] = sentTo(emailCheck)[0]?.body.match(/code is (\S+)\./) ?? []
  if (accessCode) await person.call('accessOne', { ...request, optionType: 'opt1', accessCode })
  return person
}

/**
 * The questions about lost contacts that the office hasn't settled yet. Tests expect this to be
 * empty again at their end, since later ones take the first question for their own.
 */
const asked = () => store.find(OfficeRequests, { wrkType: 'Contact', rst: { $ne: 'Completed' } })

test('a mother who stood in a stranger’s record too loses that child when the office says so, and keeps her own', async () => {
  const office = await as('principal')
  const mailID = 'mother@home.example'
  for (const id of [own, strangers])
    await office.update('Student', id, { set: { contact: [{ name: 'Mother', mailID }] } })
  const mother = await join('mother', mailID)
  // One address in two records gives both children by a single code.
  expect(roleOf('mother')!.parentOf).toEqual(['S1020', 'S1021'])
  await store.change(() => store.update(Schools, 'GRN', { set: { optSklPStudentPickInfo: true } }))
  const uncle = {
    pickPersonName: 'Uncle',
    pickPersonRel: 'Relative',
    pickPersonPhno: '9848022338',
    pickUpType: 'all',
  } as const
  // Something she does for the child that isn't hers, so that there is an entry to be withdrawn
  // with the tie.
  await mother.call('pickR1', {
    ...uncle,
    schoolId: 'GRN',
    studentId: strangers,
    creationDate: new Date(),
    oDate: new Date(),
  } as never)

  const right = { set: { contact: [{ name: 'Mother', mailID: 'other@home.example' }] } }
  // Correcting the record takes nothing away yet. It only raises a question, and the child goes
  // when the office answers it with endTie.
  await office.update('Student', strangers, right)
  const [question] = asked()
  expect(question!.wrkOj!.desc).toContain(mailID)
  expect(sentTo('user-principal')[0]!.body).toContain('mother')
  // She can neither make the question vanish nor answer it herself.
  await expect(mother.remove(OfficeRequests, question!._id)).rejects.toThrow()
  await expect(mother.call('endTie', question!._id)).rejects.toThrow('not authorised')
  await office.call('endTie', question!._id)
  expect(sentTo('user-principal')[0]!.body).toContain('No longer allowed to collect')
  expect(roleOf('mother')!.parentOf).toEqual(['S1020'])
  // The entry stays in the store and is switched off, not deleted.
  expect(store.first(PickUpPersons, { studentID: strangers, 'pickup.pickPersonName': 'Uncle' })!.pickup.status).toBe(
    false,
  )
  expect(asked()).toEqual([])
})

test('a family that enters its new number itself stays; the office is asked when that one goes', async () => {
  await store.change(() => store.update(Schools, 'GRN', { set: { optSklPStudentInfo: true } }))
  const mother = await as('mother')
  // Her old address goes here too, but by her own hand, so nobody has to be asked.
  await mother.update('Student', own, { set: { contact: [{ name: 'Mother', mailID: 'new@home.example' }] } })
  expect(asked()).toEqual([])
  const office = await as('principal')
  // A second administrator, to show below which of the two gets the letter.
  const colleague = { userId: 'user-finance', employeeId: 'E105', employee: true, admin: true }
  await office.call('users.roleUpdate', { ...colleague, schoolId: 'GRN', oDate: new Date() })
  await office.update('Student', own, { set: { contact: [{ name: 'Father' }] } })
  expect(asked()).toHaveLength(1)
  // Who has changed it knows why.
  const question = 'new@home.example is no longer a contact of'
  // The question goes to the principal, who made the change, and not to finance, who may have no
  // letter at all; hence the optional access.
  expect(['user-principal', 'user-finance'].map(who => !!sentTo(who)[0]?.body.startsWith(question))).toEqual([
    true,
    false,
  ])
  // Put back, nothing was lost.
  await office.update('Student', own, { set: { contact: [{ name: 'Mother', mailID: 'new@home.example' }] } })
  // The return of the address settles the question without endTie.
  expect(asked()).toEqual([])
})

test('a father whose address stood in an employee’s record is no employee any more when the office says so', async () => {
  // The address that belongs there is kept, to be put back below.
  const { _id, mailID } = employee('Celine Fernandes')
  const office = await as('principal')
  await office.update('Teacher', _id, { set: { mailID: 'father@home.example' } })
  await join('father', 'father@home.example')
  expect(roleOf('father')).toMatchObject({ employee: true })
  await office.update('Teacher', _id, { set: { mailID } })
  await office.call('endTie', asked()[0]!._id)
  // Being an employee was all that this account had, so the whole role goes, unlike the mother's
  // above, who kept a child.
  expect(roleOf('father')).toBeUndefined()
})

test('a family’s account goes on at the children’s next school once they have all left the first', async () => {
  const [office, newcomer] = [await as('principal'), 'moving@home.example']
  // The same child at two schools. The first round rewrites GRN-S1030 with the new contact, the
  // second copies it as M1 of MINI, so one address leads to both.
  for (const id of ['GRN-S1030', 'MINI-M1'])
    await store.change(() => {
      const { _id, ...any } = store.need(Students, 'GRN-S1030' as never)
      const [schoolID, studentID] = id.split('-') as [string, string]
      store.withoutRules.put(Students, {
        ...any,
        _id: id,
        schoolID,
        studentID,
        contact: [{ name: 'Mother', mailID: newcomer }],
      })
    })
  const mother = await join('moving', newcomer)
  // The school given here comes after the spread and so replaces the GRN of the request. The join
  // above went to GRN.
  const ask = () =>
    mother.call('accessOne', {
      ...request,
      schoolID: 'MINI',
      optionType: 'opt2',
      accessType: 'opt1',
      emailCheck: newcomer,
    })
  const redeem = () =>
    mother.call('accessOne', {
      ...request,
      schoolID: 'MINI',
      optionType: 'opt1',
      accessCode: sentTo(newcomer)[0]!.body.match(/code is (\S+)\./)![1]!,
    })
  await ask()
  // The code does arrive, but can't be redeemed while the child is still at the first school.
  await expect(redeem()).rejects.toThrow('in use as somebody else')
  // With yesterday as the last day, the child has already left today.
  await office.call('exitStd', { idSelected: 'GRN-S1030', lastDate: dateOf(addDays(today(), -1)) } as never)
  // No new code is asked for: being refused hasn't used up the first one.
  await redeem()
  expect(roleOf('moving')).toMatchObject({ schoolId: 'MINI', parentOf: ['M1'] })

  // The same at the word of that office, which has to be asked.
  const [next, other] = [await as('mini'), await as('parent2')]
  const role = { userId: 'user-parent2', schoolId: 'MINI', oDate: new Date(), parent: true, parentOf: ['M1'] }
  await expect(next.call('users.roleUpdate', role)).rejects.toThrow('another school')
  await office.call('exitStd', { idSelected: 'GRN-S1005', lastDate: dateOf(addDays(today(), -1)) } as never)
  // The refusal changes its reason. The account is free now, but this office can't take in
  // somebody who hasn't asked for it.
  await expect(next.call('users.roleUpdate', role)).rejects.toThrow('not authorised')
  const words = {
    preqStudentName: 'Zoya',
    preqStudentClass: '5',
    preqStudentParent: 'Salma',
    preqStudentContact: '555',
  }
  // The request in words is what was lacking: the very same call goes through right after it.
  await other.call('accessOne', { ...request, schoolID: 'MINI', optionType: 'opt3', pchk: true, ...words })
  await next.call('users.roleUpdate', role)
  expect(roleOf('parent2')).toMatchObject({ schoolId: 'MINI', parentOf: ['M1'] })
})

test('an employee who signs up before having a class is a teacher for as long as the lists say so', async () => {
  const [_id, mailID] = ['GRN-N1', 'new@school.example']
  const office = await as('principal')
  const groupsName = [classNamed('5')._id]
  const doj = dateOf(today())
  await office.call('insTeacher', {
    schoolID: 'GRN',
    teacherID: 'N1',
    empID: 'N1',
    teacherName: 'New',
    status: true,
    doj,
  })
  await office.update('Teacher', _id, { set: { mailID } })
  await join('early', mailID)
  expect(roleOf('early')).toMatchObject({ employee: true })
  // Falsy and not false, as the field may be missing altogether.
  expect(roleOf('early')!.teacher).toBeFalsy()
  // Having a class is enough to make the role a teacher's. She neither signs in again nor asks for
  // another code.
  await office.call('empAddGroup', { idSelected: _id, groupsName, classTeacher: 'Teacher' })
  expect(roleOf('early')!.teacher).toBe(true)
  expect(store.first(Accounts, { username: 'early' })!.roles).toContainEqual({ role: 'teacher', scope: 'GRN' })
})

test('a contact that a teacher enters makes nobody a parent until the office or a parent confirms it', async () => {
  await store.change(() => store.update(Schools, 'GRN', { set: { optSklTeachNoInfo: true } }))
  const ishaan = 'GRN-S1001'
  const { contact = [] } = store.need(Students, ishaan as never)
  const [teacher, parent] = [await as('teacher'), await as('parent')]
  // Nothing marks the contact as unconfirmed here. The server does that by itself, as the next
  // steps show.
  await teacher.update('Student', ishaan, {
    set: { contact: [...contact, { name: 'Aunt', mailID: 'aunt@home.example' }] },
  })
  expect(sentTo('user-parent')[0]!.body).toContain('aunt@home.example')
  // Whoever entered the contact can't be the one to confirm it.
  await expect(teacher.update('Student', ishaan, { unset: ['unconfirmed'] })).rejects.toThrow('not authorised')
  await join('the.aunt', 'aunt@home.example')
  // The account exists by now, but the address has brought it no role.
  expect(roleOf('the.aunt')).toBeUndefined()
  await parent.update('Student', ishaan, { unset: ['unconfirmed'] })
  // Confirming alone gives no access. The aunt has to come with her address once more.
  await join('the.aunt', 'aunt@home.example')
  expect(roleOf('the.aunt')).toMatchObject({ parentOf: ['S1001'] })
  expect(sentTo('user-parent')[0]!.body).toContain('the.aunt can see the pages')
})

// Each row has a child of its own, so that a refusal in one can't spoil the other. The third
// column makes the role that is left over; where it is undefined, the id is deleted instead.
test.each([
  ['taken from the account', 'S1040', (username: string) => ({ ...roleOf(username)!, parent: false, parentOf: [] })],
  ['deleted with the id', 'S1041', undefined],
])(
  'access that the office has %s comes back only by the office, whose word a code asks for',
  async (how, child, left) => {
    const office = await as('principal')
    const mails = [`${child}.out@home.example`.toLowerCase(), `${child}.stays@home.example`.toLowerCase()] as const
    const contact = mails.map(mailID => ({ name: mailID, mailID }))
    await office.update('Student', `GRN-${child}`, { set: { contact } })
    const [father, mother] = [`father ${how}`, `mother ${how}`]
    await join(father, mails[0])
    if (left) {
      const { alist, ties, ...role } = left(father)
      await office.call('users.roleUpdate', role)
    } else await office.call('deleteUsrInSchool', father)

    await join(father, mails[0])
    // The address is still on the record, yet it no longer opens the account by itself. What comes
    // of the code is a request to the office.
    expect(roleOf(father)).toBeUndefined()
    const request = store.first(OfficeRequests, { wrkType: 'AccessReq', preqStudentContact: mails[0] })
    expect(request).toMatchObject({ pchk: true })
    expect(sentTo('user-principal')[0]!.body).toContain('asks for access')
    await join(mother, mails[1])
    // The refusal is meant for one person: the other contact of the same child gets in as usual.
    expect(roleOf(mother)).toMatchObject({ parentOf: [child] })

    // The id is taken from the request, because a deleted account has been made anew by join and
    // has another id than before.
    const { creationId: userId } = request!
    const role = { userId, schoolId: 'GRN', oDate: new Date(), parent: true, parentOf: [child] }
    await office.call('users.roleUpdate', role)
    expect(roleOf(father)).toMatchObject({ parentOf: [child] })
  },
)

test('an id that is deleted before anybody has used it bars nobody', async () => {
  const office = await as('principal')
  const mailID = 'unused@home.example'
  await office.update('Student', 'GRN-S1042', { set: { contact: [{ name: 'Mother', mailID }] } })
  await office.call('addUsrCls', 'unneeded', mailID, 'a secret', 'GRN-S1042', '', 'Parent', 'GRN')
  // Nobody has signed in with it, so the deletion says nothing about the person behind the
  // address.
  await office.call('deleteUsrInSchool', 'unneeded')
  await join('the.mother', mailID)
  expect(roleOf('the.mother')).toMatchObject({ parentOf: ['S1042'] })
})

test('a child that was never an account’s bars none of its own family', async () => {
  const office = await as('principal')
  const mailID = 'own.father@home.example'
  await office.update('Student', 'GRN-S1043', { set: { contact: [{ name: 'Father', mailID }] } })
  const { alist, ...nurse } = roleOf('nurse')!
  await office.call('users.roleUpdate', { ...nurse, parent: true, parentOf: ['S1043'] })
  // Gives the nurse back the role she had before, which takes the child away again. The father
  // below must not pay for that slip.
  await office.call('users.roleUpdate', nurse, undefined, 'slip')
  await join('own.father', mailID)
  expect(roleOf('own.father')).toMatchObject({ parentOf: ['S1043'] })
})

test('whose access has ended neither lets himself in by another contact nor gets the school’s messages', async () => {
  const office = await as('principal')
  const [out, granny, mother] = ['out@home.example', 'granny@home.example', 'in@home.example']
  const contact = [out, mother].map(mailID => ({ name: mailID, mailID }))
  await office.update('Student', 'GRN-S1044', { set: { contact } })
  const father = await join('the.outed', out)
  // He adds this address while he still has access, as a second way in for later.
  await father.update('Student', 'GRN-S1044', { set: { contact: [...contact, { name: 'Granny', mailID: granny }] } })
  const { alist, ties, ...role } = roleOf('the.outed')!
  await office.call('users.roleUpdate', { ...role, parent: false, parentOf: [] })
  await join('the.outed', granny)
  expect(roleOf('the.outed')).toBeUndefined()
  // His own address is left out of the school's messages. The one he added still gets them, though
  // it didn't let him in.
  expect(familyReach(store.need(Students, 'GRN-S1044')).mails).toEqual([mother, granny])
  const all = [out, mother, granny]
  await office.call('users.roleUpdate', role)
  // All three are back, although nobody has touched the contacts: the address had stayed on the
  // record and was only passed over.
  expect(familyReach(store.need(Students, 'GRN-S1044')).mails).toEqual(all)

  const give = () => office.call('addUsrCls', 'again', out, 'a secret', 'GRN-S1044', '', 'Parent', 'GRN')
  await give()
  // This sign-in is what makes the id a used one. Without it the deletion would bar nobody, as
  // with the unused id above.
  await as('again')
  await office.call('deleteUsrInSchool', 'again')
  expect(familyReach(store.need(Students, 'GRN-S1044')).mails).toEqual([mother, granny])
  await give()
  expect(familyReach(store.need(Students, 'GRN-S1044')).mails).toEqual(all)
})

test('what somebody has entered for a child that was never his goes with the access, and excuses no absence', async () => {
  const [office, stranger] = [await as('principal'), await as('mother')]
  const child = 'GRN-S1001'
  const { _id, alist, ...role } = roleOf('mother')!
  // The slip: S1001 is added to the child she has already. The role as it was is kept in role, to
  // be put back below.
  await office.call('users.roleUpdate', { ...role, parentOf: [...role.parentOf!, 'S1001'] })
  const { contact = [] } = store.need(Students, child)
  const mailID = 'stranger@home.example'
  await stranger.update('Student', child, {
    set: { contact: [...contact, { name: 'Ravi', relation: 'Father', mailID }] },
  })
  const classId = classNamed('5')._id
  const ill = { studentID: child, selectClass: [classId], leaveStartDate: today(), leaveEndDate: today() }
  await stranger.call('leaveStudentApply', { ...ill, leaveNote: 'Ill' } as never)
  // Asks the list of absences anew each time whether the child counts as excused, as the answer
  // has to change within this test.
  const isNotified = async () =>
    (await office.call('absCheck', 'GRN', classId, today(), 'All Day', 'None')).aList.find(each => each._id === child)!
      .checkedN
  // Both hold as long as the access does. Without this check, the two refusals below might prove
  // nothing.
  expect([familyReach(store.need(Students, child)).mails.includes(mailID), await isNotified()]).toEqual([true, true])

  await office.call('users.roleUpdate', role, undefined, 'slip')
  expect([familyReach(store.need(Students, child)).mails.includes(mailID), await isNotified()]).toEqual([false, false])
  expect(sentTo('user-principal')[0]!.body).toContain(`had entered ${mailID} among the contacts`)
  // The address that the stranger entered must not open a way in for somebody else either.
  await join('his-wife', mailID)
  expect(roleOf('his-wife')).toBeUndefined()
})

test('a suspended teacher whose address stays on record doesn’t let herself in again', async () => {
  const office = await as('principal')
  const mailID = 'suspended@school.example'
  await office.update('Teacher', 'GRN-E104', { set: { mailID } })
  // A role that names neither an employee nor a child is no role any more. That is how the office
  // suspends her, while the record keeps her address.
  await office.call('users.roleUpdate', { userId: 'user-teacher', schoolId: 'GRN', oDate: new Date() })
  const teacher = await join('teacher', mailID)
  await expect(teacher.call('absCheck', 'GRN', classNamed('5')._id, today(), 'None', 'None')).rejects.toThrow()
})

test('a parent who cuts the other one off from the school’s messages doesn’t do it unseen', async () => {
  const child = 'GRN-S1001'
  // The place in the list makes the last digit, so the mother's number ends in 0 and the father's
  // in 1.
  const parents = ['mother', 'father'].map((name, place) => ({
    name,
    mobileNo: `984802233${place}`,
    mailID: `${name}@home.example`,
  }))
  const office = await as('principal')
  await office.update('Student', child, { set: { contact: parents } })
  await office.call('addUsrCls', 'the.father', '', 'a secret', child, '', 'Parent', 'GRN')
  const father = await as('the.father')
  await father.call('changePassword', 'a secret', 'his own secret')
  const heard = () => ['user-parent', 'user-principal', 'mother@home.example'].map(who => sentTo(who)[0]?.body ?? '')

  // Nothing is removed here, only the order is turned round. That is enough to move the messages
  // away from the mother's number, so it is told as well.
  await father.update('Student', child, { set: { contact: parents.toReversed() } })
  expect(heard()[0]).toContain('no longer go to 9848022330')
  await father.update('Student', child, { set: { contact: [parents[1]!] } })
  // With the mother gone from the contacts, the account on file, the office and her own old
  // address all hear of it.
  for (const told of heard()) expect(told).toContain('the.father has changed the contacts')
  expect(heard()[1]).toContain('no longer go to mother@home.example')
})

test('a mother’s word that her child is ill holds, also once her id was lost and deleted', async () => {
  const [office, mother, { _id: classId }] = [await as('principal'), await as('parent'), classNamed('5')]
  const ill = { studentID: 'GRN-S1001', selectClass: [classId], leaveStartDate: dateOf(today()) }
  await mother.call('leaveStudentApply', { ...ill, leaveNote: 'Ill' })
  // The same reason as for the stranger above, whose note lost its force with the access. This
  // child was truly hers, so her note still excuses it.
  await office.call('deleteUsrInSchool', 'parent', 'slip')
  const { aList } = await office.call('absCheck', 'GRN', classId, today(), 'All Day', 'None')
  expect(aList.find(each => each._id === ill.studentID)!.checkedN).toBe(true)
})
