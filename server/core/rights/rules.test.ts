/*
 * Checks what the rules let users read and write, mostly through sessions of a sample school and
 * the errors they get; two tests build a context themselves to reach `writeDirectly` and `seenIn`.
 * Writes are judged by field path, school and id, and what is read is cut down in answers and in
 * open subscriptions alike. The tests share one store, so what one writes is still there for the
 * next unless it is removed.
 */
import { expect, test, vi } from 'vitest'
import { UniformOrders } from '../../../contract/fees/kinds.ts'
import { PublishedMessages } from '../../../contract/messages/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { Resources } from '../../../contract/quizzes/kinds.ts'
import { Terms } from '../../../contract/results/kinds.ts'
import { Subjects } from '../../../contract/setup/kinds.ts'
import { features } from '../../features.ts'
import { sampleSchool } from '../../testing.ts'
import { serviceOf } from '../wire/service.ts'
import { contextOf } from './access.ts'
import { seenIn } from './reads.ts'
import { Rulebook, rule } from './rules.ts'
import { writeDirectly } from './writes.ts'

const { store, as } = sampleSchool()
const refused = 'You are not authorised'

test('a name that is claimed twice, or not at all, stops the start', () => {
  // A feature given twice claims its names again; without the first one, its names are left
  // unanswered. Both have to fail while the service is built, not at the first call.
  expect(() => serviceOf([...features, features[0]!])).toThrow('is claimed twice')
  expect(() => serviceOf(features.slice(1))).toThrow('Nobody answers')
})

test('a write is judged by its paths, so guessing a hidden value tells nothing', async () => {
  const driver = await as('driver')
  const { _id, dob } = store.need(Students, 'GRN-S1001')
  // `dob` is the stored value itself. If repeating it were let through, the driver could try dates
  // until one passed.
  await expect(driver.update('Student', _id, { set: { dob } })).rejects.toThrow(refused)
  await expect(driver.update('Student', _id, { set: { picture: '/files/a.png' } })).rejects.toThrow(refused)

  const parent = await as('parent')
  // Setting the whole `profile` would reach more than the user name, so a grant for
  // 'profile.userName' doesn't cover it; the next call names just that path.
  await expect(parent.update('Users', 'user-parent', { set: { profile: { userName: 'X' } } })).rejects.toThrow(refused)
  await parent.update('Users', 'user-parent', { set: { 'profile.userName': 'X' } })
})

test('the log of who develops the server says which field has no grant, and the answer never does', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const parent = await as('parent')
  // The pattern is anchored at both ends: the reason that is kept as the error's cause mustn't
  // turn up in its message.
  const refuse = () =>
    expect(parent.update('Users', 'user-parent', { set: { 'profile.schoolID': 'OWN' } })).rejects.toThrow(
      /^You are not authorised$/,
    )
  await refuse()
  expect(log).not.toHaveBeenCalled()
  vi.stubEnv('NODE_ENV', 'development')
  await refuse()
  expect(log.mock.calls).toMatchObject([[{ cause: 'Users.profile.schoolID: no grant' }]])
  vi.unstubAllEnvs()
  log.mockRestore()
})

test('an insert is judged and stamped with or without an id, and takes no other record’s place', async () => {
  const principal = await as('principal')
  await principal.insert(Subjects, { code: 'LATIN', subject: 'Latin' })
  const latin = store.first(Subjects, { code: 'LATIN' })!
  expect(latin.schoolID).toBe('GRN')
  // No id is sent, so the clash is in the code alone; the next insert has a free code but Latin's
  // id.
  await expect(principal.insert(Subjects, { code: 'LATIN', subject: 'Latin' })).rejects.toThrow('exists already')
  await expect(principal.insert(Subjects, { _id: latin._id, code: 'B', subject: 'B' })).rejects.toThrow(
    'exists already',
  )
  await expect(principal.insert(Subjects, { schoolID: 'OWN', code: 'C', subject: 'C' })).rejects.toThrow(refused)
  await expect((await as('teacher')).insert(Subjects, { code: 'D', subject: 'D' })).rejects.toThrow(refused)

  // Repeating the stored code beside a new subject is no change to it, so this passes where 'LAT'
  // doesn't.
  await principal.update(Subjects, latin._id, { set: { code: 'LATIN', subject: 'Latin I' } })
  await expect(principal.update(Subjects, latin._id, { set: { code: 'LAT' } })).rejects.toThrow("can't be changed")
  await expect(principal.update(Subjects, latin._id, { set: { schoolID: 'OWN' } })).rejects.toThrow("can't be changed")
  await expect((await as('own')).remove(Subjects, latin._id)).rejects.toThrow(refused)
})

test('what somebody means by a change goes with that one, and not with what follows from it', async () => {
  const heard: unknown[] = []
  const [{ _id }, term] = [store.first(Subjects, { code: 'ENG' })!, store.first(Terms, { code: 'UT1' })!]
  // A book of just these two rules. The subject's `stamp` and `follow` hear 'slip', which came
  // with the write. That `follow` then puts a term, whose own `follow` has to hear undefined,
  // since 'slip' was said of the subject only.
  const rules = new Rulebook([
    rule(Subjects, {
      write: ['admin'],
      stamp(_, _subject, _before, meant) {
        heard.push(meant)
        return {}
      },
      follow({ store }, _subject, _before, meant) {
        heard.push(meant)
        store.put(Terms, term)
      },
    }),
    rule(Terms, { follow: (_, _term, _before, meant) => void heard.push(meant) }),
  ])
  const principal = contextOf(store, rules, { userId: 'user-principal' } as Parameters<typeof contextOf>[2])
  const write = { update: _id, change: { set: { subject: 'English' } }, meant: 'slip' } as const
  await store.change(() => writeDirectly(principal, Subjects.cache, write))
  expect(heard).toEqual(['slip', 'slip', undefined])
})

test.each([
  [undefined, 'School', ['schoolName'], ['smsuser', 'pcloudsecret', 'optSklFee']],
  // The head of another school is a visitor here.
  ['own', 'School', ['schoolName'], ['smsuser', 'pcloudsecret', 'optSklFee']],
  ['parent', 'School', ['optSklFee'], ['smsuser', 'pcloudkey']],
  ['principal', 'School', ['smsuser'], []],
  ['driver', 'Teacher', ['teacherName'], ['address', 'dob']],
  ['driver', 'Student', ['studentName'], ['dob', 'address', 'allergies']],
  ['parent', 'Student', ['dob', 'contact'], ['idWithAccess']],
  ['parent', 'Messages', ['creationBy'], ['readl']],
  ['principal', 'Users', ['username'], ['services']],
] as const)('%s gets of a %s %j but not %j, also in an answer', async (username, cache, shown, hidden) => {
  const ids = {
    School: 'GRN',
    Teacher: 'GRN-E104',
    Student: 'GRN-S1001',
    Messages: 'GRN-message-1',
    Users: 'user-parent',
  }
  // Supplies fields that the sample record lacks, while stored values win. Otherwise a hidden
  // field could be missing simply because it was never there.
  const filled = Object.fromEntries([...shown, ...hidden].map(field => [field, 'x']))
  // `seenIn` applies the rights where `cacheOf` knows a record, so the one that the store returns
  // is used; an unrecognised object would merely be walked through.
  const record = await store.change(() =>
    store.put<typeof cache>(cache, { ...filled, ...store.need(cache, ids[cache]) }),
  )
  const caller = { userId: username && `user-${username}` } as Parameters<typeof contextOf>[2]
  const context = contextOf(store, serviceOf(features).rules, caller)
  const [view] = seenIn(context, [record]) as object[]
  expect([...shown, ...hidden].filter(field => field in view!)).toEqual(shown)
})

test('an open subscription follows a switch of the school', async () => {
  const [teacher, principal] = [await as('teacher'), await as('principal')]
  teacher.subscribe('studentone', 'GRN-S1001')
  // The teacher subscribes once, before the switch moves. True, false, true shows the number going
  // and coming back within that one subscription.
  for (const optSklTeachNoInfo of [true, false, true]) {
    await principal.update('School', 'GRN', { set: { optSklTeachNoInfo } })
    expect(!!teacher.holds('Student')[0]!.contact![0]!.mobileNo).toBe(optSklTeachNoInfo)
  }
})

test('readers are sent what has changed for them, and nothing else', async () => {
  const [parent, other] = [await as('parent'), await as('parent2')]
  parent.subscribe('messages', { limit: 3 })
  const [newest, , oldest] = parent.holds('Messages')
  // Forgets what subscribing itself delivered. `readl` is hidden from a parent, as the table above
  // has it, so a change to it must send nothing.
  parent.deliveries.length = 0
  await store.change(() => store.update(PublishedMessages, newest!._id, { set: { readl: ['Somebody'] } }))
  await other.call('usrAList')
  parent.holds('Messages')
  expect(parent.deliveries).toEqual([])

  // The copy keeps the newest message's audience, and a date 1e9 ms ahead, about eleven and a half
  // days, puts it first. With a limit of 3 it pushes out the oldest, whose id is the last part of
  // the delivery; removing the copy brings the oldest back.
  const added = {
    ...store.need(PublishedMessages, newest!._id),
    _id: 'new',
    creationDateChg: new Date(Date.now() + 1e9),
  }
  await store.change(() => store.put(PublishedMessages, added))
  parent.holds('Messages')
  expect(parent.deliveries).toEqual([['msgs', [expect.objectContaining({ _id: 'new' })], [oldest!._id]]])

  await store.change(() => store.remove(PublishedMessages, 'new'))
  expect(parent.holds('Messages').map(message => message._id)).toContain(oldest!._id)
})

test('a fixed field may be repeated, which opens it to nothing else', async () => {
  const principal = await as('principal')
  const { _id, typeId } = store.first(Resources, { rType: 'class' })!
  await principal.update(Resources, _id, { set: { typeId } })
  // A push to `typeId` is refused even next to the repetition that passed alone, and the two
  // related fields stay shut as well.
  for (const change of [
    { set: { typeId }, push: { typeId: 'S1001' } },
    { push: { typeIdStudent: 'S1001' } },
    { addToSet: { typeIdStaff: 'E101' } },
  ])
    await expect(principal.update(Resources, _id, change)).rejects.toThrow("can't be changed")
})

test('a composed id tells no family whether it is taken, and neither they nor another school can take it', async () => {
  const parent = await as('parent')
  const absence = store.find('StudentOther', { msgType: 'Absent' }).at(-1)!
  // One id exists and the other doesn't, and the parent has to get the same refusal for both.
  for (const id of [absence._id, `${absence._id}-never`])
    await expect(parent.remove('StudentOther', id)).rejects.toThrow(refused)
  const order = store.first(UniformOrders, { studentKey: 'GRN-S1001' })!
  await parent.insert(UniformOrders, { ...order, _id: 'another' })
  // All but the id equals the insert accepted above, so the id alone causes this refusal.
  await expect(parent.insert(UniformOrders, { ...order, _id: 'GRN-S1099-measure' })).rejects.toThrow(refused)
  // The principal may learn that an id of the own school is free; the head of another school can't
  // insert under such an id.
  await expect((await as('principal')).remove(Subjects, 'GRN-never')).rejects.toThrow('no longer exists')
  await expect((await as('own')).insert(Subjects, { _id: 'GRN-X', code: 'X', subject: 'X' })).rejects.toThrow(refused)
})
