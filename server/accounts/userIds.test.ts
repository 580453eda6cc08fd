/*
 * Checks what happens to user ids that came in by an address on the wrong record: who sees them
 * there, who is told, and what goes when the office corrects it. The tests build fresh families in
 * one sample school, let people join by an address, and then compare the stored role with what the
 * office reads in idWithAccess. They share the store, and the later ones also share one teacher's
 * record, whose address each of them sets anew before use.
 */
import { describe, expect, test } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { StudentLeaves } from '../../contract/attendance/kinds.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { sheetFor } from '../sheets/testing.ts'
import { sampleSchool } from '../testing.ts'
import { familiesIn, type Person } from './testing.ts'

const school = sampleSchool()
const { store, as, sentTo } = school
const { roleOf, join, familyOf, signature } = familiesIn(school)

test('a stranger let in by a wrong number is seen on the child’s page, and loses only that child', async () => {
  const [own, other] = [await familyOf(), await familyOf()]
  const { office } = own
  // Only the first contact gets the other family's address; the second keeps its own, by which the
  // real mother joins further down.
  const wrong = other.student().contact!.map((each, place) => (place ? each : { ...each, mailID: own.mails[0] }))
  await office.update(Students, other.key, { set: { contact: wrong } })
  await join(`mother ${own.key}`, own.mails[0])
  const role = roleOf(`mother ${own.key}`)!
  // One address on two records gives one account both children.
  expect(role.parentOf).toEqual([own.id, other.id])
  office.subscribe('studentone', other.key)
  const shown = office.holds(Students).find(each => each._id === other.key)!.idWithAccess
  // The way names the address that let the account in, so the office can tell which entry is
  // wrong.
  expect(shown).toContainEqual({
    userId: role.userId,
    username: `mother ${own.key}`,
    type: other.usha,
    way: own.mails[0],
  })
  // The list alist is left out and the remaining fields are sent back with one child fewer, as a
  // correction marked 'slip'.
  const { alist, ...roles } = role
  await office.call('users.roleUpdate', { ...roles, parentOf: [own.id] }, undefined, 'slip')
  // The real mother has yet to come.
  await join(`real mother of ${other.key}`, other.mails[1])
  // The stranger keeps her own child, and the real mother's joining leaves no accessEnded on the
  // record.
  expect([roleOf(`mother ${own.key}`)!.parentOf, other.student().accessEnded]).toEqual([[own.id], undefined])
})

// Both ways of correcting must have the same effect: sending the role with fewer children, or
// writing the child's list of user ids without the account.
test.each<[where: string, correct: (office: Person, userId: string, child: string) => Promise<unknown>]>([
  [
    'with the roles',
    (office, userId) => {
      const { alist, _id, ...role } = store.first(RoleRecords, { userId })!
      // The roles were assigned as own child first, wrong child second, so the slice keeps the own
      // one.
      return office.call('users.roleUpdate', { ...role, parentOf: role.parentOf!.slice(0, 1) }, undefined, 'slip')
    },
  ],
  ['on the child’s page', (office, _, child) => office.update(Students, child, { set: { idWithAccess: [] } })],
])('what was asked for the wrong child goes with the access that is corrected %s', async (_, correct) => {
  const [own, wrong] = [await familyOf(), await familyOf()]
  const father = await join(`father ${own.key}`, own.mails[1])
  const { alist, ...role } = roleOf(`father ${own.key}`)!
  await own.office.call('users.roleUpdate', { ...role, parentOf: [own.id, wrong.id] })
  for (const { key, student } of [own, wrong]) {
    await signature(father, key)
    // The father's new number isn't taken over at once but waits as a proposal, which is what the
    // second count below looks at.
    const contact = student().contact!.map(each => ({ ...each, mobileNo: '9848022399' }))
    await father.update(Students, key, { set: { contact } })
  }
  // Gives one pair for each child, own first: leaves created by this account, then open proposals.
  const waits = () =>
    [own, wrong].map(({ key, student }) => [
      store.count(StudentLeaves, { studentID: key, creationId: role.userId }),
      student().proposals?.length,
    ])
  expect(waits()).toEqual([
    [1, 1],
    [1, 1],
  ])
  await correct(own.office, role.userId, wrong.key)
  // What he asked for his own child stays. For the wrong child the leave is gone, and proposals is
  // undefined rather than an empty list.
  expect(waits()).toEqual([
    [1, 1],
    [0, undefined],
  ])
})

describe('an address that stood in the wrong record has let somebody in', () => {
  // This is the key of the employee's record, while roles name the same teacher by her employee
  // id, E104.
  const asha = 'GRN-E104'
  /** A father whose address is also a teacher's, for now. */
  async function intruder() {
    const family = await familyOf()
    await family.office.update(Employees, asha, { set: { mailID: family.mails[1] } })
    const username = `father ${family.key}`
    await join(username, family.mails[1])
    // Subscribes anew on each call, so the list is read as it stands after the latest change.
    const ids = () => {
      family.office.subscribe('teachershortlistone', asha)
      return family.office.holds(Employees).find(each => each._id === asha)!.idWithAccess!
    }
    // The first letter is the latest one, which is why the same call gives the greeting first and
    // the farewell later.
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
    // Correcting the address alone ends nothing: the role stays until somebody decides on it.
    expect(roleOf(username)).toMatchObject({ employeeId: 'E104' })
    // Writing the list without this user id is what ends the role. shutOut compares it with the
    // ids on the record and takes the record from those left out.
    await office.update(Employees, asha, { set: { idWithAccess: ids().filter(each => each.username !== username) } })
    // Only the employee's part goes; he is still the father of his own child.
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
    // List 0 changes the teacher's address and list 1 the child's. Either way the address that let
    // him in leaves one of his two records, and the note names him and that address.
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
    // The count stays the same because passOnOutdated leaves out the user id of whoever makes the
    // change.
    expect(sentTo('user-principal')).toHaveLength(told.length)
  })

  test('and who loses one child loses the brother, where the same was wrong', async () => {
    const [own, one, brother] = [await familyOf(), await familyOf(), await familyOf()]
    const { office } = own
    // The same contact id on both records makes this one person, so correcting him for one child
    // can reach the other.
    const arun = (mailID: string) => ({ contact: [{ _id: one.mohan, name: 'Arun Nair', mailID }] })
    for (const { key } of [one, brother]) await office.update(Students, key, { set: arun(own.mails[1]) })
    const username = `stranger ${own.key}`
    await join(username, own.mails[1])
    expect(roleOf(username)!.parentOf).toEqual([own.id, one.id, brother.id])
    // Only the first child is named in the call, yet the brother's contact is corrected and his
    // access ends too.
    await office.call('renewFamily', one.key, { set: { ...arun(one.mails[1]), idWithAccess: [] } })
    expect([roleOf(username)!.parentOf, brother.student().contact![0]!.mailID]).toEqual([[own.id], one.mails[1]])
    // Nor is it known as anybody there.
    const { contactIds } = store.need(Accounts, roleOf(username)!.userId)
    expect(Object.keys(contactIds!)).toEqual([own.key])
  })
})
