import { describe, expect, test } from 'vitest'
import { notKnown, type OpenOwner } from '../../contract/accounts/ids.ts'
import { Accounts, OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import { AttendanceDays, StudentLeaves } from '../../contract/attendance/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { changesOf, contactsIn } from '../../contract/people/contacts.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { familyReach } from '../../contract/people/reach.ts'
import { Schools, SmsGateways } from '../../contract/setup/kinds.ts'
import { PickUpPersons } from '../../contract/transport/kinds.ts'
import { newId } from '../core/records/records.ts'
import { sheetFor } from '../sheets/testing.ts'
import { sampleSchool } from '../testing.ts'
import { addAccount } from './credentials.ts'
import { daily } from './earlier.ts'

const { store, as, sentTo, classNamed, employee } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>

const roleOf = (username: string) => store.first(RoleRecords, { userId: store.first(Accounts, { username })!._id })
/** Whether somebody who signs in gets to see the student, or belongs to the school at all. */
async function sees(username: string, key: string) {
  const person = await as(username)
  const isShown = person.subscribe('studentone', key)
  expect(person.holds(RoleRecords).length > 0).toBe(isShown)
  return isShown
}
const request = { schoolID: 'GRN', creationId: 'x', creationBy: 'x', creationDate: new Date() }
const secret = 'a secret'
const dated = () => ({ creationDate: new Date(), oDate: new Date() })

/** Asks for the code that goes to a number or an address, and hands it in if one has come. Answers what was said to that. */
async function show(person: Person, way: string) {
  const before = sentTo(way).length
  const to = way.includes('@') ? { emailCheck: way } : { mobileCheck: way }
  await person.call('accessOne', { ...request, optionType: 'opt2', accessType: 'opt1', ...to })
  const [letter] = sentTo(way)
  const accessCode = sentTo(way).length > before && letter!.body.match(/code is (\S+)\./)?.[1]
  // As telephones write a first letter.
  const typed = accessCode && accessCode[0]!.toUpperCase() + accessCode.slice(1)
  return typed ? person.call('accessOne', { ...request, optionType: 'opt1', accessCode: typed }) : undefined
}

/** The same for somebody new. */
async function join(username: string, address: string) {
  if (!store.first(Accounts, { username })) await store.change(() => addAccount(store, { username }))
  const person = await as(username)
  await show(person, address)
  return person
}

let families = 1050
/** A child of separated parents, whom the office knows as Usha and Mohan. */
async function familyOf(more: object = {}) {
  const id = `S${families++}`
  const mails = ['usha', 'mohan'].map(name => `${name}.${id}@home.example`.toLowerCase()) as [string, string]
  const contact = [
    { name: 'Usha Rao', mailID: mails[0], mobileNo: '9848022330', ...more },
    { name: 'Mohan Rao', mailID: mails[1], mobileNo: '9848022331', ...more },
  ]
  const office = await as('principal')
  await office.update(Schools, 'GRN', { set: { optSklPStudentInfo: true } })
  const key = `GRN-${id}`
  for (const { userId } of store.find(RoleRecords, { schoolId: 'GRN', parentOf: id }))
    await office.call('deleteUsrInSchool', store.need(Accounts, userId).username!, 'slip')
  await office.update(Students, key, { set: { contact, studentMobileNo: '', mailID: '' } })
  const student = () => store.need(Students, key)
  const [usha, mohan] = student().contact!.map(each => each._id!) as [string, string]
  return { office, key, id, mails, student, usha, mohan }
}

/** What somebody signs at the school. */
let ahead = 100
async function signature(of: Person, studentID: string) {
  const day = dateOf(addDays(today(), ahead++))
  const selectClass = [store.need(Students, studentID).currClasses!.find(each => each.type === 'Main')!.classId!]
  const leaveNote = `Leave ${ahead}`
  await of.call('leaveStudentApply', { studentID, selectClass, leaveNote, leaveStartDate: day, leaveEndDate: day })
  return store.first(StudentLeaves, { leaveNote })!.creationBy
}

/** The first sign-in with an id that the office has made, and who the office says it is. */
async function firstSignIn(office: Person, username: string, key: string, who?: string) {
  await office.call('addUsrCls', username, '', secret, key, '', 'Parent', 'GRN')
  const person = await as(username)
  await person.call('changePassword', secret, 'my own words')
  if (who) await office.call('setOwner', store.first(Accounts, { username })!._id, key, who)
  return person
}

describe('who signs', () => {
  test('is the parent to whom the code went, whatever either writes over a name', async () => {
    const { office, key, mails } = await familyOf()
    const [usha, mohan] = [await join('usha.code', mails[0]), await join('mohan.code', mails[1])]
    const { contact = [] } = store.need(Students, key)
    await mohan.update(Students, key, { set: { contact: contact.map(each => ({ ...each, name: 'Usha Rao' })) } })
    await mohan.update(Accounts, store.first(Accounts, { username: 'mohan.code' })!._id, {
      set: { 'profile.userName': 'School Office' },
    })
    expect([await signature(usha, key), await signature(mohan, key)]).toEqual(['Usha Rao', 'Mohan Rao'])
    await office.update(Students, key, {
      set: { contact: contact.map(each => ({ ...each, name: `${each.name} MA` })) },
    })
    expect(await signature(mohan, key)).toBe('Mohan Rao MA')
  })

  test('is nobody by name with the paper alone, be it the student, until a code to that person shows it', async () => {
    const mobileNo = '9848022340'
    const { office, key, student } = await familyOf()
    const [usha, mohan] = student().contact!
    await office.update(Students, key, { set: { contact: [{ ...usha!, mobileNo }, mohan!] } })
    const username = `paper ${key}`
    const person = await firstSignIn(office, username, key)
    const nobody = `Parent of ${store.need(Students, key).studentName}`
    expect(await signature(person, key)).toBe(nobody)
    // Nor is it the parents' word that the child is ill, or who collects it.
    const classId = store.need(Students, key).currClasses!.find(each => each.type === 'Main')!.classId!
    const ill = { studentID: key, selectClass: [classId], leaveStartDate: dateOf(today()), leaveNote: 'Ill' }
    await person.call('leaveStudentApply', ill)
    await store.change(() => {
      for (const { _id } of store.find(AttendanceDays, { classId, createdDt: dateOf(today()) }))
        store.withoutRules.remove(AttendanceDays, _id)
    })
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
    const collect = () => person.call('pickR1', { ...rocky, schoolId: 'GRN', studentId: key, ...dated() } as never)
    await expect(collect()).rejects.toThrow('which of the parents you are')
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
    const mailID = 'both.rao@home.example'
    const { office, key, usha, mohan, student } = await familyOf({ mailID })
    const username = `open ${key}`
    const person = await firstSignIn(office, username, key)
    const open = async () => (await office.call('openOwners')).filter(each => each.username === username)
    expect(await show(person, mailID)).toMatch(/not who of it you are .* others have this contact too/)
    const [{ userId, contacts }] = (await open()) as [OpenOwner]
    expect(contacts).toMatchObject([{ label: 'Usha Rao' }, { label: 'Mohan Rao' }, notKnown])
    await expect(person.call('setOwner', userId, key, usha)).rejects.toThrow('not authorised')
    await office.call('setOwner', userId, key, mohan)
    expect([await signature(person, key), await open()]).toEqual(['Mohan Rao', []])
    // Another's code doesn't make him another.
    await show(person, '9848022330')
    expect(await signature(person, key)).toBe('Mohan Rao')
    const contact = student().contact!.filter(each => each._id !== mohan)
    await office.update(Students, key, { set: { contact } })
    expect((await open()).length).toBe(1)
  })
})

describe('what others change of a child’s contacts waits for the office', () => {
  test('so one parent neither silences the other nor becomes the other', async () => {
    const { office, key, mails, student } = await familyOf()
    const [mother, father] = [await join(`usha ${key}`, mails[0]), await join(`mohan ${key}`, mails[1])]
    const { contact } = student()
    const mine = 'also.mohans@home.example'
    const [first, second] = contact!
    const reached = familyReach(student())
    await father.update(Students, key, {
      set: { contact: [{ ...first!, mailID: mine, mobileNo: '1234567890' }, second!] },
    })
    await join('mohan.as.usha', mine)
    expect([familyReach(student()), roleOf('mohan.as.usha')]).toEqual([reached, undefined])

    await father.update(Students, key, { set: { contact: [second!] } })
    const said = 'Mohan Rao wants to change the contacts of'
    const mothers = store.first(Accounts, { username: `usha ${key}` })!._id
    for (const who of [mothers, 'user-principal']) expect(sentTo(who)[0]!.body).toContain(said)
    expect(sentTo(mothers)[0]!.body).toContain(`Usha Rao, 9848022330, ${mails[0]}: taken off`)
    expect(sentTo(mails[0])[0]!.body).toContain('Mohan Rao wants to take this address off')
    expect([familyReach(student()), student().contact]).toEqual([reached, contact])

    await office.update(Students, key, { set: { proposals: [] } })
    expect([student().contact, await signature(mother, key)]).toEqual([contact, 'Usha Rao'])
  })

  test('and strangers whose addresses somebody enters get nothing from the school', async () => {
    const { key, mails, student } = await familyOf()
    const father = await join(`mohan ${key}`, mails[1])
    const strangers = Array.from({ length: 5 }, (_, place) => `stranger${place}@else.example`)
    const { contact = [] } = student()
    await father.update(Students, key, {
      set: { contact: [...contact, { name: 'Police', mailID: strangers.join(', ') }] },
    })
    await father.update(Students, key, { set: { contact } })
    expect(strangers.flatMap(each => sentTo(each))).toEqual([])
  })

  test('until it confirms them; what it changes itself meanwhile holds at once', async () => {
    const { office, key, mails, student } = await familyOf()
    const mother = await join(`usha ${key}`, mails[0])
    const edited = (place: number, more: object) =>
      student().contact!.map((each, at) => (at === place ? { ...each, ...more } : each))
    await mother.update(Students, key, { set: { contact: edited(0, { mailID: 'new.usha@home.example' }) } })
    await office.update(Students, key, { set: { contact: edited(1, { mailID: 'new.mohan@home.example' }) } })
    expect(familyReach(student()).mails).toEqual([mails[0], 'new.mohan@home.example'])
    await expect(mother.update(Students, key, { set: { proposals: [] } })).rejects.toThrow('not authorised')
    await office.update(Students, key, { set: { ...contactsIn(student().proposals![0]!), proposals: [] } })
    expect(familyReach(student()).mails).toEqual(['new.usha@home.example', 'new.mohan@home.example'])
    expect(roleOf(`usha ${key}`)).toMatchObject({ parent: true })
  })
})

test('what each parent would change stands under the own name, and is confirmed, replaced and taken back alone', async () => {
  const { office, key, mails, student } = await familyOf({ occu: 'Farmer' })
  const [mother, father] = [await join(`usha ${key}`, mails[0]), await join(`mohan ${key}`, mails[1])]
  const [usha, mohan] = student().contact!
  const open = () => student().proposals?.map(each => [each.by, ...changesOf(student(), each)])
  const said = (name: string, number: string, mail: string) => `${name} Rao, ${number}, ${mail}`

  await mother.update(Students, key, { set: { contact: [usha!, { ...mohan!, mailID: 'ushas.own@home.example' }] } })
  await father.update(Students, key, { set: { contact: [mohan!] } })
  const corrected = [usha!, { ...mohan!, mobileNo: '9848022399' }]
  await father.update(Students, key, { set: { contact: corrected } })
  await father.update(Students, key, { set: { address: 'Rose Garden' } })
  const wasMohan = said('Mohan', '9848022331', mails[1])
  expect(open()).toEqual([
    ['Usha Rao', `${wasMohan} → ${said('Mohan', '9848022331', 'ushas.own@home.example')}`],
    ['Mohan Rao', `${wasMohan} → ${said('Mohan', '9848022399', mails[1])}`],
  ])
  expect(sentTo(mails[0]).filter(each => each.body.includes('take this address off'))).toHaveLength(1)
  const [hers, his] = student().proposals!
  await office.update(Students, key, { set: { ...contactsIn(his!), proposals: [hers!] } })
  const told = (username: string) => sentTo(store.first(Accounts, { username })!._id)[0]!.body
  for (const who of ['usha', 'mohan'])
    expect(told(`${who} ${key}`)).toMatch(/^Mohan Rao wanted .* has changed the contacts\.$/)
  expect(student().contact).toEqual(corrected)
  expect(open()).toEqual([['Usha Rao', expect.stringContaining('→ Mohan Rao, 9848022399, ushas.own')]])
  await mother.update(Students, key, { set: { contact: corrected } })
  expect(open()).toBeUndefined()
  await mother.update(Students, key, { set: { contact: [usha!] } })
  await office.update(Students, key, { set: { proposals: [] } })
  expect(told(`usha ${key}`)).toMatch(/^Usha Rao wanted .* has left the contacts as they were\.$/)
})

test('what a parent would change of the other goes to nobody whom the office puts in that place, and stays with who is only called otherwise', async () => {
  const { office, key, mails, student } = await familyOf()
  const mother = await join(`usha ${key}`, mails[0])
  const [usha, mohan] = student().contact!
  const mobileNo = '9848022399'
  const wish = () =>
    mother.update(Students, key, { set: { contact: student().contact!.map(each => ({ ...each, mobileNo })) } })
  const type = (contact: object[]) => office.update(Students, key, { set: { contact } })
  await wish()
  await type([{ ...usha, name: 'Usha Rao MA' }, mohan!])
  expect(student().proposals![0]!.contact).toMatchObject([{ name: 'Usha Rao MA', mobileNo }, { mobileNo }])
  await type([student().contact![0]!, { ...mohan, name: 'Arun Nair' }])
  expect(student().proposals![0]!.contact).toMatchObject([
    { mobileNo },
    { name: 'Arun Nair', mobileNo: mohan!.mobileNo },
  ])
})

describe('when the office ends the access of a parent', () => {
  test.each([
    [
      'from the roles',
      async (office: Person, username: string) => {
        const { alist, ...role } = roleOf(username)!
        await office.call('users.roleUpdate', { ...role, parent: false, parentOf: [] }, undefined, 'change')
      },
    ],
    ['with the user id', (office: Person, username: string) => office.call('deleteUsrInSchool', username, 'change')],
    [
      'on the child’s page',
      (office: Person, _: string, { key, mohan }: { key: string; mohan: string }) =>
        office.update(Students, key, { addToSet: { accessEnded: mohan } }),
    ],
  ])(
    '%s, that one gets nothing more, and the other loses nothing',
    async (_, end) => {
      const mailID = `both${families}@home.example`
      const family = await familyOf({ mailID })
      const { office, key, id, usha, mohan, student } = family
      const [father, mother] = [`father ${key}`, `mother ${key}`]
      await firstSignIn(office, father, key, mohan)
      await firstSignIn(office, `again ${key}`, key)
      await office.call('setOwner', store.first(Accounts, { username: `again ${key}` })!._id, key, mohan)
      await firstSignIn(office, mother, key, usha)
      await office.call('renameUsrInSchool', mother, mother, mailID)
      await end(office, father, family)
      expect(familyReach(student())).toEqual({ mails: [], mobiles: ['9848022330'] })
      expect([await sees(`again ${key}`, key), await sees(mother, key)]).toEqual([false, true])
      const mothers = store.first(Accounts, { username: mother })!._id
      expect(sentTo(mothers).filter(each => each.body.includes(`nothing more to ${mailID}`))).toHaveLength(1)
      // No code goes there any more.
      await join(`back ${key}`, mailID)
      expect(roleOf(`back ${key}`)).toBeUndefined()
      await (await as()).call('forgotPassword', mailID)
      expect(sentTo(mailID).filter(each => /code is|token=/.test(each.body))).toEqual([])
      const others = student().contact!.filter(each => each._id !== mohan)
      await expect(office.update(Students, key, { set: { contact: others } })).rejects.toThrow('would get codes')

      await office.update(Students, key, { set: { accessEnded: [] } })
      expect(await sees(`again ${key}`, key)).toBe(true)
      await join(`back ${key}`, mailID)
      expect(roleOf(`back ${key}`)).toMatchObject({ parentOf: [id] })
    },
    20_000,
  )

  test('it says first whose the user id is, and hears at once that nobody is left', async () => {
    const { office, key, mohan, usha } = await familyOf({ mobileNo: '9848022339', mailID: '' })
    const username = `unknown ${key}`
    await firstSignIn(office, username, key)
    await expect(office.call('deleteUsrInSchool', username, 'change')).rejects.toThrow('Nobody knows yet')
    await office.call('setOwner', store.first(Accounts, { username })!._id, key, mohan)
    await office.call('addUsrCls', `unused ${key}`, '', secret, key, '', 'Parent', 'GRN')
    await office.call('deleteUsrInSchool', username, 'change')
    expect(store.need(Students, key).accessEnded).toEqual([mohan])
    expect(sentTo('user-principal').some(each => each.body.includes('Nobody of the family of'))).toBe(true)
    // Nobody had used this one.
    await office.call('deleteUsrInSchool', `unused ${key}`, 'change')
    expect(store.need(Students, key).accessEnded).not.toContain(usha)

    await firstSignIn(office, `leaver ${key}`, key)
    await office.call('exitStd', { idSelected: key, lastDate: dateOf(addDays(today(), -1)) })
    await office.call('deleteUsrInSchool', `leaver ${key}`, 'change')
  })

  test('and hears of a family with a number alone, where the school sends no text messages, but not as its child is entered', async () => {
    const { office, key, student } = await familyOf({ mailID: '' })
    const told = () => sentTo('user-principal').filter(each => each.body.includes('Nobody of the family of')).length
    const gateway = store.first(SmsGateways, { schoolId: 'GRN', code: 'SMS' })!
    await store.change(() => store.withoutRules.remove(SmsGateways, gateway._id))
    const before = told()
    await office.update(Students, key, { set: { contact: [] } })
    await office.update(Students, key, { set: { contact: [{ mobileNo: '9848022330' }] } })
    expect(told()).toBe(before)

    await office.update(Students, key, {
      set: { contact: [{ name: 'Mohan Rao', mobileNo: '9848022331' }] },
    })
    const father = student().contact![0]!._id!
    await firstSignIn(office, `alone ${key}`, key, father)
    await office.update(Students, key, { addToSet: { accessEnded: father } })
    await store.change(() => store.withoutRules.put(SmsGateways, gateway))
    expect(told()).toBe(before + 1)
  })

  test('no roles bring it back, by the old user id or another: that takes the press on the child’s page', async () => {
    const { office, key, id, mohan } = await familyOf()
    const father = { schoolId: 'GRN', oDate: new Date(), parent: true, parentOf: [id] }
    const give = (username: string) =>
      office.call('users.roleUpdate', { ...father, userId: store.first(Accounts, { username })!._id })
    await firstSignIn(office, `father ${key}`, key, mohan)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    await expect(give(`father ${key}`)).rejects.toThrow('The access of Mohan Rao')

    await office.call('addUsrCls', `again ${key}`, '', secret, key, '', 'Parent', 'GRN')
    const { _id } = store.first(Accounts, { username: `again ${key}` })!
    expect(await office.call('setOwner', _id, key, mohan)).toContain('It opens nothing of')
    await expect(give(`again ${key}`)).rejects.toThrow('The access of Mohan Rao')

    await office.update(Students, key, { set: { accessEnded: [] } })
    await give(`father ${key}`)
    expect(roleOf(`father ${key}`)).toMatchObject({ parentOf: [id] })
  })

  test('nobody lets that one in by another way, but for the office on the child’s page', async () => {
    const { office, key, usha, mohan } = await familyOf()
    const unused = `unused ${key}`
    await office.call('addUsrCls', unused, '', secret, key, '', 'Parent', 'GRN')
    const father = await firstSignIn(office, `father ${key}`, key, mohan)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    expect([father.holds(RoleRecords), await sees(`father ${key}`, key)]).toEqual([[], false])

    // The paper with the class's other id, of which nobody has said whose it is.
    await office.call('resetUsrInSchool', ['another one', 'another one'], unused)
    await (await as(unused)).call('changePassword', 'another one', 'my own words')
    expect(await sees(unused, key)).toBe(false)
    const open = (await office.call('openOwners')).find(each => each.username === unused)!
    await office.call('setOwner', open.userId, key, usha)
    expect(await sees(unused, key)).toBe(true)
  })

  test('a user id of which nobody knows whose it is opens nothing, until a code to another parent shows it', async () => {
    const { office, key, mails, usha, mohan } = await familyOf()
    const username = `unknown ${key}`
    const person = await firstSignIn(office, username, key)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    const { _id } = store.first(Accounts, { username })!
    expect([await sees(username, key), sentTo(_id)[0]!.body]).toEqual([false, expect.stringContaining('opens nothing')])
    await show(person, mails[1])
    expect(await sees(username, key)).toBe(false)
    await show(person, mails[0])
    expect([await sees(username, key), store.need(Accounts, _id).contactIds]).toEqual([true, { [key]: usha }])
  })

  test('whom he let collect the child no longer may, until he has access again', async () => {
    const { office, key, mails, mohan } = await familyOf()
    await office.update(Schools, 'GRN', { set: { optSklPStudentPickInfo: true } })
    const father = await join(`mohan ${key}`, mails[1])
    await father.call('pickR1', {
      pickPersonName: 'Uncle',
      pickPersonRel: 'Relative',
      pickPersonPhno: '9848022338',
      pickUpType: 'all',
      schoolId: 'GRN',
      studentId: key,
      creationDate: new Date(),
      oDate: new Date(),
    } as never)
    for (const [accessEnded, mayCollect] of [
      [[mohan], false],
      [[], true],
    ] as const) {
      await office.update(Students, key, { set: { accessEnded: [...accessEnded] } })
      expect(store.first(PickUpPersons, { studentID: key })!.pickup.status).toBe(mayCollect)
      expect(await sees(`mohan ${key}`, key)).toBe(mayCollect)
    }
  })
})

test('a parent’s new number is shown on the brother’s record too, and changes there at the office’s word', async () => {
  const [one, other] = [await familyOf(), await familyOf()]
  const [usha, mohan] = one.student().contact!
  const mobileNo = '9848055501'
  // Entered in another year.
  const brothers = [
    { name: 'Mrs. Rao', mobileNo: '9848055502' },
    { name: 'Mohan Rao', mobileNo: '+91 98480 55500', mailID: 'm@rao.example' },
  ]
  await one.office.update(Students, one.key, { set: { contact: [usha!, { ...mohan!, mobileNo: '9848055500' }] } })
  await one.office.update(Students, other.key, { set: { contact: brothers } })
  const contact = [usha!, { ...mohan!, mobileNo }]
  const shown = await as('principal', { press: { number: newId(), ago: 0, isStillMeant: false, seen: '' } })
  const name = other.student().studentName
  await expect(shown.call('renewFamily', one.key, { set: { contact } })).rejects.toMatchObject({
    outlook: { result: [`${name}: Mohan Rao, +91 98480 55500, m@rao.example → Mohan Rao, ${mobileNo}, m@rao.example`] },
  })
  expect(other.student().contact).toMatchObject(brothers)
  await one.office.call('renewFamily', one.key, { set: { contact } })
  expect(other.student().contact).toMatchObject([brothers[0]!, { ...brothers[1]!, mobileNo }])
})

test('a parent who moves house has the new address on the other children’s records too, and changes no contact there', async () => {
  const [one, other, neighbour] = [await familyOf(), await familyOf(), await familyOf()]
  const { contact = [] } = one.student()
  await one.office.update(Students, other.key, { set: { contact } })
  for (const { key } of [one, other, neighbour])
    await one.office.update(Students, key, { set: { address: '1 Lake Road' } })
  const father = await join(`father at home ${one.key}`, one.mails[1])
  const change = { address: '2 Hill Side', contact: contact.map(each => ({ ...each, mobileNo: '9848055599' })) }
  const said = `${other.student().studentName}: 1 Lake Road → 2 Hill Side`
  expect(await father.call('renewFamily', one.key, { set: change })).toEqual([said])
  expect([other, neighbour].map(each => each.student().address)).toEqual(['2 Hill Side', '1 Lake Road'])
  expect(other.student()).toMatchObject({ contact: contact.map(({ _id, ...each }) => each) })
  expect(other.student().proposals).toBeUndefined()
})

test('a parent whose new mail address the office has entered gets the link for a new password there, and no longer at the old one', async () => {
  const { office, key, mails, student } = await familyOf()
  const [username, next] = [`mother ${key}`, `new.${mails[0]}`]
  await store.change(() => addAccount(store, { username, emails: [mails[0]] }))
  await join(username, mails[0])
  const [usha, mohan] = student().contact!
  await office.update(Students, key, { set: { contact: [{ ...usha!, mailID: next }, mohan!] } })
  for (const address of [mails[0], next]) await (await as()).call('forgotPassword', address)
  const links = [mails[0], next].map(address => sentTo(address).filter(each => each.body.includes('token=')).length)
  expect(links).toEqual([0, 1])
})

test.each(['studentMobileNo', 'mailID'] as const)(
  'whose access has ended gets no code as the child, whose %s is his',
  async field => {
    const { office, key, mails, mohan, student } = await familyOf()
    const way = field === 'mailID' ? mails[1] : '9848055511'
    const contact = student().contact!.map(each => (each._id === mohan ? { ...each, mobileNo: '9848055511' } : each))
    await office.update(Students, key, { set: { contact, [field]: way } })
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    await store.change(() => addAccount(store, { username: `as child ${way}` }))
    const to = field === 'mailID' ? { emailCheck: way } : { mobileCheck: way }
    const ask = { ...request, optionType: 'opt2', accessType: 'opt3', ...to } as const
    await (await as(`as child ${way}`)).call('accessOne', ask)
    expect(sentTo(way).filter(each => each.body.includes('code is'))).toEqual([])
    const others = contact.filter(each => each._id !== mohan)
    await expect(office.update(Students, key, { set: { contact: others } })).rejects.toThrow('would get codes')
  },
)

describe('the same holds', () => {
  test('for twins, whose parents are reached alike', async () => {
    const [one, other] = [await familyOf(), await familyOf()]
    const contact = other.student().contact!.map((each, place) => ({ ...each, mailID: one.mails[place]! }))
    await one.office.update(Students, other.key, { set: { contact } })
    const father = await join(`father of ${one.key}`, one.mails[1])
    expect(roleOf(`father of ${one.key}`)!.parentOf).toEqual([one.id, other.id])
    expect([await signature(father, one.key), await signature(father, other.key)]).toEqual(['Mohan Rao', 'Mohan Rao'])
    await one.office.call('deleteUsrInSchool', `father of ${one.key}`, 'change')
    for (const { student, mohan } of [one, other]) {
      expect(student().accessEnded).toEqual([mohan])
      expect(familyReach(student()).mails).toEqual([one.mails[0]])
    }
  })

  test('for a father who keeps the access to one of two, of whom nobody says that he has the other’s again', async () => {
    const [one, other] = [await familyOf(), await familyOf()]
    const { office } = one
    const username = `father of two ${one.key}`
    await firstSignIn(office, username, one.key, one.mohan)
    const { alist, ...role } = roleOf(username)!
    const both = { ...role, parentOf: [one.id, other.id] }
    await office.call('users.roleUpdate', both)
    await office.call('setOwner', role.userId, other.key, other.mohan)
    await firstSignIn(office, `mother of ${one.key}`, one.key, one.usha)
    await office.update(Students, one.key, { addToSet: { accessEnded: one.mohan } })
    await office.call('users.roleUpdate', both)
    const { _id } = store.first(Accounts, { username: `mother of ${one.key}` })!
    expect(sentTo(_id).filter(each => each.body.includes('can see the pages'))).toEqual([])
  })

  test('for a mother on the staff, who signs as an employee for as long as she is one', async () => {
    const mother = await as('staffparent')
    const [child] = store.first(RoleRecords, { userId: 'user-staffparent' })!.alist!.addInfo!.stdlistKey!
    expect(await signature(mother, child!)).toBe('Nandini Reddy')
    const [, nandini] = store.need(Students, child).contact!
    const office = await as('principal')
    const { contact } = store.need(Students, child)
    await office.update(Students, child!, {
      set: { contact: contact!.map(each => (each === nandini ? { ...each, name: 'Nandini R.' } : each)) },
    })
    await office.call('removeEmp', {
      idSelected: employee('Nandini Reddy')._id,
      lastDate: dateOf(addDays(today(), -1)),
    })
    expect(await signature(mother, child!)).toBe('Nandini R.')
  })

  test('for a child with a user id of its own, which the office ends and gives again', async () => {
    const { office, key, id, usha, mohan } = await familyOf()
    const mother = await firstSignIn(office, `mother ${key}`, key, usha)
    const give = async (username: string) => {
      await office.call('addUsrCls', username, '', secret, key, '', 'Student', 'GRN')
      const child = await as(username)
      await child.call('changePassword', secret, 'my own words')
      return child
    }
    expect(await signature(await give(`child ${key}`), key)).toBe(store.need(Students, key).studentName)
    await office.call('deleteUsrInSchool', `child ${key}`, 'change')
    expect(await signature(mother, key)).toBe('Usha Rao')
    await give(`again ${key}`)
    await office.call('setOwner', store.first(Accounts, { username: `mother ${key}` })!._id, key, usha)
    await office.update(Students, key, { addToSet: { accessEnded: mohan } })
    // Whoever helped a small child to its user id knows the password.
    const mothers = store.first(Accounts, { username: `mother ${key}` })!._id
    expect(sentTo(mothers)[0]!.body).toContain(`that of again ${key}, the child’s own`)
    await office.update(Students, key, { addToSet: { accessEnded: usha } })
    expect([roleOf(`again ${key}`)!.studentId, await sees(`mother ${key}`, key)]).toEqual([id, false])
  })
})

test('a stranger let in by a wrong number is seen on the child’s page, and loses only that child', async () => {
  const [own, other] = [await familyOf(), await familyOf()]
  const { office } = own
  const wrong = other.student().contact!.map((each, place) => (place ? each : { ...each, mailID: own.mails[0] }))
  await office.update(Students, other.key, { set: { contact: wrong } })
  await join(`mother ${own.key}`, own.mails[0])
  const role = roleOf(`mother ${own.key}`)!
  expect(role.parentOf).toEqual([own.id, other.id])
  office.subscribe('studentone', other.key)
  const shown = office.holds(Students).find(each => each._id === other.key)!.idWithAccess
  expect(shown).toContainEqual({
    userId: role.userId,
    username: `mother ${own.key}`,
    type: other.usha,
    way: own.mails[0],
  })
  const { alist, ...roles } = role
  await office.call('users.roleUpdate', { ...roles, parentOf: [own.id] }, undefined, 'slip')
  // The real mother has yet to come.
  await join(`real mother of ${other.key}`, other.mails[1])
  expect([roleOf(`mother ${own.key}`)!.parentOf, other.student().accessEnded]).toEqual([[own.id], undefined])
})

test('what the office says of a user id is stored with what it was asked for, and only the office says it', async () => {
  const [one, other] = [await familyOf(), await familyOf()]
  const { office, mohan } = one
  const username = `both ${one.key}`
  const teacher = await as('teacher')
  await firstSignIn(office, username, one.key)
  const { alist, ...role } = roleOf(username)!
  const [open] = await office.call('openOwnersFor', role.userId, [other.key])
  expect(open).toMatchObject({ username, student: other.key })
  // Nothing was stored by the question.
  expect([roleOf(username)!.parentOf, store.need(Accounts, role.userId).contactIds]).toEqual([[one.id], {}])
  const [his, hers] = [
    { userId: role.userId, student: one.key, contact: mohan },
    { userId: role.userId, student: other.key, contact: other.mohan },
  ]
  await office.call('users.roleUpdate', { ...role, parentOf: [other.id] }, undefined, 'change', [his, hers])
  expect([one.student().accessEnded, roleOf(username)!.parentOf]).toEqual([[mohan], [other.id]])
  expect(store.need(Accounts, role.userId).contactIds).toMatchObject({ [other.key]: other.mohan })

  // Where an access has ended, a new id is somebody's from the beginning.
  expect(await office.call('openOwnersFor', undefined, [one.key])).toHaveLength(1)
  await office.call('addUsrCls', `hers ${one.key}`, '', secret, one.key, '', 'Parent', 'GRN', one.usha)
  expect(roleOf(`hers ${one.key}`)!.alist!.addInfo!.stdlistKey).toEqual([one.key])
  await expect(teacher.call('deleteUsrInSchool', username, 'change', [hers])).rejects.toThrow('not authorised')
})

describe('an address that stood in the wrong record has let somebody in', () => {
  const asha = 'GRN-E104'
  /** A father whose address is also a teacher's, for now. */
  async function intruder() {
    const family = await familyOf()
    await family.office.update(Employees, asha, { set: { mailID: family.mails[1] } })
    const username = `father ${family.key}`
    await join(username, family.mails[1])
    const ids = () => {
      family.office.subscribe('teachershortlistone', asha)
      return family.office.holds(Employees).find(each => each._id === asha)!.idWithAccess!
    }
    return { ...family, username, ids, told: () => sentTo('user-teacher')[0]!.body }
  }

  test('and its owner hears of that. Whoever corrects it reads who it was, and ends it there alone', async () => {
    const { office, username, ids, id, mails, told } = await intruder()
    expect(told()).toContain(`${username} is a user id of yours from now on, by the contact ${mails[1]}`)
    expect([roleOf(username), ids()]).toMatchObject([
      { employeeId: 'E104', parentOf: [id] },
      expect.arrayContaining([expect.objectContaining({ username, way: mails[1] })]),
    ])
    await office.update(Employees, asha, { set: { mailID: 'asha@school.example' } })
    expect(roleOf(username)).toMatchObject({ employeeId: 'E104' })
    await office.update(Employees, asha, { set: { idWithAccess: ids().filter(each => each.username !== username) } })
    expect([roleOf(username)!.employee, roleOf(username)!.parentOf]).toEqual([undefined, [id]])
    expect([told(), ids().map(each => each.username)]).toEqual([
      expect.stringContaining(`${username} is no longer a user id of yours`),
      expect.arrayContaining(['teacher']),
    ])
  })

  test.each(['0', '1'])('and stays when list %s changes it, which says so', async dtype => {
    const { office, username, id, mails } = await intruder()
    const [ofTeacher, ofChild] = [
      { teacherID: 'E104', mail: 'asha@school.example' },
      { studentID: id, mail2: 'm@x.example' },
    ]
    const { notes } = await sheetFor(office, dtype).load([dtype === '0' ? ofTeacher : ofChild])
    expect(notes).toEqual([expect.stringContaining(`${username} by ${mails[1]}`)])
    expect(roleOf(username)).toMatchObject({ employeeId: 'E104', parentOf: [id] })
  })

  test('and the administrators hear of it when the teacher corrects her own record', async () => {
    const { username } = await intruder()
    await (await as('teacher')).update(Employees, asha, { set: { mailID: 'asha@school.example' } })
    const told = sentTo('user-principal')
    expect(told[0]!.body).toContain(`The user id ${username} came in by it, and stays`)
    // She came in by an address of her own, and has another one now.
    await store.change(() =>
      store.update(Accounts, 'user-teacher', { set: { letInBy: { [asha]: 'asha@school.example' } } }),
    )
    await (await as('teacher')).update(Employees, asha, { set: { mailID: 'asha@home.example' } })
    expect(sentTo('user-principal')).toHaveLength(told.length)
  })

  test('and who loses one child loses the brother, where the same was wrong', async () => {
    const [own, one, brother] = [await familyOf(), await familyOf(), await familyOf()]
    const { office } = own
    const arun = (mailID: string) => ({ contact: [{ _id: one.mohan, name: 'Arun Nair', mailID }] })
    for (const { key } of [one, brother]) await office.update(Students, key, { set: arun(own.mails[1]) })
    const username = `stranger ${own.key}`
    await join(username, own.mails[1])
    expect(roleOf(username)!.parentOf).toEqual([own.id, one.id, brother.id])
    await office.call('renewFamily', one.key, { set: { ...arun(one.mails[1]), idWithAccess: [] } })
    expect([roleOf(username)!.parentOf, brother.student().contact![0]!.mailID]).toEqual([[own.id], one.mails[1]])
    // Nor is it known as anybody there.
    const { contactIds } = store.need(Accounts, roleOf(username)!.userId)
    expect(Object.keys(contactIds!)).toEqual([own.key])
  })
})

test('accounts and contacts from before find each other where they fit alone, once', async () => {
  const { key, id, mails, usha } = await familyOf()
  await store.change(() => {
    const records = store.withoutRules
    for (const [userId, ties] of [
      ['by-code', [{ as: 'parent', id, contact: mails[0] }]],
      ['by-class', undefined],
    ] as const) {
      records.put(Accounts, { _id: userId, username: userId, createdAt: new Date(), profile: { userName: 'Usha Rao' } })
      const alist = { addInfo: { stdlistKey: [key], stdlist: [{ id: key, studentName: 'A child' }] } }
      records.put(RoleRecords, {
        userId,
        schoolId: 'GRN',
        oDate: new Date(),
        parent: true,
        parentOf: [id],
        alist,
        ties,
      } as never)
    }
    const { contact, ...student } = store.need(Students, key)
    const barred = [{ userId: 'gone', contacts: [mails[1], '9848022331'] }]
    records.put(Students, { ...student, contact, barred, unconfirmed: ['9848022330'], familyEntered: [] } as never)
    daily(store)
  })
  const owners = ['by-code', 'by-class'].map(userId => store.need(Accounts, userId).contactIds)
  expect(owners).toEqual([{ [key]: usha }, {}])
  const student = store.need(Students, key)
  expect(student).not.toHaveProperty('barred')
  expect([student.accessEnded, familyReach(student)]).toEqual([
    [student.contact![1]!._id],
    { mails: [mails[0]], mobiles: [] },
  ])
  expect(student.proposals![0]!.contact![0]!.mobileNo).toBe('9848022330')

  // Once there was one for all, without the account.
  const { proposals, ...others } = student
  await store.change(() => {
    store.withoutRules.put(Students, { ...others, proposed: proposals![0] } as never)
    daily(store)
  })
  expect(store.need(Students, key)).toEqual(student)
})

test('a family’s account goes on at the children’s next school once they have all left the first', async () => {
  const [office, newcomer] = [await as('principal'), 'moving@home.example']
  for (const id of ['GRN-S1030', 'MINI-M1'])
    await store.change(() => {
      const { _id, ...any } = store.need(Students, 'GRN-S1030' as never)
      const [schoolID, studentID] = id.split('-') as [string, string]
      const contact = [{ _id: 'mother', name: 'Mother', mailID: newcomer }]
      store.withoutRules.put(Students, { ...any, _id: id, schoolID, studentID, contact })
    })
  const mother = await join('moving', newcomer)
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
  await expect(redeem()).rejects.toThrow('in use as somebody else')
  await office.call('exitStd', { idSelected: 'GRN-S1030', lastDate: dateOf(addDays(today(), -1)) } as never)
  await redeem()
  expect(roleOf('moving')).toMatchObject({ schoolId: 'MINI', parentOf: ['M1'] })

  // The same at the word of that office, which has to be asked.
  const [next, other] = [await as('mini'), await as('parent2')]
  const role = { userId: 'user-parent2', schoolId: 'MINI', oDate: new Date(), parent: true, parentOf: ['M1'] }
  await expect(next.call('users.roleUpdate', role)).rejects.toThrow('another school')
  await office.call('exitStd', { idSelected: 'GRN-S1005', lastDate: dateOf(addDays(today(), -1)) } as never)
  await expect(next.call('users.roleUpdate', role)).rejects.toThrow('not authorised')
  const words = {
    preqStudentName: 'Zoya',
    preqStudentClass: '5',
    preqStudentParent: 'Salma',
    preqStudentContact: '555',
  }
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
  const early = await join('early', mailID)
  expect(roleOf('early')).toMatchObject({ employee: true })
  expect(roleOf('early')!.teacher).toBeFalsy()
  await office.call('empAddGroup', { idSelected: _id, groupsName, classTeacher: 'Teacher' })
  expect(roleOf('early')!.teacher).toBe(true)
  expect(early.holds('Users')[0]!.roles).toContainEqual({ role: 'teacher', scope: 'GRN' })
})

test('a suspended teacher whose address stays on record doesn’t let herself in again', async () => {
  const office = await as('principal')
  const mailID = 'suspended@school.example'
  await office.update('Teacher', 'GRN-E104', { set: { mailID } })
  await office.call('users.roleUpdate', { userId: 'user-teacher', schoolId: 'GRN', oDate: new Date() })
  const teacher = await join('teacher', mailID)
  await expect(teacher.call('absCheck', 'GRN', classNamed('5')._id, today(), 'None', 'None')).rejects.toThrow()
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
  const { _id: _, userId: __, alist, ...nurse } = roleOf('nurse')!
  await office.call('deleteUsrInSchool', `mother ${key}`, 'slip')
  await office.call('deleteUsrInSchool', 'nurse', 'slip')
  await office.call('usrInSchool', ['the nurse', '', secret])
  await office.call('users.roleUpdate', { ...nurse, userId: store.first(Accounts, { username: 'the nurse' })!._id })
  await (await as('the nurse')).call('changePassword', secret, 'my own words')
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
  const { _id } = store.first(OfficeRequests, { rdesc: `hers ${key}` })!
  await office.update(OfficeRequests, _id, { set: { rst: 'Completed' } })
  const { _id: hers } = store.first(Accounts, { username: `again ${key}` })!
  expect(sentTo(hers)[0]!.body).toContain('Your request has been answered')
})

test('a mother’s word that her child is ill holds, also once her id was lost and deleted', async () => {
  const [office, mother, { _id: classId }] = [await as('principal'), await as('parent'), classNamed('5')]
  const ill = { studentID: 'GRN-S1001', selectClass: [classId], leaveStartDate: dateOf(today()) }
  await mother.call('leaveStudentApply', { ...ill, leaveNote: 'Ill' })
  await office.call('deleteUsrInSchool', 'parent', 'slip')
  const { aList } = await office.call('absCheck', 'GRN', classId, today(), 'All Day', 'None')
  expect(aList.find(each => each._id === ill.studentID)!.checkedN).toBe(true)
})
