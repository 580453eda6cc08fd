/*
 * Plays the members of a sample school against the server's health records and checks what each of
 * them may write, read and hear of. Events pass from the teacher to the nurse, the doctor, the
 * office and the parents, while check-ups are shown to the family or hidden from it. Later tests
 * load sheets, move students between classes, follow an allergy into older events and let the
 * doctor leave. One store serves the whole run, so records and notices of one test are still there
 * in the next. That is why tests give records their own ids, count notices before a step, or first
 * clear away what would blur the result.
 */
import { describe, expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { holderOf, type MedicalEvent } from '../../contract/health/events.ts'
import { CheckUps, MedicalEvents } from '../../contract/health/kinds.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { sampleSchool } from '../testing.ts'

/**
 * Set up once and not before each test. The first entry of `sentTo` is read as the newest notice
 * throughout.
 */
const { store, as, sentTo, listsOf, classNamed } = sampleSchool()

/**
 * The default child is in a class of the sample teacher and belongs to the family of `parent`, so
 * most tests need no other.
 */
const pupil = (studentName = 'Ishaan Krishnan') => store.first(Students, { studentName })!
/**
 * Reads the store at each call, so it follows a student who has moved. A student can be in groups
 * too, hence the search for the main class.
 */
const classOf = (name?: string) => pupil(name).currClasses!.find(each => each.type === 'Main')!.classId!
/**
 * An active main class that isn't the teacher's. What is refused there is refused because of the
 * class, and not because the class is closed or of another type.
 */
const elsewhere = () =>
  store
    .find(Classes, { schoolID: 'GRN', typeOfClass: 'Main', status: true })
    .find(({ _id }) => !taught().includes(_id))!
const taught = () => listsOf('teacher').classtlistKey!
/**
 * Passed where the methods take a signer's details. They name the wrong person and a day in 1970,
 * so a right name in the stored record can only come from whoever is signed in.
 */
const claimed = ['user-principal', 'E1', 'Somebody Else', new Date(0)] as const
/**
 * Stops before the letter in which British and American spelling differ, and so matches both.
 */
const refused = /not authori/i

describe('medical events', () => {
  let count = 0
  // Goes through the teacher's own insert, so a refusal rejects this promise and a test can expect
  // it directly. `more` is spread last and may replace the class or the student.
  async function record(more: Partial<MedicalEvent> = {}) {
    const _id = `event${++count}`
    const whose = { schoolID: 'GRN', classId: classOf(), studentId: pupil()._id }
    await (await as('teacher')).insert(MedicalEvents, { _id, ...whose, shortDesc: 'Dizzy', ...more })
    return _id
  }
  // Looks into the store at each call, as every release changes whose turn it is.
  const held = (id: string) => holderOf(store.need(MedicalEvents, id))

  test('pass from hand to hand, and each writes only their own part in their turn', async () => {
    const [teacher, nurse, doctor, admin, parent] = [
      await as('teacher'),
      await as('nurse'),
      await as('doctor'),
      await as('principal'),
      await as('parent'),
    ]
    // Subscribes before the event exists. The release further down therefore has to reach a
    // subscription that is already open.
    parent.subscribe('infirmStd', 'GRN', pupil()._id)
    const id = await record({ needToSeeDr: true })
    const parentHasIt = () => parent.holds(MedicalEvents).some(each => each._id === id)
    // It is still the teacher's turn: the nurse can't finish what she hasn't received, and the
    // teacher can't jump to the parents by setting the flag.
    await expect(nurse.call('infirmSentByNurse', id, ...claimed)).rejects.toThrow('has not released')
    await expect(teacher.update(MedicalEvents, id, { set: { relToParent: true } })).rejects.toThrow(refused)

    await teacher.call('infirmSendNurse', id, ...claimed, false)
    expect(held(id)).toBe('nurse')
    // The list has to match as a whole: one notice, to the nurse whose turn it is, and none yet to
    // the doctor, the office or the parents.
    const waits = store.find(Notices, { 'about.id': id }).map(({ userId, data }) => [userId, data.post?.opens?.page])
    expect(waits).toEqual([['user-nurse', 'infirmary']])
    // The release ends the teacher's turn for good: no change, no removal, and no release in the
    // nurse's place.
    await expect(teacher.update(MedicalEvents, id, { set: { shortDesc: 'Late' } })).rejects.toThrow(refused)
    await expect(teacher.remove(MedicalEvents, id)).rejects.toThrow(refused)
    await expect(teacher.call('infirmSentByNurse', id, ...claimed)).rejects.toThrow(refused)
    // The office may not pass over the nurse either, and the message says in whose queue the event
    // is.
    await expect(admin.call('infirmSendToParent', id, ...claimed)).rejects.toThrow('nurse’s queue')
    // Her turn, but not her part: the report belongs to the doctor.
    await expect(nurse.update(MedicalEvents, id, { set: { drReport: 'Mine' } })).rejects.toThrow(refused)
    // `isDrAdvice` decides the next hand. With it the event goes on to the doctor; without it, as
    // a test below shows, straight to the office.
    await nurse.update(MedicalEvents, id, { set: { diagnosis: 'Low sugar', isDrAdvice: true } })
    await nurse.call('infirmSentByNurse', id, ...claimed)

    await expect(nurse.update(MedicalEvents, id, { set: { diagnosis: 'Late' } })).rejects.toThrow(refused)
    await doctor.update(MedicalEvents, id, { set: { drReport: 'Eat breakfast' } })
    await doctor.call('infirmSentByDr', id, ...claimed)
    await expect(doctor.update(MedicalEvents, id, { set: { drReport: 'Late' } })).rejects.toThrow(refused)
    // The office may add remarks in its turn, and that alone shows the parents nothing.
    await admin.update(MedicalEvents, id, { set: { remarks: 'Rang home' } })
    expect(parentHasIt()).toBe(false)

    await admin.call('infirmSendToParent', id, ...claimed)
    expect(parentHasIt()).toBe(true)
    // Each name is that of the person who was signed in for the step, although every call claimed
    // to be somebody else. The diagnosis is still the first one, so the late update left no trace.
    expect(store.get(MedicalEvents, id)).toMatchObject({
      studentName: 'Ishaan Krishnan',
      creationBy: 'Asha Sundaram',
      nurseName: 'Anjali Thomas',
      drName: 'Ravi Kulkarni',
      modiBy: 'Meenakshi Rao',
      diagnosis: 'Low sugar',
      relToParentDt: expect.any(Date),
    })
    expect(JSON.stringify(await sentTo('user-parent'))).toContain('new medical record for Ishaan')
  })

  // The first student's family has one person signed in, the second has none, and then the office
  // must learn that it has to ring. The second text breaks off after one character of the number,
  // which is enough for `toContain`.
  test.each([
    ['GRN-S1001', '1 person was notified.'],
    ['GRN-S1297', 'Nobody whom it concerns is signed in, so nobody was notified. Please call the family: 5'],
  ])('say of %s whom the release has reached', async (studentId, said) => {
    const id = await record({ studentId })
    await (await as('teacher')).call('infirmSendNurse', id, ...claimed)
    expect(await (await as('principal')).call('infirmSendToParent', id, ...claimed)).toContain(said)
  })

  test('skip nurse and doctor where nobody asks for them', async () => {
    const [teacher, nurse] = [await as('teacher'), await as('nurse')]
    // Two ways to the same end: `slight` asks for no nurse and is with the office as soon as the
    // teacher releases it, while `seen` goes through the nurse first.
    const [slight, seen] = [await record(), await record({ needToSeeDr: true })]
    for (const id of [slight, seen]) await teacher.call('infirmSendNurse', id, ...claimed)
    // Removes the field instead of setting it to false: an event that lacks it must also count as
    // one for which no doctor is wanted.
    await nurse.update(MedicalEvents, seen, { unset: ['isDrAdvice'] })
    await nurse.call('infirmSentByNurse', seen, ...claimed)
    expect([held(slight), held(seen)]).toEqual(['admin', 'admin'])
  })

  test('are taken back from the parents and sent back to the teacher, as if not released', async () => {
    const [admin, id] = [await as('principal'), await record()]
    await (await as('teacher')).call('infirmSendNurse', id, ...claimed)
    await admin.call('infirmSendToParent', id, ...claimed)
    // Makes sure that the date was there, or its absence at the end would prove nothing.
    expect(store.need(MedicalEvents, id)).toHaveProperty('relToParentDt')
    // Both flags go back in one update. The event must land with the teacher, lose its release
    // date and be withdrawn from the parents by a notice.
    await admin.update(MedicalEvents, id, { set: { relToParent: false, relByTeach: false } })
    expect(held(id)).toBe('teacher')
    expect(store.need(MedicalEvents, id).relToParentDt).toBeUndefined()
    expect(sentTo('user-parent')[0]!.body).toContain('has been taken back')
  })

  test('bear the name of whoever has written in the nurse’s place, and are told by the office’s form as by its button', async () => {
    const [admin, id] = [await as('principal'), await record({ needToSeeDr: true })]
    await (await as('teacher')).call('infirmSendNurse', id, ...claimed)
    // One save of the form does three things: it writes the nurse's part, ends her turn and
    // releases the event to the parents, without any of the methods behind the buttons.
    await admin.update(MedicalEvents, id, { set: { medGiven: 'Cetirizine 5 mg', relByNurse: true, relToParent: true } })
    expect(store.need(MedicalEvents, id)).toMatchObject({ nurseUId: 'user-principal', nurseName: expect.any(String) })
    // The parents hear of it just as they would after the button. Nothing about the event may be
    // left with the nurse, since her part is done.
    const told = store.find(Notices, { 'about.id': id }).map(each => each.userId)
    expect(told).toContain('user-parent')
    expect(told).not.toContain('user-nurse')
  })

  test('that the parents were told of are told again when they say something else, and when they are deleted', async () => {
    const [admin, id] = [await as('principal'), await record({ firstReport: 'Again at 18:00' })]
    const told = () => sentTo('user-parent')[0]!.body
    await (await as('teacher')).call('infirmSendNurse', id, ...claimed)
    await admin.call('infirmSendToParent', id, ...claimed)
    // Counted before the next update, because earlier tests have left notices for the same parent.
    const released = sentTo('user-parent').length
    // A flag of the way through the school is nothing that the parents were told, so the number of
    // notices must not grow. The changed report after it does bring one.
    await admin.update(MedicalEvents, id, { set: { relByNurse: true } })
    expect(sentTo('user-parent')).toHaveLength(released)
    await admin.update(MedicalEvents, id, { set: { firstReport: 'NOT again today' } })
    expect(told()).toContain('has been changed')
    // Deleting a released event has to reach the parents like a withdrawal, as they may still act
    // on what they read.
    await admin.remove(MedicalEvents, id)
    expect(told()).toContain('has been taken back')
  })

  test('are recorded only for the students of one’s own class, and unreleased', async () => {
    const { _id: classId, studentList } = elsewhere()
    const studentId = studentList![0]!._id
    // Here the teacher has no right to the class at all. In the next line the class is her own and
    // the right is there, but the student isn't on its list, hence the other message.
    await expect(record({ classId, studentId })).rejects.toThrow(refused)
    await expect(record({ studentId })).rejects.toThrow('not in this class')
    // A new event can't arrive already released, which would pass over everybody's turn.
    await expect(record({ relToParent: true })).rejects.toThrow(refused)
  })

  test.each(['parent2', 'student', 'driver', 'librarian', 'mini'])('are not for %s', async name => {
    // Tries single events, the check-ups of one student and the events of the whole school. What
    // the subscriptions answer is ignored: it counts only that the client ends up with no record.
    const other = await as(name)
    for (const { _id } of store.find(MedicalEvents, { studentId: pupil()._id }))
      other.subscribe('infirmone', 'GRN', _id)
    for (const { _id } of store.find(CheckUps, { studentID: pupil()._id })) other.subscribe('studentotherS', _id)
    other.subscribe('infirmSchool', 'GRN')
    expect([...other.holds(MedicalEvents), ...other.holds(CheckUps)]).toEqual([])
  })
})

describe('check-ups', () => {
  test('reach the family, and its charts, only while they are shown', async () => {
    const [teacher, parent] = [await as('teacher'), await as('parent')]
    const studentID = pupil()._id
    parent.subscribe('studentotherMed', studentID)
    // Counts how often the height stands in all that the parent can get. Splitting at the figure
    // gives one part more than there are finds, hence the minus one. An odd value like 199.5 won't
    // turn up by chance.
    const known = async () =>
      JSON.stringify([parent.holds(CheckUps), await parent.call('rep1', studentID)]).split('199.5').length - 1
    const whose = { schoolID: 'GRN', classId: classOf(), studentID, observationDate: dateOf(today()) }
    await expect(teacher.insert(CheckUps, { ...whose, hgt: 1700 })).rejects.toThrow('at most 220')
    // Asks to be shown at once, yet the parent finds nothing: only `showMedicalRec` opens a
    // check-up to the family.
    await teacher.insert(CheckUps, { _id: 'tall', ...whose, hgt: 199.5, showHide: true })
    expect(await known()).toBe(0)
    await expect(parent.call('showMedicalRec', 'tall', ...claimed, true)).rejects.toThrow(refused)
    expect(await teacher.call('showMedicalRec', 'tall', ...claimed, true)).toBe('1 person was notified.')
    expect(sentTo('user-parent')[0]!.body).toContain('new medical record')
    // Opening the notice must lead to this very check-up of this child, so both ids go with the
    // page.
    const news = store.first(Notices, { userId: 'user-parent', 'about.id': 'tall' })
    expect(news?.data.post?.opens).toEqual({ page: 'checkUp', student: studentID, record: 'tall' })
    // Once in the check-up that the parent holds and once in the height chart of `rep1`. After
    // hiding, both have to go, which gives 0 again.
    expect(await known()).toBe(2)
    // The check-up is visible now, so a changed note is news for the parents.
    await teacher.update(CheckUps, 'tall', { set: { drnote: 'See an eye doctor' } })
    expect(sentTo('user-parent')[0]!.body).toContain('has been changed')
    await teacher.call('showMedicalRec', 'tall', ...claimed, false)
    expect(await known()).toBe(0)
    expect(sentTo('user-parent')[0]!.body).toContain('has been taken back')
    await expect((await as('parent2')).call('rep1', studentID)).rejects.toThrow(refused)
  })

  test('of one day make one point of a chart', async () => {
    const doctor = await as('doctor')
    const whose = { schoolID: 'GRN', classId: classOf(), studentID: pupil()._id, observationDate: dateOf('2022-05-04') }
    // Three records of one day, each with one figure. The second has no left eye and must not wipe
    // out the 1.2 of the first.
    for (const finding of [{ visionL: 1.2 }, { visionR: 0.8 }, { hgt: 99 }])
      await doctor.insert(CheckUps, { ...whose, ...finding })
    const { htc, vtc } = await doctor.call('rep1', whose.studentID)
    // Keeps the name and the first point of each series. `rep1` sorts by day, so that point is the
    // oldest one, here 4 May 2022.
    expect([htc, vtc].map(chart => chart?.data.columns.map(column => column.slice(0, 2)))).toEqual([
      [
        ['x', '04-May-22'],
        ['Height (cm)', 99],
      ],
      [
        ['x', '04-May-22'],
        ['Vision (L)', 1.2],
        ['Vision (R)', 0.8],
      ],
    ])
  })

  test('of the nurse are for those to change who care for the whole school; a teacher changes the own ones', async () => {
    const [teacher, nurse, office] = [await as('teacher'), await as('nurse'), await as('principal')]
    const whose = { schoolID: 'GRN', classId: classOf(), studentID: pupil()._id, observationDate: dateOf(today()) }
    await nurse.insert(CheckUps, { ...whose, _id: 'by nurse', drnote: 'Should drink more water' })
    await teacher.insert(CheckUps, { ...whose, _id: 'by teacher', hgt: 140 })
    // The same change is tried by everyone, so only the person and the author of the check-up make
    // the difference.
    const wording = { set: { drnote: 'Nothing is wrong' } }
    await expect(teacher.update(CheckUps, 'by nurse', wording)).rejects.toThrow(refused)
    await expect(teacher.remove(CheckUps, 'by nurse')).rejects.toThrow(refused)
    await teacher.update(CheckUps, 'by teacher', wording)
    await teacher.remove(CheckUps, 'by teacher')
    await office.update(CheckUps, 'by nurse', wording)
    await office.remove(CheckUps, 'by nurse')
  })

  test.each([
    ['nurse', true],
    ['librarian', false],
  ])('of any class are listed to the %s: %s', async (person, isListed) => {
    // A class outside the sample teacher's, because the nurse has to get the list by her care for
    // the whole school and not by a class of her own.
    const [{ _id, studentList }, reader] = [elsewhere(), await as(person)]
    const whose = { schoolID: 'GRN', classId: _id, studentID: studentList![0]!._id, observationDate: dateOf(today()) }
    await (await as('doctor')).insert(CheckUps, { ...whose, hgt: 130 })
    // `subscribe` answers whether it was granted. Both the class and its check-ups are asked for,
    // as the list of names is needed to make use of the records.
    const asked = [reader.subscribe('classesone', _id), reader.subscribe('clsstudentother', _id, 'MedicalDiary')]
    expect(asked).toEqual([isListed, isListed])
    expect(reader.holds(CheckUps).length > 0).toBe(isListed)
    // Gathers the field names that occur in any line of the class. The nurse gets enough to find a
    // child and no other detail; the librarian holds no class, so the list stays empty.
    const lines = reader.holds(Classes).find(each => each._id === _id)?.studentList ?? []
    expect([...new Set(lines.flatMap(Object.keys))].sort()).toEqual(
      isListed ? ['rollNo', 'studentID', 'studentName'] : [],
    )
  })

  test('are not for a driver to write of his passengers', async () => {
    // A route is kept among the classes and has a student list too. The passenger is therefore
    // truly on the list, and the refusal must come from the driver's role.
    const route = store.need(Classes, store.first(RoleRecords, { userId: 'user-driver' })!.driverOf!)
    const whose = { schoolID: 'GRN', classId: route._id, studentID: route.studentList![0]!._id }
    const written = (await as('driver')).insert(CheckUps, { ...whose, observationDate: dateOf(today()), hgt: 150 })
    await expect(written).rejects.toThrow(refused)
  })

  test('load from a sheet, which overwrites what it says of the same day and names the rows that it refuses', async () => {
    const teacher = await as('teacher')
    const { studentID, _id } = pupil()
    // The columns are student number, class, day, height and weight. Rows 1 and 2 are good, with
    // the day written in two ways and the class left out once. Row 3 has a height that is no
    // number, row 4 an unknown student, row 5 a student of another class. The last row is blank
    // and counts neither as loaded nor as refused, which gives 2 and [3, 4, 5].
    const data = [
      [studentID, classOf(), '2020-03-02', '120', '25'],
      [studentID, '', '04/03/2020', '121', ''],
      [studentID, '', '2020-03-03', 'tall'],
      ['nobody', '', '2020-03-02'],
      [elsewhere().studentList![0]!.studentID!, '', '2020-03-02'],
      ['', '', ''],
    ]
    const outcome = await teacher.call('loadmedi', { schl: 'GRN', dtype: 'Medical', data })
    expect([outcome.loaded, outcome.refused.map(each => each.row)]).toEqual([2, [3, 4, 5]])
    // The sheet's days are all in 2020, so this leaves out the check-ups that other tests or the
    // sample made for the same child.
    const loaded = store.find(CheckUps, { studentID: _id }).filter(each => each.observationDate < dateOf('2021-01-01'))
    // Text from the cells has become numbers, and an empty weight stays undefined instead of
    // turning into 0.
    expect(loaded.map(({ hgt, wgt, stdId }) => [hgt, wgt, stdId])).toEqual([
      [120, 25, studentID],
      [121, undefined, studentID],
    ])
  })
})

test('the nurse’s sheet doesn’t go to a teacher who has put the child into her own class too', async () => {
  const own = classNamed('8')
  const { _id, studentID } = presentIn(own)[0]!
  const office = await as('principal')
  // The student leaves the own class and comes back only after the teacher's insert. The teacher's
  // class is then the one joined earlier, and must still not be taken for the student's own.
  await office.call('stdRemoveGroup', { idSelected: _id!, groupsName: own._id })
  await (await as('teacher')).call('insertStudentToClass', { schoolID: 'GRN', class1: classOf(), studentID: [_id!] })
  await office.call('stdAddGroup', { idSelected: _id!, groupsName: own._id })
  // Gives neither class nor day, so the server has to work out the class by itself.
  await (await as('nurse')).call('loadmedi', { schl: 'GRN', dtype: 'Medical', data: [[studentID!, '', '', '187']] })
  expect(store.find(CheckUps, { studentID: _id, hgt: 187 })).toMatchObject([{ classId: own._id }])
})

test('a sheet that is loaded again after the student has moved changes the same check-up', async () => {
  const [nurse, { _id, studentID }] = [await as('nurse'), pupil('Zoya Sheikh')]
  const [day, former] = [addDays(today(), -1), elsewhere()._id]
  // Without `cls` the cell is empty and the server picks the class, which is the case that could
  // miss a check-up kept under the former class.
  const load = (height: string, cls = '') =>
    nurse.call('loadmedi', { schl: 'GRN', dtype: 'Medical', data: [[studentID, cls, day, height]] })
  await load('131')
  const [known] = store.find(CheckUps, { studentID: _id, hgt: 131 })
  // Written straight into the store, past all rights, to make the check-up look as if it was
  // recorded before the move.
  await store.change(() => store.update(CheckUps, known!._id, { set: { classId: former } }))
  await load('132')
  await load('133', former)
  // Three loads, one record: 131 was created, 132 found it although the class differs, and 133
  // found it by naming the former class. A second entry here would mean that the move had split
  // the day in two.
  const ofDay = store.find(CheckUps, { studentID: _id, observationDate: dateOf(day) })
  expect(ofDay.map(({ hgt, classId }) => [hgt, classId])).toEqual([[133, former]])
})

test('of a student who has moved, the former class records only what it saw in its time', async () => {
  const [teacher, classId] = [await as('teacher'), classOf('Zoya Sheikh')]
  const { _id } = pupil('Zoya Sheikh')
  // Ends the student's stay today but keeps the line in the list, because the days before still
  // belong to this class.
  const studentList = store
    .need(Classes, classId)
    .studentList!.map(line => (line._id === _id ? { ...line, dol: dateOf(today()) } : line))
  await (await as('principal')).update('Classyear', classId, { set: { studentList } })
  const examine = (day: string) =>
    teacher.insert(CheckUps, { schoolID: 'GRN', classId, studentID: _id, observationDate: dateOf(day) })
  // Yesterday lies within the stay and is accepted. Today, the day in `dol` itself, is already
  // outside, and so is an event that names no day.
  await examine(addDays(today(), -1))
  await expect(examine(today())).rejects.toThrow('not in this class')
  await expect(teacher.insert(MedicalEvents, { schoolID: 'GRN', classId, studentId: _id })).rejects.toThrow(
    'not in this class',
  )
})

test('an allergy that a check-up found is known wherever somebody asks, in the events before it too', async () => {
  const [teacher, nurse, parent, principal] = [
    await as('teacher'),
    await as('nurse'),
    await as('parent'),
    await as('principal'),
  ]
  const { _id: studentID } = pupil()
  // Clears the student's own entry, and the next line all check-ups. Otherwise an allergy from the
  // sample could make the later expectations true or false for the wrong reason.
  await store.change(() => store.update(Students, studentID, { set: { splAbled: false }, unset: ['allergies'] }))
  for (const { _id } of store.find(CheckUps, { studentID })) await store.change(() => store.remove(CheckUps, _id))
  const whose = { schoolID: 'GRN', classId: classOf() }
  await teacher.insert(MedicalEvents, {
    _id: 'rash',
    ...whose,
    studentId: studentID,
    shortDesc: 'Rash',
    needToSeeDr: true,
  })
  await teacher.call('infirmSendNurse', 'rash', ...claimed, false)
  // Sets the flag directly, so that nurse and parent can both hold the event without the turns in
  // between.
  await store.change(() => store.update(MedicalEvents, 'rash', { set: { relToParent: true } }))
  nurse.subscribe('infirmSchool', 'GRN')
  parent.subscribe('infirmStd', 'GRN', studentID)
  // What the event says of the child's needs, first as the nurse holds it and then as the parent
  // does. The event itself isn't touched again, so any change comes from the check-ups.
  const told = () => [nurse, parent].map(one => one.holds(MedicalEvents).find(each => each._id === 'rash')?.specialNeed)
  const reports = async () =>
    (
      await Promise.all([
        principal.call('splStdsumm', { school: 'GRN' }),
        principal.call('clsStudentHealth', { school: 'GRN', cls: whose.classId }),
      ])
    ).map(report => report.includes('Codeine'))
  // The family isn't told that there is nothing: it sees only what it was shown.
  expect([told(), await reports()]).toEqual([
    ['None', undefined],
    [false, false],
  ])

  // The first argument becomes the id of the check-up and not its date. The date is yesterday
  // unless `more` brings another one.
  const examine = (day: string, more: object) =>
    nurse.insert(CheckUps, { ...whose, studentID, observationDate: dateOf(addDays(today(), -1)), ...more, _id: day })
  await examine('found', { aler: 'Allergy: Codeine' })
  // A newer check-up that is silent about allergies must not hide the older finding.
  await examine('weighed', { observationDate: dateOf(today()), wgt: 30 })
  // The nurse and both reports know of it at once; the parent doesn't, as the check-up hasn't been
  // shown to the family.
  expect([told(), await reports()]).toEqual([
    ['Allergy: Codeine', undefined],
    [true, true],
  ])
  await nurse.call('showMedicalRec', 'found', ...claimed, true)
  expect(told()).toEqual(['Allergy: Codeine', 'Allergy: Codeine'])
  // Who looked for something else has found nothing, and that ends nothing.
  await nurse.update(CheckUps, 'weighed', { set: { aler: 'None' } })
  expect([told()[0], await reports()]).toEqual(['Allergy: Codeine', [true, true]])
  // Correcting the very check-up that found the allergy does end it, unlike the "None" in the
  // other one.
  await nurse.update(CheckUps, 'found', { set: { aler: 'No known allergies' } })
  expect([told()[0], await reports()]).toEqual(['None', [false, false]])
})

test('what waits for the only doctor waits for the administrators, once the doctor has left', async () => {
  const [teacher, office] = [await as('teacher'), await as('principal')]
  const whose = { schoolID: 'GRN', classId: classOf(), studentId: pupil()._id }
  await teacher.insert(MedicalEvents, { ...whose, _id: 'queued', shortDesc: 'Dizzy' })
  const withDoctor = { relByTeach: true, relByNurse: true, isDrAdvice: true }
  // Puts the event into the doctor's hands without the nurse's turn, so no notice of an ordinary
  // release can be mistaken for the one expected below.
  await store.change(() => store.update(MedicalEvents, 'queued', { set: withDoctor }))
  const told = () => store.find(Notices, { userId: 'user-principal', 'about.id': 'queued' })
  // As long as there is a doctor, the office has nothing to hear.
  expect(told()).toEqual([])
  // `removeEmp` wants the id of the employee, which the role record carries, and not the user id.
  const doctor = store.first(RoleRecords, { userId: 'user-doctor' })!.alist!.addInfo!.empIdf!
  // With yesterday as the last day the doctor is gone as of today, and the waiting event must
  // raise exactly one notice for the principal.
  await office.call('removeEmp', { idSelected: doctor, lastDate: dateOf(addDays(today(), -1)) })
  expect(told()).toMatchObject([{ data: { post: { opens: { page: 'medicalEvents' } } } }])
})
