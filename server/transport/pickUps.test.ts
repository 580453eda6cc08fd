/*
 * Tries out the list of persons who may collect a child against one sample school. fatherCalled
 * makes an account and ties it to the child's first contact, and name enters a person through it.
 * The tests then end or restore that parent's access, or press change and delete, and look at the
 * stored status, at whether pickChg still hands the child over, and at the newest message each
 * user got.
 */
import { expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { PickUpPersons } from '../../contract/transport/kinds.ts'
import { sampleSchool } from '../testing.ts'

/**
 * One school serves the whole file, so what a test stores is still there for the next. That is why
 * usernames and persons' names differ from test to test.
 */
const { store, as, sentTo, student, classNamed } = sampleSchool()

const zoya = () => student('Zoya Sheikh')
/**
 * Gives '' when nothing was sent, so that an expectation fails on its text and not on undefined.
 */
const newestTo = (user: string) => sentTo(user)[0]?.body ?? ''

async function name(by: Awaited<ReturnType<typeof as>>, pickPersonName: string) {
  const person = { pickPersonName, pickPersonRel: 'Others', pickPersonPhno: '9000000001', pickUpType: 'all' } as const
  const about = { schoolId: 'GRN', studentId: zoya()._id, creationDate: new Date(), oDate: new Date() }
  await by.call('pickR1', { _id: '', ...about, ...person })
  // The id is looked up by name, so a name used twice could bring back the person of an earlier
  // test.
  return store.first(PickUpPersons, { 'pickup.pickPersonName': pickPersonName })!._id
}

/** An account that the office has made for the father. */
async function fatherCalled(username: string) {
  const office = await as('principal')
  await office.call('addUsrCls', username, '', 'a secret', zoya()._id, '', 'Parent', 'GRN')
  // Roles from earlier tests may match too, so the last one is taken. The rest of the record,
  // without _id and alist, can be handed back to users.roleUpdate as it stands.
  const { _id, alist, ...role } = store.find(RoleRecords, { parentOf: zoya().studentID }).at(-1)!
  await office.update('Student', zoya()._id, { set: { accessEnded: [] } })
  // Entering a person needs a parent whom the school can tell from the other one.
  await office.call('setOwner', role.userId, zoya()._id, zoya().contact![0]!._id!)
  const father = await as(username)
  await father.call('changePassword', 'a secret', 'his own secret')
  return { father, role, office }
}

// Four ways for the access to end. Listing only S1020 in parentOf takes Zoya from a role that
// otherwise goes on.
test.each([
  ['takes the child away', ({ office, role }) => office.call('users.roleUpdate', { ...role, parentOf: ['S1020'] })],
  ['withdraws the roles', ({ office, role }) => office.call('users.roleUpdate', { ...role, parent: false })],
  ['deletes the id', ({ office }, username) => office.call('deleteUsrInSchool', username, 'change')],
  [
    'gives the account to another school',
    async ({ role }) => (await as('operator')).update('Users', role.userId, { set: { 'profile.schoolID': 'OWN' } }),
  ],
] satisfies [string, (at: Awaited<ReturnType<typeof fatherCalled>>, username: string) => Promise<unknown>][])(
  'whom a parent has named collects nobody once the school %s',
  async (how, end) => {
    const username = `father who ${how}`
    const at = await fatherCalled(username)
    const person = `Uncle of ${username}`
    await name(at.father, person)
    await end(at, username)
    const teacher = await as('teacher')
    const handOver = teacher.call('pickChg', person, 'GRN', zoya()._id, 'drop1', new Date(), classNamed('5')._id, '')
    await expect(handOver).rejects.toThrow('not among those')
    // The office hears as holder of the admin role, the other parent as family.
    for (const user of ['user-principal', 'user-parent2'])
      expect(newestTo(user)).toContain(`No longer allowed to collect Zoya Sheikh: ${person}`)
  },
)

test('whom a parent has named collects the child still, or again, when the access was ended by a slip', async () => {
  const { father, role, office } = await fatherCalled('father by a slip')
  const id = await name(father, 'Uncle Salim')
  const isActive = () => store.need(PickUpPersons, id).pickup.status
  await office.call('users.roleUpdate', { ...role, parentOf: ['S1020'] })
  expect(isActive()).toBe(false)
  await office.update('Student', zoya()._id, { set: { accessEnded: [] } })
  // This role was read before the change and still lists Zoya, so she counts as regained, and what
  // had lapsed becomes active again.
  await office.call('users.roleUpdate', role, undefined, 'slip')
  expect(isActive()).toBe(true)
  expect(newestTo(role.userId)).toMatch(/^May collect Zoya Sheikh again: .*Uncle Salim/)
  // Deleted as a slip, not as a change, the account takes nobody off the list.
  await office.call('deleteUsrInSchool', 'father by a slip', 'slip')
  expect(isActive()).toBe(true)
})

test('whom a parent has named by a user id that was replaced collects nobody once that parent has no access', async () => {
  const { father, role, office } = await fatherCalled('lost one')
  const id = await name(father, 'Uncle Nadim')
  await office.call('deleteUsrInSchool', 'lost one', 'slip')
  await fatherCalled('new one')
  // The person was entered by the deleted account. He is found all the same, because the new
  // account belongs to the same contact.
  await office.update('Student', zoya()._id, { set: { accessEnded: [zoya().contact![0]!._id!] } })
  expect(store.need(PickUpPersons, id).pickup.status).toBe(false)
  // Nor does he himself.
  const teacher = await as('teacher')
  const takes = (who: string) =>
    teacher.call('pickChg', who, 'GRN', zoya()._id, 'drop1', new Date(), classNamed('5')._id, '')
  await expect(takes('Father')).rejects.toThrow('not among those')
  await takes('Mother')
  // The first contact becomes Papa, the other Amma. After that neither Father nor Mother fits
  // anyone, and Papa stays refused because his contact is still in accessEnded.
  const contact = zoya().contact!.map((each, place) => ({ ...each, relation: place ? 'Amma' : 'Papa' }))
  await office.update('Student', zoya()._id, { set: { contact } })
  for (const who of ['Father', 'Mother', `${contact[0]!.name} (Papa)`])
    await expect(takes(who)).rejects.toThrow('not among those')
  await takes(`${contact[1]!.name} (Amma)`)
  await office.update('Student', zoya()._id, { set: { accessEnded: [] } })
  // The creationId is still that of the deleted account, so it was the contact that brought the
  // person back.
  expect(store.need(PickUpPersons, id)).toMatchObject({ creationId: role.userId, pickup: { status: true } })
})

test('each change of who may collect a child is told to the other parent, and to whoever had decided otherwise', async () => {
  const { father, role, office } = await fatherCalled('the father')
  const mother = await as('parent2')
  const id = await name(father, 'Uncle Farid')
  const press = (by: typeof mother, action: 'change' | 'delete') =>
    by.call('pickChg', id, 'GRN', zoya()._id, action, new Date(), {})
  expect(newestTo('user-parent2')).toContain('Uncle Farid may collect Zoya Sheikh from now on')
  await press(office, 'change')
  expect(newestTo('user-parent2')).toContain('Uncle Farid may no longer collect')
  // The office had switched him off, so it hears when the father switches him on again.
  await press(father, 'change')
  for (const user of ['user-parent2', 'user-principal']) expect(newestTo(user)).toContain('Uncle Farid may collect')
  await press(mother, 'delete')
  expect(newestTo(role.userId)).toContain('Uncle Farid may no longer collect')
})
