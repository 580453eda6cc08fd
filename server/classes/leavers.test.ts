/*
 * Tests that a change in the roll of a class leaves its past alone while new work follows the new
 * roll. One snapshot of six features is taken before the change and one after it, and each feature
 * is compared by itself. In between, one pupil leaves, one comes from 5-B, and one leaves and is
 * entered again from tomorrow. The last test then tries to begin something new with the leaver.
 * The preparation runs once and its order matters, since the first snapshot has to see the old
 * roll.
 */
import { beforeAll, expect, test } from 'vitest'
import { addDays, dateOf, momentOn, today } from '../../contract/days.ts'
import { Appraisals } from '../../contract/diary/kinds.ts'
import { FeedbackRounds, FeedbackStatuses, StudentMeetings } from '../../contract/meetings/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Campaigns, CheckIns } from '../../contract/wellbeing/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { targetsOf } from '../wellbeing/campaigns/audience.ts'
import { changeMembership } from './members/membership.ts'

/** What the features make of a roll on which one has left today, one has come, and one has left and come back. */

const { store, as, classNamed, student } = sampleSchool()

const yesterday = addDays(today(), -1)
const classId = () => classNamed('5')._id
const leaver = () => student('Kabir Anand')
let newcomer: string

const pastOfClass = async () => {
  const { call } = await as('principal')
  // The text differs at each call, so the round is really written again on the roll of the moment
  // before its statuses are read.
  await (await as('teacher')).update(FeedbackRounds, 'round', { set: { desc: `At ${performance.now()}` } })
  // Work that is still due today or later may rightly change with the roll, so only what ended by
  // yesterday is compared.
  const due = <T extends { edt?: string }>(lines: T[]) => lines.filter(line => line.edt! <= yesterday)
  const period = { toDate: dateOf(yesterday), typeOfReport: 'Student' } as const
  return {
    homework: due(await call('reportstdansclshomework', true, classId(), '', undefined)),
    quizzes: due(await call('reportstdansclsquiz', true, classId(), '', undefined)),
    diary: await call('dairyClsReport', { schoolId: 'GRN', classId: classId(), ...period }),
    feedback: store.find(FeedbackStatuses, { feedbackRef: 'round' }).map(status => status.studentId),
    moods: await call('gdfClassData1', { schoolId: 'GRN', dt: 0, classId: classId() }),
    campaign: targetsOf(store, store.need(Campaigns, 'ended')).map(target => target._id),
  }
}

let before: Awaited<ReturnType<typeof pastOfClass>>
let after: typeof before

beforeAll(async () => {
  const principal = await as('principal')
  const days = { startDate: dateOf(yesterday), endDate: dateOf(yesterday) }
  await principal.insert(FeedbackRounds, {
    _id: 'round',
    code: 'R',
    desc: 'R',
    classId: classId(),
    ...days,
    stdParent: true,
  })
  // The round is launched while the leaver is still in the class.
  await store.change(() => store.update(FeedbackRounds, 'round', { set: { launch: true } }))
  const running = store.first(Campaigns, { status: 'progress', msgClass: classId(), target: { $ne: 'staff' } })!
  // A copy of a running campaign that ended yesterday shows whether its targets are still those of
  // its own days.
  await store.change(() => store.put(Campaigns, { ...running, _id: 'ended', enDate: new Date(yesterday) }))
  const comer = store.first(Students, { 'currClasses.cls': '5-B' })!
  newcomer = comer._id
  // The newcomer has a score for yesterday in the old class. It would turn up in the diary of the
  // new class if that went by today's roll.
  const arec = { [comer.studentID]: { Gkscore: '1' } }
  await principal.call('dairyUpdateScore', {
    schoolId: 'GRN',
    classId: classNamed('5', 'B')._id,
    sdate: yesterday,
    arec,
  })
  // Without check-ins of today, the moods can't differ by what somebody who comes or goes has said
  // today.
  await store.change(() => {
    for (const { _id } of store.find(CheckIns, { regDate: today() })) store.remove(CheckIns, _id)
  })
  before = await pastOfClass()

  const returner = student('Ishaan Krishnan')
  // All three changes go through one call, so the second snapshot sees them together.
  await store.change(() =>
    changeMembership(store, rolls => {
      rolls.leave(classId(), leaver()._id)
      rolls.join(classId(), store.need(Students, newcomer))
      rolls.leave(classId(), returner._id)
      // The returner is entered again from tomorrow, so one pupil has both an end and a new
      // beginning on the same roll.
      rolls.join(classId(), returner, { doj: dateOf(addDays(today(), 1)) })
    }),
  )
  after = await pastOfClass()
})

test.each(['homework', 'quizzes', 'diary', 'feedback', 'moods', 'campaign'] as const)(
  'the past of a class stays as it was: %s',
  feature => expect(after[feature]).toEqual(before[feature]),
)

test('the class begins nothing new with who has left it', async () => {
  const { insert } = await as('teacher')
  const [classOf, { _id, studentID }] = [{ classId: classId() }, leaver()]
  const tomorrow = (time: string) => momentOn(addDays(today(), 1), time)
  const meeting = { ...classOf, studentIdKey: _id, startDtTime: tomorrow('10:00'), endDtTime: tomorrow('10:30') }
  await expect(insert(StudentMeetings, { ...meeting, meetInfo: 'A talk', status: 'Scheduled' })).rejects.toThrow(
    'not in the class',
  )
  const award = { ...classOf, studentID: _id, shortDesc: 'Well done', observationDate: dateOf(today()) }
  await expect(insert(Appraisals, { ...award, msgType: 'Reco' })).rejects.toThrow('not in the class')
  const message = { school: 'GRN', appr: classId(), msgRole: 'Teacher', msgFrom: 'from Teacher of Class 5 A' }
  const to = (id: string) => insert('MessagesTemp', { ...message, msgFor: 'Student', msgStudent: [id] })
  // The same message reaches the newcomer, so the refusal that follows is due to the leaver and
  // not to the message.
  await to(store.need(Students, newcomer).studentID)
  await expect(to(studentID)).rejects.toThrow('not authorised')
})
