/*
 * Sends competing writes to one record through sessions of a sample school and checks which are
 * kept. A call or an update may carry, after its new values, those that its sender last saw; if
 * others are stored by then, it has to fail with the text of `Overtaken`, and passes once it names
 * what is there now. Turning something over is judged otherwise: a second press has to be
 * harmless. The tests share one store, so several first bring their record into a known state.
 */
import { describe, expect, test } from 'vitest'
import { addDays, dateOf, today } from '../../../contract/days.ts'
import { Measurements } from '../../../contract/fees/kinds.ts'
import { measures, wireKey } from '../../../contract/fees/uniform.ts'
import { active } from '../../../contract/homework/classwork.ts'
import { ClassworkItems, HomeWorkAnswers, HomeWorks } from '../../../contract/homework/kinds.ts'
import type { Method } from '../../../contract/index.ts'
import { FeedbackRounds } from '../../../contract/meetings/kinds.ts'
import { PublishedMessages, WaitingMessages } from '../../../contract/messages/kinds.ts'
import { Plans, Tasks } from '../../../contract/planning/kinds.ts'
import { PickUpPersons } from '../../../contract/transport/kinds.ts'
import { measurementId } from '../../fees/uniform.ts'
import { sampleSchool } from '../../testing.ts'

/** Two people change one thing. The second acts upon what the first has changed since. */

const { store, as, student, listsOf, classNamed } = sampleSchool()
/**
 * The beginning of the text of `Overtaken`. Given a string, `toThrow` looks for it within the
 * message, so the rest may be reworded.
 */
const late = 'Somebody else has just changed this'
const ishaan = () => student('Ishaan Krishnan')

describe('who turns something over that another has turned over already wants the same', () => {
  test('both parents take a person off the list of those who may collect their child', async () => {
    const { _id, studentID } = store.first(PickUpPersons, { 'pickup.status': true })!
    const parent = await as('parent')
    // Both presses send the same wish from one session. The status starts as true; if each press
    // simply turned it over, it would go to false and back to true, and the check below would
    // fail.
    const press = () => parent.call('pickChg', _id, 'GRN', studentID, 'change', new Date(), {}, undefined, true)
    await press()
    await press()
    expect(store.need(PickUpPersons, _id).pickup.status).toBe(false)
  })

  test('two teachers launch a feedback campaign', async () => {
    const { _id, launch = false } = store.first(FeedbackRounds, {})!
    // Each sends `launch` as it stood before either acted. From false, the first makes it true and
    // the second has to leave it so; a blind turn would end at false again.
    for (const teacher of [await as('teacher'), await as('principal')]) await teacher.call('ptmins', _id, launch)
    expect(store.need(FeedbackRounds, _id).launch).toBe(!launch)
  })
})

describe('nobody replaces what they have not seen', () => {
  test('a task’s status note', async () => {
    const [first, second] = [await as('teacher'), await as('principal')]
    const task = { shortDesc: 'Paint the gate', priority: 'High', todoBy: new Date(), status: 'Open' } as const
    const [primaryId = '', ...teamIds] = ['teacher', 'principal'].map(name => listsOf(name).empIdf!)
    const _id = 'gate'
    await first.insert(Tasks, { ...task, _id, schoolId: 'GRN', primaryId, teamIds })
    // `seen` is left out when the writer's screen showed no note. The seen `modiDt` stays
    // undefined although each call writes a new date, so that date by itself mustn't count as a
    // clash.
    const note = (who: typeof first, statusDesc: string, seen?: string) =>
      who.update(Tasks, _id, { set: { statusDesc, modiDt: new Date() } }, { statusDesc: seen, modiDt: undefined })
    await note(first, 'Half is done')
    await expect(note(second, 'The paint is late')).rejects.toThrow(late)
    // The same outdated view as in the refused call, but the wanted text is stored already, so
    // nobody's words are lost and it passes.
    await note(second, 'Half is done')
    await note(second, 'Half is done. The paint is late', 'Half is done')
    expect(store.need(Tasks, _id).statusDesc).toBe('Half is done. The paint is late')
  })

  test('an answer to homework, sent from another device', async () => {
    const parent = await as('parent')
    const [relDt, submitDt] = [today(), addDays(today(), 1)]
    const { _id: parentId } = store.first(HomeWorks, { classId: classNamed('5')._id })!
    // Written straight to the store, so that the homework is shown, open and due tomorrow whatever
    // the sample held.
    await store.change(() => store.update(HomeWorks, parentId, { set: { show: true, closed: false, relDt, submitDt } }))
    // An answer left from the sample would make the first call below, which has seen none, come
    // too late.
    await store.change(() => {
      for (const { _id } of store.find(HomeWorkAnswers, { parentId })) store.remove(HomeWorkAnswers, _id)
    })
    const answer = (ansDesc: string, seen?: string) =>
      parent.call('insStdHomeWork', { parentId, studentId: ishaan()._id, ansDesc }, { ansDesc: seen })
    await answer('With a photo')
    await expect(answer('In short')).rejects.toThrow(late)
    await answer('In short', 'With a photo')
  })

  test('what one parent has said of a day', async () => {
    const parent = await as('parent')
    const { studentID } = ishaan()
    const day = { schoolId: 'GRN', classId: classNamed('5')._id, studentID, sdate: today(), dtype: 'dairyParentO' }
    const say = (parentRemark: string, seen?: string) =>
      parent.call('dairyUpdate', { ...day, parentRemark } as never, { parentRemark: seen })
    await say('Slept badly')
    await expect(say('Slept well')).rejects.toThrow(late)
    await say('Slept well', 'Slept badly')
  })
})

/** How it stood, what the first makes of it, and what the second wants; then a call's arguments, and what its screen showed. */
type Replacing = [Method, values: string[], args: (value: string) => unknown[], was: (value: string) => object]

const [GRN, dt] = ['GRN', dateOf(today())]
const inDays = (...counts: number[]) => counts.map(count => addDays(today(), count))
const lastDay = (day: string) => ({ lastDate: dateOf(day) })
// `args` and `was` are functions, so a row's lookups in the store run at each call and not while
// the table is built. Neighbouring values must differ, or the second press could pass for wanting
// what is stored already. The third may equal the first: 'setBdgOpt' goes true, false, true, and
// the late sender is refused although the wish equals what was seen, because false is stored by
// then.
test.each<Replacing>([
  [
    'setSMSConfig',
    ['/a', '/b', '/c'],
    smsURL => [{ schoolId: GRN, code: 'VoiceSMS', smsType: '1', smsURL }],
    smsURL => ({ smsURL }),
  ],
  [
    'setSMSTemplate',
    ['1', '2', '3'],
    templateId => [{ schoolId: GRN, templateCode: 'holiday', templateId }],
    templateId => ({ templateId }),
  ],
  [
    'setBdgOpt',
    ['staff', '', 'staff'],
    who => [{ school: GRN, empOpt: !!who, stdOpt: true }],
    who => ({ empOpt: !!who }),
  ],
  [
    'planProgressChg',
    ['onTarget', 'lagging', 'completed'],
    progress => [store.first(Plans, { status: 'final' })!._id, GRN, progress],
    progress => ({ progress }),
  ],
  [
    'addStaffDeptLoc',
    ['ACA', 'LIB', 'ACA'],
    department => [{ id: listsOf('teacher').empIdf, department, dt }],
    deptId => ({ deptId }),
  ],
  [
    'insertTransToStudentInClass',
    ['Walk', 'Cycle', 'Auto'],
    pickDropType => [{ class1: classNamed('5')._id, studentID: [ishaan()._id], pickDropType }],
    way => ({ ways: [way] }),
  ],
  [
    'addClassworkRes',
    ['Grey', 'White', 'Black'],
    workDesc => [{ parentId: store.first(ClassworkItems, { status: active, parentId: null })!._id, workDesc }, null],
    workDesc => ({ workDesc }),
  ],
  ['exitStd', inDays(30, 31, 32), day => [{ idSelected: ishaan()._id, lastDate: dateOf(day) }], lastDay],
  ['removeEmp', inDays(30, 31, 32), day => [{ idSelected: listsOf('nurse').empIdf, lastDate: dateOf(day) }], lastDay],
])('%s replaces only what its sender has seen', async (method, [before = '', first = '', second = ''], args, was) => {
  const principal = await as('principal')
  const press = (value: string, ...seen: object[]) => principal.call(method, ...([...args(value), ...seen] as never))
  await press(before)
  await press(first, was(before))
  // For 'exitStd' the stored last day is now 31 days ahead while this sender saw 30, so 32 is
  // refused; with 31 named as seen, 32 goes in.
  await expect(press(second, was(before))).rejects.toThrow(late)
  await press(second, was(first))
})

test('a moved slider replaces one measure, and leaves what the tailor has measured since', async () => {
  const [parent, { _id }] = [await as('parent'), ishaan()]
  const measured = (value: number) =>
    Object.fromEntries([...measures.map(wireKey), 'measure15'].map(key => [key, value]))
  const [first, second] = ['neck', 'chest'] as const
  await parent.call('addMeasure', measured(60), _id, 0, 'GRN')
  await (await as('tailor')).call('addMeasure', measured(70), _id, 0, 'GRN')
  // The parent's form still holds 60 for all but the neck, and names only the neck as seen. The
  // tailor has stored 70, so a seen 60 is refused and a seen 70 accepted. The chest has to stay at
  // 70 although 60 was sent for it.
  const move = (seen: number) =>
    parent.call('addMeasure', { ...measured(60), [wireKey(first)]: 65 }, _id, 0, 'GRN', { [first]: seen })
  await expect(move(60)).rejects.toThrow(late)
  await move(70)
  expect(store.need(Measurements, measurementId(_id))).toMatchObject({ [first]: 65, [second]: 70 })
})

test('an approver publishes what she was shown', async () => {
  const principal = await as('principal')
  const waiting =
    store.first(WaitingMessages, { status: { $ne: 'Rejected' }, msgType: 'Notification' }) ??
    store.first(WaitingMessages, { status: { $ne: 'Rejected' }, comment: null })!
  await principal.update('MessagesTemp', waiting._id, { set: { sms: 'We meet at nine' } })
  // The text goes along as what was on her screen, not as a new wording: 'We meet at ten' is
  // refused because nine is stored.
  const publish = (sms: string) => principal.call('addMessages', waiting._id, new Date(), { sms })
  await expect(publish('We meet at ten')).rejects.toThrow(late)
  await publish('We meet at nine')
  expect(store.need(PublishedMessages, waiting._id).sms).toBe('We meet at nine')
})
