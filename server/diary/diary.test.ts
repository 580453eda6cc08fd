/*
 * Tests the class diary from outside: signed-in people call its methods and subscribe, and the
 * outcome is read from the store, from what their subscriptions hold and from the reports. The
 * tests share one sample school and run in order, so what one enters is there for the next. The
 * refused grids expect nothing on 2021-04-01 and so have to come before the tests that write on
 * that day.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { AttendanceDays } from '../../contract/attendance/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { subjectNames } from '../../contract/classes/names.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { enteredIn, subjectsIn } from '../../contract/diary/entries.ts'
import { ClassDays, StudentDays } from '../../contract/diary/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, classNamed } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>
let teacher: Person
let parent: Person
let classId: string
/**
 * The store's id of the student, made of school and student number. Grids name the same child by
 * the number alone, “S1001”.
 */
const ishaan = 'GRN-S1001'
const notYours = 'You are not authorised'

beforeAll(async () => {
  teacher = await as('teacher')
  parent = await as('parent')
  classId = classNamed('5')._id
})

/**
 * The fields that place a call in class 5 on a day. Reports take an empty day here, as they go by
 * their period or do without one.
 */
const on = (sdate: string) => ({ schoolId: 'GRN', classId, sdate })
const lesson = { Completion: 'InComplete', Performance: 'Good', Materials: 'All' }
const byParent = { dtype: 'dairyParentO', studentID: 'S1001', yoga: 'Yes' } as const

describe('a day', () => {
  // A grid is merged by student: the second score grid names S1001 alone, so 9 replaces 7 there
  // while S1004 keeps the “A”.
  test('gathers the blocks of all who write, and a later grid leaves those whom it doesn’t name', async () => {
    const day = on('2021-03-01')
    // Joining from the very day of the entries makes the student a member on it; a grid refuses
    // whoever isn't one.
    const since = { doj: dateOf(day.sdate) }
    await store.change(() => changeMembership(store, rolls => rolls.join(classId, store.need(Students, ishaan), since)))
    await teacher.call('dairyUpdateScore', { ...day, arec: { S1001: { Gkscore: '7' }, S1004: { Gkscore: 'A' } } })
    await parent.call('dairyUpdate', { ...day, ...byParent })
    await teacher.call('dairyUpdateSubject', { ...day, subject: 'English', arec: { S1001: lesson } })
    await teacher.call('dairyUpdateScore', { ...day, arec: { S1001: { Gkscore: '9' } } })

    parent.subscribe('stddiary', day.sdate, ishaan, 'GRN', null)
    const [diary] = parent.holds(StudentDays)
    expect(diary).toMatchObject({ classId, parent: { yoga: 'Yes' }, score: { Gkscore: '9' } })
    // The block comes back with the studentID that saving adds to what was sent.
    expect(subjectsIn(diary)).toEqual([['English', { ...lesson, studentID: 'S1001' }]])

    teacher.subscribe('classdiary', day.sdate, classId, 'GRN')
    // The default lets the expectations below fail with a readable difference when nothing is
    // held, instead of the destructuring throwing.
    const [{ score, alist } = { alist: [] }] = teacher.holds(ClassDays)
    expect(score).toMatchObject({ S1001: { Gkscore: '9' }, S1004: { Gkscore: 'A' } })
    // The class's list keeps only flags of who has written, not the entries themselves. The score
    // has no flag there.
    expect(alist.filter(each => each.parent)).toMatchObject([{ studentID: 'S1001', student: false, subject: true }])

    const period = { fromDate: dateOf('2021-03-01'), toDate: dateOf('2021-03-02') }
    const { results, chart } = await teacher.call('dairyClsReport', { ...day, ...period, typeOfReport: 'Class' })
    // Monday has a score but no review, hence 1 and 0. On Tuesday nothing at all was entered and
    // nothing shows that there was school, which gives 2 for both.
    expect(results).toMatchObject([
      { day: 'Mon', tReview: 0, tScore: 1, studentY: 1 },
      { day: 'Tue', tReview: 2, tScore: 2, studentY: 0, studentN: 0 },
    ])
    // The grade "A" is no number.
    expect(chart[1]!.chartdata.data.columns[1]).toEqual(['Score', 9])
  })

  test('is reported with the families who wrote nothing', async () => {
    // Without a period the report still has 31 lines, and the last one is compared with the
    // class's own record of that day.
    const { results } = await teacher.call('dairyClsReport', { ...on(''), typeOfReport: 'ClassD' })
    const { rDate, studentY, slist } = results.at(-1)!
    const { alist } = store.first(ClassDays, { classId, sdate: rDate })!
    const written = alist.filter(each => each.parent || each.student).map(each => each.studentID)
    expect(results).toHaveLength(31)
    expect(studentY).toBe(written.length)
    expect(slist.filter(each => written.includes(each.studentID))).toEqual([])
  })

  // Each grid fails at another check. Where a good entry for S1001 stands beside a bad one, it
  // must not be saved either: the whole grid is checked before the first record is written.
  test.each([
    ['a subject named like a block', { subject: 'score', arec: { S1001: lesson } }, 'needs the name'],
    ['a subject of another class', { subject: 'Latin', arec: { S1001: lesson } }, 'no subject'],
    ['a stranger to the class', { subject: 'English', arec: { S1001: lesson, S9999: lesson } }, 'not in this class'],
    ['a value of no list', { subject: 'English', arec: { S1001: { ...lesson, Materials: 'Some' } } }, 'none of the'],
    ['a day that doesn’t exist', { subject: 'English', arec: { S1001: lesson }, sdate: '2021-02-30' }, 'Date'],
  ])('takes nothing of a grid with %s', async (_, grid, why) => {
    // The class gets a subject that is really called “score”. Without it the first case would
    // already be refused as no subject of the class, and the check for reserved names would never
    // be reached.
    const { subList = [] } = store.need(Classes, classId)
    const named = { ...subList[0]!, subId: 'SCORE', subject: 'score' }
    await store.change(() => store.update(Classes, classId, { set: { subList: [...subList, named] } }))
    // The case is spread last, so that its own sdate can replace the valid one.
    await expect(teacher.call('dairyUpdateSubject', { ...on('2021-04-01'), ...grid })).rejects.toThrow(why)
    expect(store.find(StudentDays, { sdate: '2021-04-01' })).toEqual([])
  })

  test('keeps its subjects to be put right after the class has renamed one', async () => {
    const { subList = [] } = store.need(Classes, classId)
    const enter = (sdate: string, Materials: string) =>
      teacher.call('dairyUpdateSubject', { ...on(sdate), subject: 'Hindi', arec: { S1001: { ...lesson, Materials } } })
    await enter('2021-04-05', 'All')
    const renamed = subList.map(each => (each.subject === 'Hindi' ? { ...each, subject: 'Hindi and Urdu' } : each))
    await store.change(() => store.update(Classes, classId, { set: { subList: renamed } }))
    // Hindi is no longer in the class's list, but 2021-04-05 already has an entry under that name,
    // so it can still be changed. The day after has none and is refused.
    await enter('2021-04-05', 'Book')
    expect(subjectsIn(store.first(StudentDays, { studentId: ishaan, sdate: '2021-04-05' }))).toMatchObject([
      ['Hindi', { Materials: 'Book' }],
    ])
    await expect(enter('2021-04-06', 'Book')).rejects.toThrow('no subject')
    // The later tests need the old list of subjects again.
    await store.change(() => store.update(Classes, classId, { set: { subList } }))
  })

  test('of a student who has left is no longer the class’s to write', async () => {
    const { studentList = [] } = store.need(Classes, classId)
    // The day of leaving already counts as gone: with 2021-04-02 as dol, the class may still write
    // on the 1st but not on the 2nd.
    const left = studentList.map((each, place) => (place === 3 ? { ...each, dol: dateOf('2021-04-02') } : each))
    const arec = { [left[3]!.studentID!]: { Gkscore: '5' } }
    await store.change(() => store.update(Classes, classId, { set: { studentList: left } }))
    await teacher.call('dairyUpdateScore', { ...on('2021-04-01'), arec })
    await expect(teacher.call('dairyUpdateScore', { ...on('2021-04-02'), arec })).rejects.toThrow('not in this class')
    await store.change(() => store.update(Classes, classId, { set: { studentList } }))
  })

  // A student's day has one block of each name, and the main class's goes before a group's
  // whatever the order of entry. The group enters twice in a row to show that its own later grid
  // does replace its earlier one as long as the main class has said nothing.
  test.each([
    ['after', ['own', 'group', 'group']],
    ['before', ['group', 'group', 'own']],
  ])('keeps what the child’s own class has entered, when a group enters %s it', async (when, order) => {
    const principal = await as('principal')
    const group = store.first(Classes, { schoolID: 'GRN', class1: 'Choir', status: true })!._id
    await store.change(() => changeMembership(store, rolls => rolls.join(group, store.need(Students, ishaan))))
    // Each case has a day of its own, or the entry of the main class from the first would decide
    // the second.
    const sdate = addDays(today(), when === 'after' ? 5 : 6)
    const shown = []
    for (const [turn, who] of order.entries()) {
      // The turn is part of the value, so “g0” and “g1” tell which of the group's grids is shown.
      const arec = { S1001: { Gkscore: who === 'own' ? 'own' : `g${turn}` } }
      await principal.call('dairyUpdateScore', { ...on(sdate), classId: who === 'own' ? classId : group, arec })
      shown.push(store.first(StudentDays, { studentId: ishaan, sdate })!.score!.Gkscore)
    }
    expect(shown).toEqual(when === 'after' ? ['own', 'own', 'own'] : ['g0', 'g1', 'own'])
    // The group's own record keeps what the group entered, even while the student's diary shows
    // the main class's score.
    expect(store.first(ClassDays, { classId: group, sdate })!.score!.S1001!.Gkscore).toMatch(/^g/)
  })

  // A Saturday and a Monday, so the outcome doesn't hang on the day of the week.
  test.each(['2021-04-03', '2021-04-12'])(
    'counts no empty score as entered, and no family’s entry on %s as school',
    async day => {
      const studentID = 'S1001'
      await teacher.call('dairyUpdateScore', { ...on(day), arec: { [studentID]: { Gkscore: '' } } })
      expect(enteredIn(store.first(StudentDays, { studentId: ishaan, sdate: day })).score).toBe(false)
      await parent.call('dairyUpdate', { ...byParent, schoolId: 'GRN', sdate: day })
      const period = { fromDate: dateOf(day), toDate: dateOf(day) }
      // Asks for the report anew at each call, since the same day is looked at after every change.
      const line = async () =>
        (await teacher.call('dairyClsReport', { ...on(day), ...period, typeOfReport: 'Class' })).results[0]
      // The family's entry is counted in studentY, yet the score stays at 2: neither it nor an
      // empty score proves that there was school.
      expect(await line()).toMatchObject({ tScore: 2, studentY: 1, studentN: 0 })
      // Attendance taken in class 6 is enough to make this a school day for class 5 as well, so
      // the missing blocks turn from 2 to 0. The copy is put in without the rules, under the day
      // as its id.
      const taken = store.first(AttendanceDays, { classId: classNamed('6')._id })!
      await store.change(() => store.withoutRules.put(AttendanceDays, { ...taken, _id: day, createdDt: dateOf(day) }))
      expect(await line()).toMatchObject({ tReview: 0, tScore: 0, studentY: 1 })
      await teacher.call('dairyUpdateScore', { ...on(day), arec: { [studentID]: { Gkscore: '7' } } })
      expect(await line()).toMatchObject({ tScore: 1, tReview: 0 })
    },
  )

  test('takes no empty entry from the family, but lets it empty one', async () => {
    const entry = { ...on('2021-04-01'), studentID: 'S1001' }
    // Nothing was entered before in either part, so an empty one is refused.
    for (const dtype of ['dairyParentO', 'dairyStudentO'] as const)
      await expect(parent.call('dairyUpdate', { ...entry, dtype })).rejects.toThrow('Nothing has been entered.')
    await parent.call('dairyUpdate', { ...entry, dtype: 'dairyParentO', parentRemark: 'Slept badly' })
    // The same empty call now passes, because there is a remark to take back. The block stays as
    // an empty object.
    await parent.call('dairyUpdate', { ...entry, dtype: 'dairyParentO' })
    expect(store.first(StudentDays, { studentId: ishaan, sdate: '2021-04-01' })?.parent).toEqual({})
  })

  test('is kept from whom it isn’t', async () => {
    const [student, driver] = [await as('student'), await as('driver')]
    const day = on('2021-05-03')
    // The student's own number, so that the call gets past the check of whose diary it is and
    // fails for writing the parents' part.
    const studentID = store.first(RoleRecords, { userId: 'user-student' })!.studentId!
    await expect(student.call('dairyUpdate', { ...day, ...byParent, studentID })).rejects.toThrow('parent only')
    await expect(parent.call('dairyUpdate', { ...day, ...byParent, studentID: 'S1004' })).rejects.toThrow(notYours)
    await expect(parent.call('dairyUpdateScore', { ...day, arec: { S1001: {} } })).rejects.toThrow(notYours)
    expect(parent.subscribe('classdiary', day.sdate, classId, 'GRN')).toBe(false)
    expect(driver.subscribe('stddiary', day.sdate, ishaan, 'GRN', null)).toBe(false)
  })
})

describe('a grid', () => {
  const day = '2021-06-07'
  const praise = {
    Punctuality: 'OnTime',
    Turnout: 'SmartToday',
    Healthy: 'Excellent',
    Nutritious: 'Good',
    Brought: 'Yes',
  }
  // Both copies of the day, the students' and the class's, since a removal has to clear the two
  // together.
  const kept = () => [store.find(StudentDays, { sdate: day }), store.find(ClassDays, { sdate: day })]

  test('under the wrong day is taken out again, and leaves nothing but what others have said', async () => {
    await teacher.call('dairyUpdateTeacher', { ...on(day), arec: { S1001: praise, S1004: praise } })
    await teacher.call('dairyRemove', classId, day, 'teacher')
    // With no block left, the records themselves go, not only their contents.
    expect(kept()).toEqual([[], []])
    await parent.call('dairyUpdate', { ...on(day), ...byParent })
    // The parent's entry must outlive the removal, and the class's list must lose its mark for the
    // subject again.
    const before = kept()
    await teacher.call('dairyUpdateSubject', { ...on(day), subject: 'English', arec: { S1001: lesson } })
    await teacher.call('dairyRemove', classId, day, 'English')
    expect(kept()).toEqual(before)
    await expect(teacher.call('dairyRemove', classId, day, 'English')).rejects.toThrow('Nothing has been entered')
    // “alist” is a field of the class's record but no grid, so it can't be removed by name.
    await expect(teacher.call('dairyRemove', classId, day, 'alist')).rejects.toThrow('Nothing has been entered')
    await expect(parent.call('dairyRemove', classId, day, 'English')).rejects.toThrow(notYours)
  })

  test('says nothing of a child who turns out to have been at home, and all again when that was a slip', async () => {
    // Marks everybody present, or everybody but Ishaan.
    const marks = (checked: boolean) =>
      (store.need(Classes, classId).studentList ?? []).map(({ _id = '' }) => ({
        _id,
        checked: checked || _id !== ishaan,
        checkedN: false,
        checkedN1: '',
        checkedN2: false,
      }))
    // What the parent sees of the teacher's and of the parents' part, and how many children the
    // report counts as “OnTime”.
    const told = async () => {
      // The parent's earlier subscriptions are still held, so the day has to be picked out.
      const diary = parent.holds(StudentDays).find(each => each.sdate === today())
      const period = { fromDate: dateOf(today()), toDate: dateOf(today()) }
      const { chart2 } = await teacher.call('dairyClsReport', { ...on(''), ...period, typeOfReport: 'ClassD' })
      const shares = chart2.find(each => each.chartid === 'Punctuality')!.chartdata.data.columns
      return [diary?.teacher?.Punctuality, diary?.parent?.yoga, Number(shares.find(([name]) => name === 'OnTime')?.[1])]
    }
    const arec = Object.fromEntries(store.need(Classes, classId).studentList!.map(each => [each.studentID!, praise]))
    await teacher.call('dairyUpdateTeacher', { ...on(today()), arec })
    await parent.call('dairyUpdate', { ...on(today()), ...byParent })
    parent.subscribe('stddiary', today(), ishaan, 'GRN', null)
    const all = Object.keys(arec).length
    // The id is the same each time, so the second call corrects the attendance instead of adding
    // to it.
    const take = (checked: boolean) =>
      store.change(() =>
        store.put(AttendanceDays, {
          _id: 'today',
          schoolId: 'GRN',
          classId,
          createdDt: dateOf(today()),
          takenAt: new Date(),
          subject: 'All Day',
          classType: 'None',
          marks: marks(checked),
        }),
      )
    // Attendance the class already has could hide entries from the start; the first expectation
    // needs a day on which none was taken.
    await store.change(() => {
      for (const { _id } of store.find(AttendanceDays, { classId })) store.remove(AttendanceDays, _id)
    })
    expect(await told()).toEqual(['OnTime', 'Yes', all])
    await take(false)
    // The absence hides the teacher's block and takes one child from the count, but the parents'
    // own words stay visible.
    expect(await told()).toEqual([undefined, 'Yes', all - 1])
    // Who fainted at noon and was fetched is marked absent too.
    const fainted = { S1001: { ...praise, Remark: 'Fainted at noon.' } }
    await teacher.call('dairyUpdateTeacher', { ...on(today()), arec: fainted })
    expect(parent.holds(StudentDays).find(each => each.sdate === today())?.teacher?.Remark).toBe('Fainted at noon.')
    // Takes the remark out again, as a block is replaced whole. Otherwise the remark alone would
    // keep the entry visible, and the last expectation would prove nothing about the corrected
    // attendance.
    await teacher.call('dairyUpdateTeacher', { ...on(today()), arec: { S1001: praise } })
    await take(true)
    expect(await told()).toEqual(['OnTime', 'Yes', all])
  })
})

test('two subjects of one name each have their own entry', async () => {
  const { subList = [] } = store.need(Classes, classId)
  const english = subList.find(each => each.subject === 'English')!
  // The same subject under another subId and category; subjectNames has to give the two different
  // names, and the diary keeps each entry under the name it was sent with.
  const twin = { ...english, subId: 'ENG-2', subjectCategory: 'Hobbies' }
  await store.change(() => void store.update(Classes, classId, { set: { subList: [...subList, twin] } }))
  const names = [...subjectNames([english, twin]).values()]
  const day = on('2021-03-03')
  for (const subject of names) await teacher.call('dairyUpdateSubject', { ...day, subject, arec: { S1001: lesson } })
  const [diary] = store.find(StudentDays, { studentId: ishaan, sdate: day.sdate })
  expect(subjectsIn(diary).map(([name]) => name)).toEqual(names)
  expect(new Set(names).size).toBe(2)
})
