/*
 * Checks how the moods that parents report for their children become check-ins and requests for
 * help, and who is told of them. The tests act through signed-in roles of a sample school and then
 * look into its store or at the messages sent. They share that one store: check-ins and requests
 * are cleared before each test, while messages are counted against a `before` taken within the
 * test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { EmployeeLeaves } from '../../contract/attendance/kinds.ts'
import { addDays, dateOf, dayAt, momentOn } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { CheckIns, HelpNotes, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './help.ts'

const { store, as, sentTo, classNamed, listsOf } = sampleSchool()
/**
 * Taken once on loading, so it stays the same day even while a test moves the clock.
 */
const today = dayAt(new Date())
const child = 'GRN-S1001'

/**
 * The number at the end of a field ties it to a child: `happy1` speaks of `studentId1`. The
 * answers are spread last, so a test can replace the whole `sparm`, to name two children for
 * instance.
 */
const checkIn = async (answers: object, gdfFlgType: 'Pre' | 'Post' = 'Pre') =>
  (await as('parent')).call('gdfUpdate', {
    schoolID: 'GRN',
    creationDate: new Date(),
    regDate: today,
    sparm: { student1: true, studentId1: child, gdfDt: today, gdfFlgType },
    ...answers,
  })

beforeEach(() =>
  store.change(() => {
    // Classes, notes and leaves that a test adds aren't cleared here and stay for the tests after
    // it.
    for (const cache of ['HappyHelp', 'HappyRegister'] as const)
      for (const { _id } of store.find(cache)) store.remove(cache, _id)
  }),
)

test('a wish for help stays one request, which opens again when it was closed', async () => {
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes1' })
  // `Yes1` asks for help within the school, `Yes2` for help from outside. `Pre` and `Post` are two
  // check-ins of one day, hence two records but a single request with both flags and the day
  // listed once.
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes2' }, 'Post')
  const [request, ...others] = store.find(HelpRequests)
  expect(others).toEqual([])
  expect(request).toMatchObject({ recId: child, internalHelp: true, externalHelp: true, reqDts: [today] })
  expect(store.find(CheckIns)).toHaveLength(2)

  await store.change(() => store.update(HelpRequests, request!._id, { set: { status: 'Closed' } }))
  // A good mood alone must not open the closed request again.
  await checkIn({ happy1: 'Happy' })
  expect(store.find(HelpRequests)[0]?.status).toBe('Closed')
  // Reopening starts from the new wish: the outside help asked for earlier is no longer set.
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes1' })
  expect(store.find(HelpRequests)[0]).toMatchObject({ internalHelp: true, externalHelp: false, status: undefined })
})

test('a wish for help outlasts whatever is said after it, and the counsellor hears of each new one', async () => {
  const counsellor = await as('counsellor')
  const request = () => store.first(HelpRequests, { recId: child })
  // Counts just the messages about a wish for help, so other mail to the counsellor doesn't
  // disturb the result.
  const told = () => sentTo('user-counsellor').filter(each => each.body.includes('has asked for help')).length
  await checkIn({ happy1: 'Happy' })
  await checkIn({ happy1: 'Happy' }, 'Post')
  expect(request()).toBeUndefined()
  const before = told()
  await checkIn({ happy1: 'Sad', happyChkMsg1: 'He hits me', happyChk1Help: 'Yes2' })
  expect(told()).toBe(before + 1)
  // This corrects the `Pre` check-in of the same day. Neither the open request nor the reason
  // given with it may be lost.
  await checkIn({ happy1: 'Happy' })
  expect(request()).toMatchObject({ externalHelp: true, status: undefined })
  expect(store.find(CheckIns, { feedbackForId: child }).map(each => each.happyReason)).toContain('He hits me')

  await counsellor.update(HelpRequests, request()!._id, { set: { status: 'Closed' } })
  await checkIn({ happy1: 'Happy' })
  expect(request()).toMatchObject({ status: 'Closed' })
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes2' })
  expect(request()).toMatchObject({ status: undefined })
  // Two wishes, two messages; the happy check-ins in between have added none.
  expect(told()).toBe(before + 2)
})

test('a correction that speaks of one child, or of its health alone, leaves the rest as it was said', async () => {
  // Both children are named in each call, yet the answers may speak of one of them. Being named
  // must not wipe what was said before.
  const both = { student1: true, studentId1: child, student2: true, studentId2: 'GRN-S1002', gdfDt: today }
  const sparm = { ...both, gdfFlgType: 'Pre' }
  const said = (feedbackForId: string) => store.find(CheckIns, { feedbackForId })
  await checkIn({ sparm, happy1: 'Ok', happyChk1Help: 'No', happy2: 'Happy', happyChkMsg2: 'We won', covidChk2: 'No' })
  await checkIn({ sparm, happy1: 'Excited' })
  expect(said('GRN-S1002')).toMatchObject([{ happyState: 'Happy', happyReason: 'We won', symptom: 'No' }])
  // A new mood replaces the earlier one along with its answer about help, so the `No` is gone.
  expect(said(child)).toMatchObject([{ happyState: 'Excited', help: undefined }])

  // Only the health of the second child is given, so its mood has to stay `Happy`.
  await checkIn({ sparm, covidChk2: 'Yes', covidTemp2: 101 })
  expect(said('GRN-S1002')).toMatchObject([{ happyState: 'Happy', symptom: 'Yes', temperature: 101 }])
  await checkIn({ sparm, happy1: 'Sad', happyChk1Help: 'Yes1' })
  await checkIn({ sparm, happy2: 'Sad' })
  expect(said(child).map(each => each.happyState)).toEqual(['Sad'])
})

// The first three rows replace the whole `sparm`; the last keeps the usual one and adds a mood
// that doesn't exist.
test.each([
  ['another’s child', { sparm: { student1: true, studentId1: 'GRN-S1004', gdfDt: today, gdfFlgType: 'Pre' } }],
  ['another day', { sparm: { student1: true, studentId1: child, gdfDt: '2020-01-01', gdfFlgType: 'Pre' } }],
  ['nobody', { sparm: { gdfDt: today, gdfFlgType: 'Pre' } }],
  ['no mood that there is', { happy1: 'Furious' }],
])('a check-in for %s is refused', async (_, answers) => {
  await expect(checkIn(answers)).rejects.toThrow()
})

test('a child who is promoted in spring checks in with the class of today', async () => {
  const office = await as('principal')
  const [from, year] = [classNamed('5')._id, '2040']
  await office.call('insClass', { schoolID: 'GRN', class1: '6', section: 'Next', year, typeOfClass: 'Main' })
  const promotion = { schoolID: 'GRN', idSelected: from, toClass: `GRN-${year}-6-Next`, studentName: ['S1001'] }
  // The child joins the new class in 60 days, so a check-in made today still has to carry the old
  // one.
  await office.call('stdPromoGroup', { ...promotion, joinDate: dateOf(addDays(today, 60)) })
  await checkIn({ happy1: 'Happy' })
  expect(store.first(CheckIns, { feedbackForId: child })!.classes).toEqual([from])
})

test('a wish for help that nobody takes up, or that comes while the counsellor is on leave, is for all who may help', async () => {
  // The principal is signed in as well, though only the counsellor's session is used further on.
  const [counsellor] = [await as('counsellor'), await as('principal')]
  const told = () => sentTo('user-principal').filter(each => each.body.includes('asked for help')).length
  const before = told()
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes1' })
  expect(told()).toBe(before)
  // Only `Date` is faked, so real timers go on working. One minute past midnight tomorrow, the
  // request has been left overnight.
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(addDays(today, 1), '00:01') })
  // Run twice to show that the second run doesn't tell the principal again: the count rises by
  // one, not two.
  for (let start = 0; start < 2; start++) await store.change(() => daily(store))
  vi.useRealTimers()
  expect(told()).toBe(before + 1)

  const request = store.first(HelpRequests, { recId: child })!
  await counsellor.insert(HelpNotes, {
    schoolId: 'GRN',
    recId: child,
    recType: 'Student',
    name: 'Ishaan',
    notes: 'We talked.',
  })
  // The counsellor's note takes the request up, which clears the notices about it.
  expect(store.find(Notices, { 'about.id': request._id })).toEqual([])

  const leave = { schoolId: 'GRN', teacherId: listsOf('counsellor').empIdf!, leaveYear: today.slice(0, 4), effDays: 1 }
  await store.change(() => {
    // With the old request gone, the next wish makes a new one, this time with the counsellor on
    // leave.
    store.remove(HelpRequests, request._id)
    store.withoutRules.put(EmployeeLeaves, {
      ...leave,
      leaveStartDate: today,
      status: 'approved',
      creationDate: new Date(),
    })
  })
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes1' }, 'Post')
  // The principal hears of it at once, without a run of `daily` in between.
  expect(told()).toBe(before + 2)
})
