/*
 * Runs the reports against a sample school and compares them with its records and with one
 * another. Most tests change the data first, through the store, the membership rolls or an office
 * call, then look for a row in the returned markup. `rowsOf`, `rowWith` and `totalOf` turn that
 * markup into texts to compare. All tests share one school, so they build on the state that
 * earlier ones leave, and several put their changes back.
 */
import { expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn, seatsFilled } from '../../contract/classes/stays.ts'
import { addDays, dateOf, formatDay, today } from '../../contract/days.ts'
import { CheckUps } from '../../contract/health/kinds.ts'
import { WaitingMessages } from '../../contract/messages/kinds.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { figuresOf } from '../setup/figures.ts'
import { sampleSchool } from '../testing.ts'

/**
 * Set up once for the whole file. A test that leaves a class changed changes it for those after
 * it.
 */
const { store, as, sentTo } = sampleSchool()
const school = 'GRN'
/**
 * Looks the class up afresh at each call, in the school's current year. A record taken before a
 * change is therefore still the old one, which the tests use to restore it.
 */
const classNamed = (name: string) => store.need(Classes, `GRN-${store.need(Schools, school).currYear}-${name}`)
const ishaan = 'GRN-S1001'

/** The cells of a report's rows, as texts. */
const rowsOf = (markup: string) =>
  [...markup.matchAll(/<tr>(.*?)<\/tr>/gs)].map(([, row]) =>
    [...row!.matchAll(/<t[dh][^>]*>(.*?)<\/t[dh]>/gs)].map(([, cell]) => cell!.replace(/<[^>]+>/g, '')),
  )
/**
 * The last cell of the row that starts with Total. Without such a row the result is NaN, which
 * equals no count.
 */
const totalOf = (markup: string) =>
  Number(
    rowsOf(markup)
      .find(([first]) => first === 'Total')
      ?.at(-1),
  )
/**
 * Compares whole cells, not parts of them: 5-A doesn't find a cell that reads 5-A with a year
 * behind it. No such row gives undefined, which tests use to show that a record is gone from a
 * report.
 */
const rowWith = (markup: string, cell: string) => rowsOf(markup).find(row => row.includes(cell))

// Each case gives the report, the kind of record, its id and the number shown for it, then the
// field to empty and the name under which the audit reports it.
test.each([
  ['stdstatus', 'Student', ishaan, 'S1001', 'address', 'Address'],
  ['empstatus', 'Teacher', 'GRN-E104', 'E104', 'mailID', 'Mail Id'],
] as const)('%s names a record until it is complete', async (method, cache, id, code, field, missing) => {
  const office = await as('principal')
  await store.change(() => store.update(cache, id, { unset: [field] }))
  // The last cell lists everything the record lacks, so an exact match also shows that nothing
  // else was missing.
  expect(rowWith(await office.call(method, { school }), code)?.at(-1)).toBe(missing)
  // The mail address serves as the postal address too, because the audit only asks whether there
  // is a value.
  await office.update(cache, id, { set: { [field]: 'a@greenvalley.example' } })
  expect(rowWith(await office.call(method, { school }), code)).toBeUndefined()
})

test('a class that has ended leaves the active summary and the audit, and stays in the whole one', async () => {
  const office = await as('principal')
  const { _id } = classNamed('Chess')
  // Without staff the group has something missing, and so a row in the audit that can disappear.
  // Only Staff is named, as the needs for a class teacher and terms are for main classes.
  await store.change(() => store.update(Classes, _id, { set: { classTeacher: [] } }))
  expect(rowWith(await office.call('clsstatus', { school }), 'Chess')?.at(-1)).toBe('Staff')
  await store.change(() => store.update(Classes, _id, { set: { status: false } }))
  expect(rowWith(await office.call('clsstatus', { school }), 'Chess')).toBeUndefined()
  expect(rowWith(await office.call('clssumm', { school, all: false }), 'Chess')).toBeUndefined()
  expect(rowWith(await office.call('clssumm', { school, all: true }), 'Chess')).toContain('Inactive')
})

// Follows one student through a planned move, its withdrawal and a return after a gap, comparing
// the counts at each step.
test('who changes section next week counts in the one of today, and the list of the other says from when', async () => {
  const office = await as('principal')
  const counts = async () => {
    const summary = await office.call('clssumm', { school, all: false })
    const bySex = await office.call('stdsumm', { school })
    // The two summaries must agree on how many students are there today, before and after each
    // change.
    for (const name of ['5-B', '5-A']) expect(rowWith(bySex, name)!.at(-1)).toBe(rowWith(summary, name)![6])
    // The seventh cell counts the students of today, the eighth those still to come.
    return ['5-B', '5-A'].map(name => rowWith(summary, name)!.slice(6, 8))
  }
  const [from, to] = [classNamed('5-B'), classNamed('5-A')]
  const before = await counts()
  // Seven days from today, whichever weekday that is.
  const monday = dateOf(addDays(today(), 7))
  const { studentID = '', studentName = '' } = presentIn(from).at(-1)!
  const move = { schoolID: school, idSelected: from._id, toClass: to._id, joinDate: monday, studentName: [studentID] }
  await office.call('stdMoveGroup', move)
  // Until the day of the move nothing changes in 5-B. In 5-A the count of today stays as well, and
  // one student is now to come.
  expect(await counts()).toEqual([before[0], [before[1]![0], '1']])
  const list = await office.call('clsStudentlist', { school, cls: to._id })
  // The report sets name and start day on two lines. `rowsOf` removes the tags without leaving a
  // space, so the texts touch.
  expect(rowWith(list, studentID)!.join()).toContain(`${studentName}from ${formatDay(monday)}`)
  const { rlist } = await office.call('repTabularStudent1Data', school)
  const { currClasses } = rlist!.find(each => each.studentID === studentID)!
  // Only the place that is still to begin carries a day.
  expect(currClasses).toBe(`5-B(${from.year}), 5-A(${to.year}) from ${formatDay(monday)}`)
  // Taking away the future place must leave the present one untouched, so both classes count as at
  // the start.
  await office.call('stdRemoveGroup', { idSelected: `GRN-${studentID}`, groupsName: to._id })
  expect(await counts()).toEqual(before)

  // Back after some days away.
  const entry = { schoolID: school, class1: from._id, studentID: [`GRN-${studentID}`], doj: monday }
  await office.call('removeStd', `GRN-${studentID}`, studentID, from._id, 'remove', school, 'change')
  await office.call('insertStudentToClass', entry)
  // Now the student has left 5-B and returns in a week: one fewer today, one to come. 5-A has no
  // part in it.
  expect(await counts()).toEqual([[`${Number(before[0]![0]) - 1}`, '1'], before[1]])
  // Puts back the list from before the move, for this check and the tests that follow.
  await office.update(Classes, from._id, { set: { studentList: from.studentList } })
  expect(await counts()).toEqual(before)
})

test('a class teacher who is yet to come is listed with the day, and counted from then on', async () => {
  const office = await as('principal')
  const { _id: cls, classTeacher = [] } = classNamed('5-B')
  const monday = dateOf(addDays(today(), 7))
  // Somebody not yet in the class, so that the row found below can only come from the new post.
  const next = store.first(Employees, { schoolID: school, _id: { $nin: classTeacher.map(each => each._id!) } })!
  const summary = async () => rowWith(await office.call('clssumm', { school, all: false }), '5-B')
  const before = await summary()
  await change(rolls => rolls.employ(cls, next, { headTeacher: 'Class-Teacher', doj: monday }))
  // The role and its start day form one text, which three reports must show alike: the class's
  // teachers, the table of classes and the summary of employees.
  const from = `Class-Teacher from ${formatDay(monday)}`
  expect(rowWith(await office.call('clsTeacherlist', { school, cls }), next.teacherID)).toContain(from)
  const { rlist = [] } = await office.call('repTabularClassTeachData', school)
  expect(rlist.map(each => each.classTeacher).join()).toContain(`${next.teacherName} (${from})`)
  expect(await office.call('empsumm', { school })).toContain(`: ${from}`)
  // A class teacher who starts next week must not show in the summary of today.
  expect(await summary()).toEqual(before)
  // Takes the future post out again, since later tests read 5-B too.
  await store.change(() => void store.update(Classes, cls, { set: { classTeacher } }))
})

test('a subject whose teacher has left the class has none', async () => {
  const office = await as('principal')
  // The second cell of the row in the audit's first table: how many active classes lack a teacher
  // for some subject.
  const missing = async () => Number(rowWith(await office.call('clsstatus', { school }), 'Subject Teachers')![1])
  const { _id, subList, classTeacher } = classNamed('5-B')
  const before = await missing()
  // The teacher is chosen from the subjects, so the class is sure to have a subject left with
  // nobody to teach it.
  await office.call('removeTeacher', subList!.find(each => each.teacherId)!.teacherId!, _id, school, 'remove')
  // The audit counts classes, so one more is expected however many subjects that teacher had.
  expect(await missing()).toBe(before + 1)
  await store.change(() => void store.update(Classes, _id, { set: { classTeacher } }))
})

test('summaries, lists and cards count the same students', async () => {
  const office = await as('principal')
  // Includes students who have left; the full table must hold them, while summary and cards must
  // not.
  const all = store.find(Students, { schoolID: school })
  const active = all.filter(each => each.status)
  const summary = await office.call('stdsumm', { school })
  expect(totalOf(summary)).toBe(active.length)
  expect(rowWith(summary, '5-A')?.at(-1)).toBe(String(seatsFilled(classNamed('5-A'))))
  // Picks the student rows by their first cell, an S with digits after it. Comparing sorted lists
  // also catches a student who is listed twice.
  const named = rowsOf(summary).flatMap(([first]) => first?.match(/^S\d+$/) ?? [])
  expect(named.sort()).toEqual(active.map(each => each.studentID).sort())
  expect((await office.call('repTabularStudent1Data', school)).rlist).toHaveLength(all.length)
  expect((await office.call('repTabularStudentLeftData', school)).rlist).toHaveLength(all.length - active.length)
  // Holds as long as no active student has places in two years, which would give a second card.
  expect((await office.call('getDataId', school, null)).stdList).toHaveLength(active.length)
  // One more than the students, for the row of headings.
  expect(rowsOf(await office.call('splStdsumm', { school }))).toHaveLength(1 + active.filter(s => s.splAbled).length)
  expect(await office.call('stdParentSameSumm', { school })).toContain('Trisha Reddy')
})

test('a row holds both contacts, and the main class apart from the groups', async () => {
  const { rlist = [] } = await (await as('principal')).call('repTabularStudent1Data', school)
  // The pattern is anchored at both ends, so a group or a second class in the main column would
  // fail it.
  expect(rlist.find(row => row.studentName === 'Diya Krishnan')).toMatchObject({
    name1: 'Mohan Krishnan',
    relationship2: 'Mother',
    currClasses: expect.stringMatching(/^2-A\(\d+\)$/),
    currClasses1: expect.stringContaining('Route1'),
  })
})

test('the health report has the latest check-up and the allergy noted before it, and what people wrote stays text', async () => {
  const { _id: cls } = classNamed('5-A')
  const checkUp = { schoolID: school, classId: cls, studentID: ishaan }
  // Two check-ups of today share the findings between them, and yesterday's holds older ones.
  // Yesterday's height of 99 must give way to 151, and its -1.5 for the right eye to today's 0.
  await store.change(() => {
    store.put(CheckUps, { ...checkUp, observationDate: dateOf(today()), hgt: 151, drnote: '<img src=x>' })
    store.put(CheckUps, { ...checkUp, observationDate: dateOf(today()), wgt: 41.5, visionR: 0 })
    store.put(CheckUps, {
      ...checkUp,
      observationDate: dateOf(addDays(today(), -1)),
      hgt: 99,
      visionL: 0.8,
      visionR: -1.5,
      aler: 'Peanuts',
    })
  })
  const row = rowWith(await (await as('principal')).call('clsStudentHealth', { school, cls }), 'S1001')
  // Neither check-up of today looked at the left eye, so yesterday's value is expected with its
  // day.
  const seenBefore = `0.8 (${formatDay(addDays(today(), -1))})`
  // The 0 shows that a measured zero isn't taken for missing. The note with a tag in it must
  // arrive escaped, as text.
  const told = ['151', '41.5', seenBefore, '0', '&lt;img src=x&gt;', expect.stringContaining('Peanuts')]
  // Looks for these cells anywhere in the row, so the order of the columns isn't checked here.
  expect(row).toEqual(expect.arrayContaining(told))
})

test('a published SMS goes to the phones of its readers, and is counted', async () => {
  const office = await as('principal')
  // Meant for the whole school, with both families and employees ticked.
  const message = { school, appr: school, msgFor: 'Admin', msgSchool: school, stdTeachMsg: ['Students', 'Teachers'] }
  // Stored directly as a waiting message, past the usual rules, so that the test can start at its
  // publication.
  await store.change(() =>
    store.withoutRules.put(WaitingMessages, { _id: 'rain', ...message, msgType: 'SMS', sms: 'No school.' }),
  )
  await office.call('addMessages', 'rain', undefined)
  // The list is sorted with the newest first, so its first row belongs to the message just
  // published.
  const [latest] = (await office.call('repTabularSMSData', school)).rlist!
  expect(latest).toMatchObject({ type: 'SMS', day1: dateOf(today()) })
  expect(latest!.count).toBeGreaterThan(1)
  // The count alone wouldn't show that anything went out, so the outbox is asked for a known
  // student's first contact.
  expect(sentTo(store.need(Students, ishaan).contact![0]!.mobileNo!)[0]?.body).toContain('No school.')
})

test('a teacher gets the lists of her own class only, and its students only where the school allows it', async () => {
  const teacher = await as('teacher')
  // True is the value that opens the list of students to teachers, whatever the name suggests.
  const allow = (optSklTeachNoInfo: boolean) =>
    store.change(() => store.update(Schools, school, { set: { optSklTeachNoInfo } }))
  const own = { school, cls: classNamed('5-A')._id }
  await allow(false)
  // Even her own class is refused while the school doesn't allow it. The list of teachers doesn't
  // depend on that setting.
  await expect(teacher.call('clsStudentlist', own)).rejects.toThrow()
  expect(await teacher.call('clsTeacherlist', own)).toContain('Asha Sundaram')
  await allow(true)
  expect(await teacher.call('clsStudentlist', own)).toContain('Ishaan Krishnan')
  // With the setting on, two limits remain: all classes together are for the management, and a
  // single class must be one of her own.
  for (const cls of ['ALL', classNamed('10-A')._id])
    await expect(teacher.call('clsStudentlist', { school, cls })).rejects.toThrow()
  // From here on the setting makes no difference: these three reports are for managers, and a
  // parent isn't staff.
  await expect(teacher.call('clsStudentHealth', own)).rejects.toThrow()
  await expect(teacher.call('repTabularStudent1Data', school)).rejects.toThrow()
  await expect(teacher.call('getDataIdTicket', school)).rejects.toThrow()
  await expect((await as('parent')).call('clsTeacherlist', own)).rejects.toThrow()
})

/**
 * Runs changes of membership within one change of the store. Tests further up can use it although
 * it is declared here, because their bodies run after the whole file has been evaluated.
 */
const change = (work: (rolls: Rolls) => unknown) => store.change(() => changeMembership(store, work))
const daysAgo = (days: number) => addDays(today(), -days)

test.each([
  ['3-A', 'stay'],
  ['10-A', 'have left the school'],
])('the closed %s counts those who were there to its end, who %s, and none who went before', async (name, others) => {
  const office = await as('principal')
  const { _id: cls } = classNamed(name)
  // The first student goes well before the end and must not be counted; the rest are there to the
  // end.
  const [gone, ...rest] = presentIn(classNamed(name))
  const count = rest.length
  // The class is closed last. In the second case the rest leave three days before, and must still
  // count as having been there to its end.
  await change(rolls => {
    rolls.leave(cls, gone!._id!, daysAgo(30))
    if (others !== 'stay') for (const { _id } of rest) rolls.leave(cls, _id!, daysAgo(3))
    rolls.change(cls, { status: false })
  })
  const { rlist = [] } = await office.call('repTabularClassStdData', school)
  // Class and section are separate fields in this row, so the name is put together to find it.
  const listed = rlist.find(row => `${row.class1}-${row.section}` === name)!.studentList!
  // Five reports work the number out in their own ways and must agree. Splitting at a comma and
  // space counts the students as long as no entry contains one itself, as a start day beside the
  // student's number would.
  expect({
    summary: Number(rowWith(await office.call('clssumm', { school, all: true }), name)![6]),
    listed: listed.split(', ').length,
    report: rowsOf(await office.call('clsStudentlist', { school, cls })).length - 1,
    dashboard: (await office.call('getGenderRatio', cls)).gender.total,
    map: (await office.call('mapcoordB', cls)).scnt2,
  }).toEqual({ summary: count, listed: count, report: count, dashboard: count, map: count })
})

test('while two years overlap their classes are told apart, the running one first', async () => {
  const office = await as('principal')
  const { year = '', currFilledSeat } = classNamed('5-A')
  const next = String(Number(year) + 1)
  // Will have a place in next year's class only, while `ishaan` is to have one in each year.
  const [newcomer] = presentIn(classNamed('4-A'))
  // The summary may have no row for students without a class, which then counts as zero.
  const unplaced = async () => Number(rowWith(await office.call('stdsumm', { school }), 'Not allocated')?.at(-1) ?? 0)
  const before = await unplaced()
  // Sets up the overlap: next year's 6-A and 5-A exist beside the running classes. The second 5-A
  // has the same name as the running one, so only the year can tell them apart.
  await change(rolls => {
    const main = { schoolID: school, typeOfClass: 'Main', validStDt: dateOf(today()) }
    const make = (class1: string) => rolls.create({ ...main, year: next, class1, section: 'A' })._id
    rolls.join(make('6'), store.need(Students, ishaan))
    rolls.leave(classNamed('4-A')._id, newcomer!._id!)
    rolls.join(make('5'), store.need(Students, newcomer!._id))
  })
  const summary = await office.call('stdsumm', { school })
  // A set, because a student with places in both years must be counted once in the line for main
  // classes.
  const inMainClasses = new Set(
    store
      .find(Classes, { schoolID: school, typeOfClass: 'Main', status: true })
      .flatMap(presentIn)
      .map(each => each._id),
  )
  const classSummary = await office.call('clssumm', { school, all: false })
  expect(rowWith(classSummary, 'Main')?.at(-1)).toBe(String(inMainClasses.size))
  // Next year's class is none yet.
  expect(rowWith(summary, '5-A')?.at(-1)).toBe(`${currFilledSeat}`)
  // The newcomer has left 4-A and next year's class doesn't count yet, so one more student is
  // without a place.
  expect(await unplaced()).toBe(before + 1)
  const { stdList, clsList } = await office.call('getDataId', school, null)
  const row = (await office.call('excelLoadData', { schoolID: school })).find(each => each['Student ID'] === 'S1001')
  expect(row!.Class).toBe(`5-A (${year}), 6-A (${next})`)
  const places = await office.call('excelLoadDataClsStd', { schoolID: school, all: true })
  // Leaving was entered without a day, and the last day is then expected to be yesterday.
  const left = { Class: '4', Section: 'A', 'Student ID': newcomer!.studentID, 'Last Day': addDays(today(), -1) }
  expect(places).toContainEqual(expect.objectContaining(left))
  // Each card is for one year.
  const cards = stdList.flatMap(card => (card.id === ishaan ? [card.classes] : []))
  // The first card may hold groups as well, the second has exactly the one class. Their order
  // shows that the running year comes first.
  expect(cards).toEqual([expect.arrayContaining([`5-A (${year})`]), [`6-A (${next})`]])
  expect(Object.keys(clsList)[1]).toContain(year)
  // The figures of the school must also name both classes called 5-A with their years.
  const { correctClass, errorClass } = figuresOf(store, store.need(Schools, school))
  expect([...correctClass, ...errorClass].map(each => each.class1)).toEqual(
    expect.arrayContaining([`5-A (${year})`, `5-A (${next})`]),
  )
})

test('who is only to come is counted neither by the summaries nor on the dashboard and the map', async () => {
  const office = await as('principal')
  const counts = async () => {
    const { activeStudentNos, activeTeacherNos } = figuresOf(store, store.need(Schools, school))
    const summaries = [await office.call('stdsumm', { school }), await office.call('empsumm', { school })]
    const { scnt2, tcnt2 } = await office.call('mapcoordB', school)
    // Three pairs of students and staff, from the dashboard, the summaries and the map, in the
    // same order so that they can be compared.
    return [[activeStudentNos, activeTeacherNos], summaries.map(totalOf), [scnt2, tcnt2]]
  }
  const before = await counts()
  // As texts, equal pairs fall together in the set; a size of one means that all three sources
  // agree.
  expect(new Set(before.map(String)).size).toBe(1)
  // Sixty days ahead, so that both count as still to come.
  const doj = dateOf(addDays(today(), 60))
  await store.change(() => {
    store.update(Students, ishaan, { set: { doj } })
    store.update('Teacher', 'GRN-E104', { set: { doj } })
  })
  // One student and one employee fewer in each pair, though both records are still active.
  expect(await counts()).toEqual(before.map(([students, staff]) => [students! - 1, staff! - 1]))
})

test('a parent whose access has ended isn’t the one whom lists name to be called', async () => {
  const office = await as('principal')
  const { _id, contact = [] } = store.need(Students, 'GRN-S1002')
  // Reads the first contact as the table of students gives it, not as the record holds it.
  const firstListed = async () =>
    (await office.call('repTabularStudent1Data', 'GRN'))!.rlist!.find(each => each.studentID === 'S1002')!.name1
  expect(await firstListed()).toBe(contact[0]!.name)
  // Only marks the access as ended. The contact stays in the record, so the change in the list
  // comes from how contacts are chosen.
  await office.update(Students, _id, { addToSet: { accessEnded: contact[0]!._id! } })
  // The second contact moves up into the first columns.
  expect(await firstListed()).toBe(contact[1]!.name)
})
