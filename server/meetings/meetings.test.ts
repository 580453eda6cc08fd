/*
 * Tries feedback campaigns, parent-teacher meetings and meetings of two on a sample school, in the
 * way its users reach them: by inserts, updates, calls and subscriptions of a signed-in person.
 * Where a test needs a state that users can't make directly, it changes the store itself. The
 * tests share one store that isn't reset between them, so they give their records ids of their
 * own, and a later test sees what an earlier one has left. Many of them check both sides: what one
 * person may do or read, and that another may not.
 */
import { describe, expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, momentOn, today } from '../../contract/days.ts'
import {
  FeedbackAnswers,
  FeedbackRounds,
  FeedbackStatuses,
  PtmAttendances,
  Ptms,
  StaffMeetings,
  StudentMeetings,
  TeacherAnswers,
} from '../../contract/meetings/kinds.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { features } from '../features.ts'
import { leaveSchool } from '../people/leaving.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, student, employee } = sampleSchool()

/**
 * These are functions so that each use reads the record as it stands then; the tests change
 * students and classes on the way.
 */
const classId = () => store.need(FeedbackRounds, 'GRN-feedback-1').classId
const ishaan = () => student('Ishaan Krishnan')
const kabir = () => student('Kabir Anand')
const asha = () => employee('Asha Sundaram')
/**
 * Open from today to the third day from now, so neither the start nor the end stands in the way of
 * a launch or an entry.
 */
const days = { startDate: dateOf(today()), endDate: dateOf(addDays(today(), 3)) }
const tomorrow = momentOn(addDays(today(), 1), '15:00')

describe('feedback', () => {
  // The code serves as id too. `stdParent` is the only flag set, so a launch waits for one kind of
  // answer for each student.
  const campaign = (code: string) => ({ _id: code, code, desc: 'Asked', classId: classId(), ...days, stdParent: true })
  // A valid answer by the parent about the parent's own child. The tests of refusals spoil one
  // thing in it at a time.
  const answer = (feedbackRef: string) => ({
    feedbackRef,
    form: 'fstdParent',
    studentId: ishaan().studentID,
    question1: 'Agree',
  })
  const given = (feedbackRef: string) => store.find(FeedbackStatuses, { feedbackRef, feedback: true })

  test('an answer is kept with its campaign, student and kind, outlasts hiding, and goes with the campaign', async () => {
    const [teacher, parent] = [await as('teacher'), await as('parent')]
    // The `launch` sent along must not count: the parent is still refused after this. `ptmins`
    // turns the flag over, so if it had been kept, the call below would hide the campaign instead
    // of launching it.
    await teacher.insert(FeedbackRounds, { ...campaign('one'), launch: true })
    await expect(parent.insert(FeedbackAnswers, answer('one'))).rejects.toThrow()
    await teacher.call('ptmins', 'one')
    // One flag is set, so there are exactly as many statuses as students on the class list.
    expect(store.count(FeedbackStatuses, { feedbackRef: 'one' })).toBe(
      store.need(Classes, classId()).studentList!.length,
    )
    await parent.insert(FeedbackAnswers, answer('one'))
    // The campaign doesn't wait for this kind. It needs no flag, because the teacher runs the
    // class, and its status arises only with the answer.
    await teacher.insert(TeacherAnswers, { ...answer('one'), form: 'teacherFeedback' })
    // Hides the campaign and launches it again. The second launch clears and remakes the waiting
    // statuses, so the two given ones below show that it spares them.
    await teacher.call('ptmins', 'one')
    await teacher.call('ptmins', 'one')
    expect(
      given('one')
        .map(each => each.subType)
        .sort(),
    ).toEqual(['ParentStudent', 'TeacherStudent'])
    // The kind and the author weren't sent with the answer; the stamp of the rules has added them.
    expect(store.find(FeedbackAnswers, { feedbackRef: 'one' })).toMatchObject([
      { subType: 'ParentStudent', studentId: ishaan().studentID, creationId: 'user-parent' },
    ])
    parent.subscribe('clsptmdetail', 'one', 'GRN', null)
    // The publication asks for statuses as well, but the rules let only staff read those, so the
    // parent is left with the campaign itself.
    expect([parent.holds(FeedbackRounds).length, parent.holds('Feedback')]).toEqual([1, []])

    // Deleting works although answers exist, and has to clear the three kinds that refer to the
    // campaign.
    await teacher.remove(FeedbackRounds, 'one')
    for (const kind of [FeedbackStatuses, FeedbackAnswers, TeacherAnswers])
      expect(store.count(kind, { feedbackRef: 'one' })).toBe(0)
  })

  // Each case is laid over the valid answer and meant to fail for one reason. The first uses a
  // form that the sample campaign does ask parents for, so that only the child is wrong; the
  // second has the right child but a form that isn't asked for.
  test.each([
    ['for another’s child', () => ({ form: 'fsklParent', studentId: kabir().studentID })],
    ['that the campaign doesn’t ask for', () => ({ form: 'fstdParent' })],
    ['of another role', () => ({ form: 'fstdSelf' })],
    ['of the status grid', () => ({ form: 'parentSchoolFeedback', question6: 'Monthly' })],
    ['without its first question', () => ({ form: 'fsklParent', question1: undefined, question2: 'Agree' })],
  ])('a parent’s answer %s is refused', async (_, otherwise) => {
    // The sample campaign may have given statuses already, so the list is compared with its
    // earlier self and not with an empty one.
    const [parent, before] = [await as('parent'), given('GRN-feedback-1')]
    await expect(parent.insert(FeedbackAnswers, { ...answer('GRN-feedback-1'), ...otherwise() })).rejects.toThrow()
    expect(given('GRN-feedback-1')).toEqual(before)
  })

  // The two cases meet the two checks in `ptmins`: no flag is set in the first, and the end date
  // lies in the past in the second.
  test.each([
    ['that asks nobody', { code: 'nobody', stdParent: false }, 'Nobody may give feedback'],
    [
      'that is over',
      { code: 'late', startDate: dateOf('2025-01-07'), endDate: dateOf('2025-01-08') },
      'The end date has passed',
    ],
  ])('a campaign %s is not launched', async (_, otherwise, why) => {
    const teacher = await as('teacher')
    // `campaign('')` would leave the id empty; the case brings the code, and the id is taken from
    // it.
    await teacher.insert(FeedbackRounds, { ...campaign(''), ...otherwise, _id: otherwise.code })
    await expect(teacher.call('ptmins', otherwise.code)).rejects.toThrow(why)
  })

  test('a code is taken within its class only, and no campaign ends before it starts', async () => {
    const principal = await as('principal')
    // The sample already has a campaign with this code in this class. The same code then passes
    // for the parallel class, whose id differs in its last letter.
    await expect(principal.insert(FeedbackRounds, campaign('term2'))).rejects.toThrow('Code already exists!')
    await principal.insert(FeedbackRounds, { ...campaign('term2'), classId: classId().replace(/A$/, 'B') })
    // Only the end is sent. The refusal shows that the period is checked on the whole changed
    // record, with the start that was stored before.
    const change = { set: { endDate: dateOf('2001-01-01') } }
    await expect(principal.update(FeedbackRounds, 'term2', change)).rejects.toThrow('End Date')
  })
})

describe('a parent-teacher meeting', () => {
  test('is prepared twice without loss, filled only while shown, and reported from its records', async () => {
    const [principal, teacher, parent] = [await as('principal'), await as('teacher'), await as('parent')]
    // A group of the year after that of the class. The child joins it, yet the prepared record
    // must not list it among the other groups.
    const year = String(Number(store.need(Classes, classId()).year) + 1)
    await store.change(() =>
      changeMembership(store, rolls => {
        rolls.join(rolls.create({ schoolID: 'GRN', year, class1: 'Route1', typeOfClass: 'BusRoute' })._id, ishaan())
      }),
    )
    await principal.insert(Ptms, { _id: 'open-day', desc: 'Open day', ...days })
    await principal.call('prepareSklPtm', 'open-day')
    const { _id, otherGroupsID } = store.first(PtmAttendances, { pId: 'open-day', stdID: ishaan()._id })!
    expect(otherGroupsID).not.toContain(year)
    const teach = [{ teacherID: asha().teacherID, remark: 'Reads well' }]
    // Kept as a function because it is tried twice: refused while the meeting is hidden, accepted
    // once it is shown.
    const record = () =>
      teacher.update(PtmAttendances, _id, { set: { ptcAttend: true, whoAttend: ['Father', 'Mother'], teach } })
    // Subscribed before the meeting is shown and not again later, so the records counted further
    // down have arrived through this same live subscription.
    teacher.subscribe('ptmSchoolListOne', 'open-day')
    expect(teacher.holds(PtmAttendances)).toEqual([])
    await expect(record()).rejects.toThrow()
    await principal.call('showSklPtm', 'open-day', '', '', '', new Date(), true)
    // An entry of only meeting and class is how the history tells of a missed meeting. This one
    // still runs, so it can't have been missed yet.
    expect(await parent.call('ptmStdDet', 'GRN', ishaan()._id)).not.toContainEqual({ ptm: 'Open day', cls: '5 A' })
    await record()
    // The second preparation comes after the visit was recorded. The report and the history below
    // would lose the visit and the remark if it wrote the records afresh.
    await principal.call('prepareSklPtm', 'open-day')

    const students = store.count(Students, { schoolID: 'GRN', status: true })
    expect(teacher.holds(PtmAttendances)).toHaveLength(students)
    const report = await principal.call('ptmrep', 'open-day')
    // One student came, so the second number is 1 and the fourth is the rest. The last is the one
    // remark; the seventh, for guardians, stays 0 as only the parents came.
    expect(report.col2).toEqual([students, 1, 0, students - 1, 1, 1, 0, 1, 0, 0, 0, 1])
    expect(report.teachc).toEqual([
      { teacherName: 'Asha Sundaram', cls: [{ cls: '5 A', remark: ['Ishaan Krishnan: Reads well'] }] },
    ])
    const history = await parent.call('ptmStdDet', 'GRN', ishaan()._id)
    expect(history[0]).toMatchObject({
      ptm: 'Open day',
      attendedBy: 'Father, Mother',
      updby: 'Asha Sundaram',
      aremark: teach,
    })
    // The history can be asked for by the student's number as well as by the record's id, with the
    // same result.
    expect(await principal.call('ptmStdDet', 'GRN', ishaan().studentID)).toEqual(history)
    await expect(parent.call('ptmStdDet', 'GRN', kabir()._id)).rejects.toThrow()
    // Deleting the meeting must not take from the family what was noted there, so the history is
    // compared with the one read before.
    await principal.remove(Ptms, 'open-day')
    expect(await parent.call('ptmStdDet', 'GRN', ishaan()._id)).toEqual(history)
  })

  test('is shown to the staff once it is prepared', async () => {
    const principal = await as('principal')
    await principal.insert(Ptms, { _id: 'bare', desc: 'Bare', ...days })
    // Called before and after the preparation, with the same arguments, so that nothing but the
    // prepared records can make the difference.
    const show = () => principal.call('showSklPtm', 'bare', '', '', '', new Date(), true)
    await expect(show()).rejects.toThrow('Press “Prepare” first')
    await principal.call('prepareSklPtm', 'bare')
    await show()
  })

  // The first three fields each count as a visit on their own, without `ptcAttend`. `whoApp`
  // doesn't.
  test.each([
    [{ whoAttend: ['Mother' as const] }, true],
    [{ reportTime: new Date() }, true],
    [{ guardian: 'Uncle Ramesh' }, true],
    [{ whoApp: ['Mother' as const] }, false],
  ])(
    'was attended by whoever is noted as having come, and by nobody of whom there is a remark alone: %j',
    async (noted, came) => {
      const [principal, teacher, parent] = [await as('principal'), await as('teacher'), await as('parent')]
      // Named after the field of the case, so that each case has a meeting of its own in the
      // shared store.
      const pId = `noted-${Object.keys(noted)}`
      await principal.insert(Ptms, { _id: pId, desc: pId, ...days })
      await principal.call('prepareSklPtm', pId)
      await principal.call('showSklPtm', pId, '', '', '', new Date(), true)
      const remark = { teacherID: asha().teacherID!, remark: 'Please call me' }
      // A record's id is that of the meeting followed by the student's number. The remark goes in
      // with every case, so the last one has a remark and no visit.
      await teacher.update(PtmAttendances, `${pId}-${ishaan().studentID}`, { set: { ...noted, teach: [remark] } })
      const history = (await parent.call('ptmStdDet', 'GRN', ishaan()._id)).filter(each => each.ptm === pId)
      expect(history).toMatchObject(came ? [{ ptmattend: true, aremark: [remark] }] : [])
      const { col2 } = await principal.call('ptmrep', pId)
      // Attended, a number that stays 0 throughout, guardians, remarks. The guardian's case gives
      // 1, 0, 1, 1 and that of `whoApp` 0, 0, 0, 1: the remark is counted though nobody came.
      expect([col2[1], col2[2], col2[6], col2[11]]).toEqual([came ? 1 : 0, 0, 'guardian' in noted ? 1 : 0, 1])
    },
  )

  test('that is over was missed only if it was held for the class, and only by who was at the school then', async () => {
    const [principal, parent] = [await as('principal'), await as('parent')]
    const then = dateOf(addDays(today(), -3))
    await principal.insert(Ptms, { _id: 'over', desc: 'Over', startDate: then, endDate: then })
    await principal.call('prepareSklPtm', 'over')
    const told = async () => (await parent.call('ptmStdDet', 'GRN', ishaan()._id)).filter(each => each.ptm === 'Over')
    // A visit in another class doesn't show that the meeting was held for the child's own, so the
    // family is told of nothing missed. Only the visit of a classmate, noted next, makes it a
    // missed one.
    const { studentID } = store.first(Students, { 'currClasses.cls': '8-A' })!
    await principal.update(PtmAttendances, `over-${studentID}`, { set: { ptcAttend: true } })
    expect(await told()).toEqual([])
    await principal.update(PtmAttendances, `over-${kabir().studentID}`, { set: { ptcAttend: true } })
    expect(await told()).toEqual([{ ptm: 'Over', cls: '5 A' }])

    // Taken before the roll changes. Preparing the meeting again must give the same report, though
    // one student has joined the school and another has left a class in the meantime.
    const before = await principal.call('ptmrep', 'over')
    const { _id, currClasses } = store.first(Students, { 'currClasses.cls': '3-A' })!
    await store.change(() => {
      // A copy of a classmate with ids of its own and a first day of today, which is three days
      // after the meeting.
      const fresh = { _id: 'GRN-NEW', studentID: 'NEW', admissionNo: 'NEW', studentName: 'New', doj: dateOf(today()) }
      store.put(Students, { ...kabir(), ...fresh })
      changeMembership(store, rolls => rolls.leave(currClasses![0]!.classId!, _id))
    })
    await principal.call('prepareSklPtm', 'over')
    expect(await principal.call('ptmrep', 'over')).toEqual(before)
  })

  test('expects who has come since it was prepared, and a campaign who has joined the class', async () => {
    const [principal, teacher] = [await as('principal'), await as('teacher')]
    await principal.insert(Ptms, { _id: 'soon', desc: 'Soon', ...days })
    await principal.call('prepareSklPtm', 'soon')
    const { classId } = store.need(FeedbackRounds, 'GRN-feedback-1')
    await teacher.insert(FeedbackRounds, { _id: 'new', code: 'new', desc: 'New', classId, ...days, stdParent: true })
    await teacher.call('ptmins', 'new')
    await store.change(() => {
      // The copied classes are emptied, so the newcomer gets into the class by the join below, as
      // a real one would.
      const fresh = { _id: 'GRN-LATE', studentID: 'LATE', admissionNo: 'LATE', studentName: 'Late', currClasses: [] }
      const late = store.put(Students, { ...kabir(), ...fresh })
      changeMembership(store, rolls => rolls.join(classId, late))
    })
    // Nothing is prepared or launched again by hand: the daily work of the features has to bring
    // in the newcomer for both the meeting and the campaign.
    await store.change(() => {
      for (const { daily } of features) daily?.(store)
    })
    expect(store.get(PtmAttendances, 'soon-LATE')).toMatchObject({ studentName: 'Late', mainClassID: classId })
    // One kind is asked for, so one student adds one status.
    expect(store.find(FeedbackStatuses, { feedbackRef: 'new', studentId: 'LATE' })).toHaveLength(1)
  })

  test('that is prepared again drops who has left, unless a visit was recorded', async () => {
    const principal = await as('principal')
    const leavers = store.find(Students, { 'currClasses.cls': '2-A' }).slice(0, 2)
    const visits = leavers.map(each => `again-${each.studentID}`)
    await principal.insert(Ptms, { _id: 'again', desc: 'Again', ...days })
    await principal.call('prepareSklPtm', 'again')
    // Only the first of the two has a visit on record. After both have left, that record stays and
    // the other goes.
    await principal.update(PtmAttendances, visits[0]!, { set: { ptcAttend: true } })
    await store.change(() => {
      for (const each of leavers) leaveSchool(store, each)
    })
    await principal.call('prepareSklPtm', 'again')
    expect(visits.map(id => !!store.get(PtmAttendances, id))).toEqual([true, false])
  })

  // The sample's meeting was not made by this test's own calls, so this shows that its data too is
  // in the form that outlasts a deletion.
  test('of the sample leaves its remarks with the children too when it is deleted', async () => {
    const [principal, parent] = [await as('principal'), await as('parent')]
    const history = () => parent.call('ptmStdDet', 'GRN', ishaan()._id)
    const before = await history()
    expect(before).toContainEqual(expect.objectContaining({ ptm: store.need(Ptms, 'GRN-ptm-1').desc, ptmattend: true }))
    await principal.remove(Ptms, 'GRN-ptm-1')
    expect(await history()).toEqual(before)
  })

  test('tells the families’ numbers only to those who may know them', async () => {
    const contactFor = async (person: string) => {
      const reader = await as(person)
      reader.subscribe('ptmSchoolUpdAns', `GRN-ptm-2-${ishaan().studentID}`)
      // The record itself has to arrive for the driver too, or reading its field would throw. So
      // `undefined` below means that the numbers alone are held back.
      return reader.holds(PtmAttendances)[0]!.contactList
    }
    expect(await contactFor('principal')).toContain(ishaan().contact![0]!.mobileNo)
    expect(await contactFor('driver')).toBeUndefined()
  })
})

describe('a meeting of two', () => {
  // Set for tomorrow, because a new meeting has to lie ahead; the first refused case below starts
  // at the present moment.
  const planned = { startDtTime: tomorrow, status: 'Scheduled' } as const
  const withIshaan = () => ({ ...planned, classId: classId(), studentIdKey: ishaan()._id })

  // Each case spoils one field of a valid meeting. The second ends now, which is before its start
  // tomorrow.
  test.each([
    [{ startDtTime: new Date() }, 'Start date time'],
    [{ endDtTime: new Date() }, 'cannot end before'],
    [{ meetingURL: 'javascript:alert(1)' }, 'https://'],
    [{ studentIdKey: 'GRN-nobody' }, 'not in the class'],
  ])('%j is refused', async (otherwise, why) => {
    await expect((await as('teacher')).insert(StudentMeetings, { ...withIshaan(), ...otherwise })).rejects.toThrow(why)
  })

  test('is completed only with notes, then stays, and enters the history of its family alone', async () => {
    const [teacher, parent] = [await as('teacher'), await as('parent')]
    // The place is plain text with an unclosed tag in it. In the history it must come out escaped,
    // while the markup of the notes is kept.
    await teacher.insert(StudentMeetings, { _id: 'talk', ...withIshaan(), meetInfo: '<b>Room 4' })
    const complete = (notes: string) => teacher.update(StudentMeetings, 'talk', { set: { status: 'Completed', notes } })
    // Markup without words doesn't count as notes.
    await expect(complete('<p><br></p>')).rejects.toThrow('You have to enter notes')
    await complete('<p>Went well</p>')
    await expect(teacher.remove(StudentMeetings, 'talk')).rejects.toThrow('Cannot delete')
    await expect(teacher.update(StudentMeetings, 'talk', { set: { status: 'Scheduled' } })).rejects.toThrow('stays')
    expect(await parent.call('oneMainStdsumm', { skl: 'GRN', id: ishaan()._id })).toMatch(
      /&lt;b&gt;Room 4.*<p>Went well/,
    )
    // The parent is refused another child's history, and the driver that of this child.
    await expect(parent.call('oneMainStdsumm', { skl: 'GRN', id: kabir()._id })).rejects.toThrow()
    await expect((await as('driver')).call('oneMainStdsumm', { skl: 'GRN', id: ishaan()._id })).rejects.toThrow()
  })

  test('notes made for a meeting to come are read by who prepares it alone, and by both sides once it was held', async () => {
    const [principal, teacher, parent] = [await as('principal'), await as('teacher'), await as('parent')]
    const notes = '<p>May not be renewed</p>'
    await principal.insert(StaffMeetings, { ...planned, _id: 'prepared', staffIdKey: asha()._id })
    await principal.update(StaffMeetings, 'prepared', { set: { notes } })
    await teacher.insert(StudentMeetings, { ...withIshaan(), _id: 'planned' })
    // Both meetings now carry notes and are still to come, one with the teacher as the employee,
    // the other with the teacher as the one who prepares it.
    await teacher.update(StudentMeetings, 'planned', { set: { notes } })
    teacher.subscribe('oneononeStaffOpen', new Date(), undefined)
    const ofStaff = { skl: 'GRN', id: asha()._id }
    const ofChild = { skl: 'GRN', id: ishaan()._id }
    // The four answers are the principal and the teacher on the employee, then the teacher and the
    // parent on the child. Before the meetings only the first of each pair, who prepared it, finds
    // the notes; afterwards all four do.
    const read = async () => [
      (await principal.call('oneMainStaffsumm', ofStaff)).includes(notes),
      (await teacher.call('oneMainStaffsumm', ofStaff)).includes(notes),
      (await teacher.call('oneMainStdsumm', ofChild)).includes(notes),
      (await parent.call('oneMainStdsumm', ofChild)).includes(notes),
    ]
    expect(await read()).toEqual([true, false, true, false])
    // The employee does learn that the meeting is planned. Searching the whole text of what was
    // sent shows that the notes aren't hidden in another field.
    expect(teacher.holds(StaffMeetings).find(each => each._id === 'prepared')).toMatchObject({ status: 'Scheduled' })
    expect(JSON.stringify(teacher.holds(StaffMeetings))).not.toContain('renewed')
    // Completing needs no notes in the same update if the record already has some.
    await principal.update(StaffMeetings, 'prepared', { set: { status: 'Completed' } })
    await teacher.update(StudentMeetings, 'planned', { set: { status: 'Completed' } })
    expect(await read()).toEqual([true, true, true, true])
  })

  test('is told to the family when it is set up, moved and called off', async () => {
    const [teacher, meeting] = [await as('teacher'), { ...withIshaan(), _id: 'told', meetInfo: 'Room 4' }]
    const startDtTime = new Date(planned.startDtTime.getTime() + 3_600_000)
    // Only the newest notice of the parent is read, so each step below is checked against the
    // message that it has caused itself.
    const news = () => {
      const [latest] = store.find(Notices, { userId: 'user-parent' }, { sort: { timestamp: -1 }, limit: 1 })
      return latest!.data.post!
    }
    const shown = { page: 'meetings', record: 'told' }
    await teacher.insert(StudentMeetings, meeting)
    const first = /^Meeting of Ishaan Krishnan with Asha Sundaram: .*Room 4$/
    expect(news()).toMatchObject({ msg: expect.stringMatching(first), opens: shown })
    await teacher.update(StudentMeetings, 'told', { set: { startDtTime } })
    expect(news()).toMatchObject({ msg: expect.stringMatching(/: now .* \(was .*\)$/), opens: shown })
    // Notes for a meeting to come are no news to the family: the newest message must not speak of
    // them.
    await teacher.update(StudentMeetings, 'told', { set: { notes: 'Ask about home' } })
    expect(news().msg).not.toContain('home')
    await teacher.remove(StudentMeetings, 'told')
    expect(news().msg).toContain('doesn’t take place')
    // With the meeting gone there is no record left that the notice could open.
    expect(news().opens).toBeUndefined()
    await teacher.insert(StudentMeetings, { ...meeting, _id: 'early' })
    // Still planned for tomorrow but completed today, so the family hears that it was held
    // already, and is led to the review and not to the meeting.
    await teacher.update(StudentMeetings, 'early', { set: { status: 'Completed', notes: 'Met at the gate' } })
    expect(news()).toMatchObject({
      msg: expect.stringMatching(/has been held already.*Room 4.*You can read what was noted/),
      opens: { page: 'review', student: ishaan()._id },
    })
    // Nobody of this student's family is signed in. The teacher who sets up the meeting is told
    // so, instead of the message getting lost.
    await teacher.insert(StudentMeetings, { ...withIshaan(), studentIdKey: 'GRN-S1174' })
    expect(store.find(Notices, { userId: 'user-teacher' }).map(each => each.data.post?.msg)).toContainEqual(
      expect.stringMatching(/^Nobody else is signed in, so please tell them yourself. Meeting of Ananya/),
    )
  })

  test('that was held is no longer announced, and both sides hear that they can read what was noted', async () => {
    const [principal, teacher] = [await as('principal'), await as('teacher')]
    await principal.insert(StaffMeetings, { ...planned, _id: 'heldStaff', staffIdKey: asha()._id })
    await teacher.insert(StudentMeetings, { ...withIshaan(), _id: 'heldChild' })
    const completed = { status: 'Completed', notes: 'Went well' } as const
    // The start is moved to a minute ago past the rules, since a meeting can't be set up in the
    // past. The completion after it then goes through the rules again.
    await store.change(() => {
      const startDtTime = new Date(Date.now() - 60_000)
      store.withoutRules.update(StaffMeetings, 'heldStaff', { set: { startDtTime } })
      store.withoutRules.update(StudentMeetings, 'heldChild', { set: { startDtTime } })
    })
    await principal.update(StaffMeetings, 'heldStaff', { set: completed })
    await teacher.update(StudentMeetings, 'heldChild', { set: completed })
    // Finds what a person was told about one meeting. A single entry in the result means that the
    // announcement has gone and the news about the notes stands in its place.
    const told = (userId: string, id: string) =>
      store.find(Notices, { userId, 'about.id': id }).map(each => each.data.post!.opens)
    expect(told('user-teacher', 'heldStaff')).toEqual([{ page: 'meetingNotes', employee: asha()._id }])
    expect(told('user-parent', 'heldChild')).toEqual([{ page: 'review', student: ishaan()._id }])
  })

  // The second list says who is invited to read, in the order student, parent, teacher. The switch
  // decides for the student alone.
  test.each([
    [{ optSklStudentReview: false }, [false, true, false]],
    [{ optSklStudentReview: true }, [true, true, false]],
  ])('that was held early is told to all, and its notes to who finds them: %j', async (switches, reading) => {
    const [principal, teacher] = [await as('principal'), await as('teacher')]
    const _id = `early-${switches.optSklStudentReview}`
    await store.change(() => {
      store.withoutRules.update(Schools, 'GRN', { set: switches })
      // Makes this user a parent of the student, so that there is a parent to be told.
      const { _id: parent } = store.first(RoleRecords, { userId: 'user-parent2' })!
      store.withoutRules.update(RoleRecords, parent, { set: { 'alist.addInfo.stdlistKey': [kabir()._id] } })
    })
    await teacher.insert(StudentMeetings, { ...withIshaan(), studentIdKey: kabir()._id, _id })
    // The principal completes a meeting that the teacher has set up, so the teacher is among those
    // who have to hear of it.
    await principal.update(StudentMeetings, _id, { set: { status: 'Completed', notes: 'Met at the gate' } })
    const told = ['student', 'parent2', 'teacher'].map(name =>
      store.find(Notices, { userId: `user-${name}`, 'about.id': _id }).map(each => each.data.post!),
    )
    // All three get exactly one message that it was held already; only who can find the notes gets
    // something to open.
    expect(told.map(each => each.map(({ msg, opens }) => [msg.includes('held already'), !!opens]))).toEqual(
      reading.map(reads => [[true, reads]]),
    )
    expect(told.flat().map(({ msg }) => msg.includes('You can read'))).toEqual(reading)
    // The invitation has to agree with the right: where the student wasn't invited, the history
    // itself must be refused.
    const read = (await as('student')).call('oneMainStdsumm', { skl: 'GRN', id: kabir()._id })
    await (reading[0] ? expect(read).resolves.toContain('gate') : expect(read).rejects.toThrow())
  })

  test('with an employee who leaves is called off, and is back if that was a slip', async () => {
    const [principal, parent] = [await as('principal'), await as('parent')]
    const { _id, teacherName } = employee('Farida Khan')
    await principal.insert(StudentMeetings, { ...withIshaan(), _id: 'off' })
    // The insert was the principal's, so the meeting is handed to the other employee in the store
    // before that employee leaves.
    await store.change(() => store.update(StudentMeetings, 'off', { set: { staffIdKey: _id } }))
    const lists = async () => {
      // Subscribes anew at each call, so it gives the list as it is at that moment.
      parent.subscribe('oneononeOpen', new Date(), undefined, undefined)
      return parent.holds(StudentMeetings).some(each => each._id === 'off')
    }
    expect(await lists()).toBe(true)
    await store.change(() => leaveSchool(store, store.need(Employees, _id)))
    expect(await lists()).toBe(false)
    const told = () => store.find(Notices, { userId: 'user-parent' }).map(each => each.data.post?.msg)
    expect(told()).toContainEqual(expect.stringContaining(`${teacherName} has left`))
    // Setting the status back is enough to undo the leaving for the meeting: it is listed again,
    // and the family is told so.
    await store.change(() => store.update(Employees, _id, { set: { status: true } }))
    expect(await lists()).toBe(true)
    expect(told()).toContainEqual(expect.stringContaining('takes place after all'))
  })

  test('with a student who leaves is called off, and the teacher is told', async () => {
    const teacher = await as('teacher')
    await teacher.insert(StudentMeetings, { ...withIshaan(), studentIdKey: 'GRN-S1005', _id: 'leaver' })
    await store.change(() => store.update(Students, 'GRN-S1005', { set: { status: false } }))
    teacher.subscribe('oneononeOpen', new Date(), undefined, undefined)
    expect(teacher.holds(StudentMeetings).map(each => each._id)).not.toContain('leaver')
    expect(store.find(Notices, { userId: 'user-teacher' }).map(each => each.data.post?.msg)).toContainEqual(
      expect.stringContaining('Zoya Sheikh has left the school'),
    )
    // Puts the student back, since the store is shared with the tests that follow.
    await store.change(() => store.update(Students, 'GRN-S1005', { set: { status: true } }))
  })

  test('notes on an employee are for the management, and for that employee to read', async () => {
    const [principal, teacher, nurse] = [await as('principal'), await as('teacher'), await as('nurse')]
    const whose = { skl: 'GRN', id: asha()._id }
    for (const reader of [principal, teacher])
      expect(await reader.call('oneMainStaffsumm', whose)).toContain('one lesson visit')
    await expect(nurse.call('oneMainStaffsumm', whose)).rejects.toThrow()
    const { _id, mgrIdKey } = store.first(StaffMeetings, { staffIdKey: whose.id })!
    // The employee may read these notes but not change them.
    await expect(teacher.update(StaffMeetings, _id, { set: { notes: 'Splendid' } })).rejects.toThrow()
    await expect(principal.insert(StaffMeetings, { ...planned, staffIdKey: mgrIdKey })).rejects.toThrow('not allowed')
  })

  test('an approver outside the management knows only the meetings that the approver has set up', async () => {
    const [principal, approver] = [await as('principal'), await as('teacher')]
    const nurse = employee('Anjali Thomas')._id
    // Two meetings with the same nurse, told apart by who set them up. The approver is to find
    // only the second, in the list as in the history, and can't delete the first.
    await principal.insert(StaffMeetings, { ...planned, _id: 'theirs', staffIdKey: nurse, meetInfo: 'A warning' })
    await approver.insert(StaffMeetings, { ...planned, _id: 'own', staffIdKey: nurse, meetInfo: 'First aid' })
    approver.subscribe('oneononestaff', 'GRN', new Date(), [nurse])
    expect(approver.holds(StaffMeetings).map(each => each._id)).toEqual(['own'])
    const history = await approver.call('oneMainStaffsumm', { skl: 'GRN', id: nurse })
    expect([history.includes('First aid'), history.includes('A warning')]).toEqual([true, false])
    await expect(approver.remove(StaffMeetings, 'theirs')).rejects.toThrow()
    await approver.remove(StaffMeetings, 'own')
  })
})
