/*
 * Checks the charts, extracts and lists made from check-ins against a small set of answers about
 * one child, placed at the edges of the reporting periods. The sample's own check-ins are removed
 * first, so the expected numbers follow from that set alone. Later tests add answers to the same
 * store, so the order matters: the last one floods it with copies that would upset the counts
 * before it.
 */
import { beforeAll, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, today } from '../../contract/days.ts'
import { CheckIns } from '../../contract/wellbeing/kinds.ts'
import type { Feeling } from '../../contract/wellbeing/records.ts'
import { sampleSchool } from '../testing.ts'
import { keepCheckIn } from './checkIns.ts'

const { store, as, classNamed } = sampleSchool()
const ago = (days: number) => addDays(today(), -days)
const school = { schoolId: 'GRN', dt: new Date() }
const classId = (class1: string) => classNamed(class1)._id

/**
 * With today counted, 7 days reach back to day 6 and 30 days to day 29. Days 7, 30 and 60
 * therefore stand just outside a period of 7, 30 or 60 days.
 */
const feelings: [daysAgo: number, Feeling][] = [
  [0, { mood: 'Excited', unwell: 'Yes', temperature: 100 }],
  [1, { mood: 'None' }],
  [6, { mood: 'Sad', reason: 'Friend', story: 'We quarrelled.', help: 'Yes1' }],
  [7, { mood: 'Sad' }],
  [29, { mood: 'Angry' }],
  [30, { mood: 'Happy', reason: 'School', story: 'Long ago.' }],
  [60, { mood: 'Sad', help: 'Yes2' }],
]

beforeAll(() =>
  store.change(() => {
    for (const { _id } of store.find(CheckIns)) store.remove(CheckIns, _id)
    for (const [days, feeling] of feelings)
      keepCheckIn(
        store,
        { schoolId: 'GRN', userId: 'user-parent', regDate: ago(days), half: 'Pre', creationDate: new Date() },
        { recType: 'Student', recId: 'GRN-S1001', name: 'Ishaan', classes: [], classDetail: ['5-A'] },
        feeling,
      )
  }),
)

test('averages move over 7 and 30 days, and count only named moods', async () => {
  const [students, staff] = await (await as('counsellor')).call('getgdfChart', 'GRN', 1)
  const lastTwo = students?.chartdata.data.columns.slice(1).map(column => column.slice(-2))
  // Yesterday and today for each average. Over 7 days, yesterday sees two Sad, 0 of 2, and today
  // sees Excited and Sad, 1 of 2. Over 30 days, yesterday has Happy of day 30 and today has
  // Excited, each 1 of 4 named moods.
  expect(lastTwo).toEqual([
    [0, 50],
    [25, 25],
  ])
  // Without answers there is no share to show, which is not the same as 0%.
  expect(staff?.chartdata.data.columns[1]?.at(-1)).toBeNull()
})

test('the extract finds the excited as very happy, and refuses a reversed period', async () => {
  const counsellor = await as('counsellor')
  const asked = { aa1: ago(30), aa2: today(), aa3: true, aa4: false }
  const moods = { aa5: true, aa6: false, aa7: false, aa8: false, aa9: false, aaa: false, aab: false, aac: false }
  expect((await counsellor.call('getgdfExcel', 'GRN', { ...asked, ...moods })).rlist).toMatchObject([
    { happyState: 'Excited' },
  ])
  // Both ends of the period count: day 30 is in, and only the answer of day 60 is missing.
  expect((await counsellor.call('getgdfExcel', 'GRN', { ...asked, ...moods, aac: true })).rlist).toHaveLength(6)
  expect((await counsellor.call('getgdfExcelHealth', 'GRN', asked)).rlist).toMatchObject([{ temperature: 100 }])
  await expect(counsellor.call('getgdfExcelHealth', 'GRN', { ...asked, aa2: ago(31) })).rejects.toThrow('after')
})

test('wishes for help are listed for 60 days', async () => {
  const { data1 } = await (await as('principal')).call('gdfSchoolData3', school)
  expect(data1).toEqual([{ _id: 'Yes1', rec: [{ id: 'GRN-S1001 (Ishaan)', dt: [ago(6)] }] }])
})

test('a teacher reads the last 30 days of the own class only', async () => {
  const teacher = await as('teacher')
  const own = { ...school, classId: classId('5') }
  // The story of day 30 is a day too old, and the other answers in the period give no reason.
  expect(await teacher.call('gdfClassData2', own)).toEqual({
    data1: [{ reasonType: 'Sad', happyDueTo: 'Friend', reason: ['We quarrelled. (in a parent’s words)'] }],
  })
  await expect(teacher.call('gdfClassData2', { ...school, classId: classId('8') })).rejects.toThrow()
  await expect(teacher.call('gdfSchoolData2', school)).rejects.toThrow()
  await expect((await as('parent')).call('gdfClassData2', own)).rejects.toThrow()
})

test('what a child says of a teacher goes to the counsellors alone', async () => {
  const told = {
    schoolId: 'GRN',
    userId: 'user-student',
    regDate: today(),
    half: 'Pre',
    creationDate: new Date(),
  } as const
  const child = { recType: 'Student' as const, recId: 'GRN-S1001', name: 'Ishaan', classes: [], classDetail: ['5-A'] }
  const said = async (username: string) =>
    (await (await as(username)).call('gdfClassData2', { ...school, classId: classId('5') })).data1.flatMap(
      group => group.reason,
    )
  const before = await said('teacher')
  for (const [reason, story] of [
    ['Teacher', 'I am afraid.'],
    ['School', 'The teacher shouts.'],
    ['Other', 'Asha is unfair to me.'],
    ['School', 'Ma’am shouts.'],
    ['Friend', "Mam doesn't let us sit together."],
    ['School', 'She hits us.'],
    ['School', 'My techer hits me.'],
    ['None', 'मैडम रोज मुझे मारती हैं'],
  ] as const) {
    // Same user, day and half, and no wish for help, so each story replaces the one before. The
    // teacher's view must stay as it was whether the story names a teacher, misspells the word,
    // says only "She" or is in another script.
    await store.change(() => keepCheckIn(store, told, child, { mood: 'Scared', reason, story }))
    expect(await said('teacher')).toEqual(before)
    expect(await said('counsellor')).toContain(story)
  }
  // The counterpart: "She" or "old" beside the reason Friend must not hold a harmless story back
  // from the teacher.
  for (const story of ['She has moved away.', 'I miss my old friends.']) {
    await store.change(() => keepCheckIn(store, told, child, { mood: 'Sad', reason: 'Friend', story }))
    expect(await said('teacher')).toContain(story)
  }
})

test('next year’s class of the same name doesn’t take the place of the running one', async () => {
  const compared = async () => (await (await as('counsellor')).call('getgdfChart', 'GRN', 2))[1]!.chartdata
  const total = async () =>
    (await compared()).data.columns.flat().reduce((sum: number, each) => sum + (typeof each === 'number' ? each : 0), 0)
  const [before, running] = [await total(), classNamed('5')]
  const year = String(Number(running.year) + 1)
  // The new class has no students, so the total would change if it stood in for the running one.
  await store.change(() => store.put(Classes, { ...running, _id: `GRN-${year}-5-A`, year, studentList: [] }))
  expect(await total()).toBe(before)
  expect(JSON.stringify(await compared())).toContain(`5-A (${running.year})`)
})

test('an extract too large to send is refused, with the day from which it would do', async () => {
  const first = store.first(CheckIns, { regDate: ago(7) })!
  await store.change(() => {
    // The answer of day 7 says nothing of health, so `symptom` is what brings the copies into this
    // extract. They all fall on that day, so a period that begins on day 6 leaves only today's
    // temperature.
    for (let copy = 0; copy < 50_000; copy++) store.put(CheckIns, { ...first, _id: `copy-${copy}`, symptom: 'No' })
  })
  const counsellor = await as('counsellor')
  const from = (aa1: string) =>
    counsellor.call('getgdfExcelHealth', 'GRN', { aa1, aa2: today(), aa3: true, aa4: false })
  await expect(from(ago(30))).rejects.toThrow(`Begin after ${ago(7)}`)
  expect((await from(ago(6))).rlist).toHaveLength(1)
})
