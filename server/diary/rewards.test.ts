/*
 * Plays through what appraisals, messages and badges do to points, notes, reviews and
 * notifications, with people who act by their own rights. One sample school is shared by all the
 * tests, so they compare with totals read beforehand and often take away what they gave. The order
 * matters in places: a later test tries to show the review `essay` that an earlier one left, and
 * the two tests of the catalogue work on the same badge. Changes to roles, years and switches are
 * set back for the tests that follow.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, today } from '../../contract/days.ts'
import type { Appraisal } from '../../contract/diary/appraisals.ts'
import { Appraisals, AwardNotes, Badges, EmployeeAwards, ReviewNotes, ReviewYears } from '../../contract/diary/kinds.ts'
import { PublishedMessages, WaitingMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { SchoolOptions } from '../../contract/setup/kinds.ts'
import { assignRoles } from '../accounts/roleLists.ts'
import { sheetFor } from '../sheets/testing.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, employee, classNamed, sentTo } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>
let principal: Person
let teacher: Person
let parent: Person
let classId: string
const ishaan = 'GRN-S1001'
const notYours = 'You are not authorised'

// The people and the class are fetched once, and only here, as the helpers below read them when
// they are called.
beforeAll(async () => {
  principal = await as('principal')
  teacher = await as('teacher')
  parent = await as('parent')
  classId = classNamed('5')._id
})

/**
 * `what` is spread last, so a test can name another student or school year's data in place of the
 * defaults. The writer is the teacher unless another person is passed.
 */
const give = (_id: string, what: Partial<Appraisal>, by = teacher) =>
  by.insert(Appraisals, { _id, schoolID: 'GRN', classId, studentID: ishaan, observationDate: dateOf(today()), ...what })
/**
 * Releases an appraisal, or hides it again when `shown` is false; the call answers with words
 * about who was notified, which some tests read.
 */
const show = (id: string, shown = true, by = teacher) => by.call('showApprRec', id, null, null, null, null, shown)
const points = () => store.need(Students, ishaan).points!
const resets = () => principal.call('lastBdgResets', 'GRN')
const ids = (records: { _id: string }[]) => records.map(each => each._id)

describe('points', () => {
  test('count once while the badge is shown, and go with it', async () => {
    const before = points()
    const worn = () => store.need(Students, ishaan).currBadges!.length
    const wornBefore = worn()
    // Asking for `showHide` while inserting doesn't release anything: the points stay as they were
    // until the call to show it.
    await give('star', { msgType: 'Appreciation', bid: 'STAR', showHide: true })
    expect(points()).toBe(before)
    await show('star')
    // Shown a second time on purpose. Points that were added on each release would now stand 40
    // higher, while a computed total stays at 20.
    await show('star')
    await teacher.update(Appraisals, 'star', { set: { shortDesc: 'Splendid' } })
    expect([points(), worn()]).toEqual([before + 20, wornBefore + 1])
    // Changing the words is allowed, but the points of a given badge are not open to the teacher.
    await expect(teacher.update(Appraisals, 'star', { set: { points: 100 } })).rejects.toThrow("can't be changed")
    await show('star', false)
    expect(points()).toBe(before)
    await show('star')
    // It is removed while shown, so the deletion itself has to take back both the points and the
    // badge.
    await teacher.remove(Appraisals, 'star')
    expect([points(), worn()]).toEqual([before, wornBefore])
  })

  test('are news to the family only for as long as they are shown', async () => {
    // Holds what the parent has now, and so shrinks when a notification is withdrawn; `takenBack`
    // reads what was sent, and so only grows.
    const told = () => parent.holds('Notifications').filter(each => each.about?.id === 'slip')
    const takenBack = () => sentTo('user-parent').filter(({ body }) => /Taken back: an appreciation: Kind/.test(body))
    await give('slip', { msgType: 'Appreciation', bid: 'STAR', shortDesc: 'Kind' })
    await show('slip')
    expect(told()).toMatchObject([{ data: { post: { opens: { page: 'praise', student: ishaan } } } }])
    await show('slip', false)
    // Hiding does two things: the notification disappears, and one message says that the
    // appreciation was taken back.
    expect([told(), takenBack().length]).toEqual([[], 1])
    await show('slip')
    expect(told()).toHaveLength(1)
    await teacher.remove(Appraisals, 'slip')
    // Deleting what is shown works like hiding it, so the second message follows the first.
    expect([told(), takenBack().length]).toEqual([[], 2])
  })

  test('are told in the words that stand now, also when they were hidden for the correction', async () => {
    const told = () =>
      parent.holds('Notifications').flatMap(each => (each.about?.id === 'words' ? each.data.post!.msg : []))
    const say = (shortDesc: string) => teacher.update(Appraisals, 'words', { set: { shortDesc } })
    await give('words', { msgType: 'Appreciation', bid: 'STAR', shortDesc: 'For the wrong reason' })
    await show('words')
    await say('For a reason')
    // A correction while it is shown rewrites the notification, so there is still one and not two.
    expect(told()).toEqual(['Ishaan Krishnan has got an appreciation: For a reason'])
    await show('words', false)
    await say('For the right reason')
    // While hidden, a correction tells nobody; the new words go out with the next release.
    expect(told()).toEqual([])
    expect(await show('words')).toMatch('notified')
    expect(told()).toEqual(['Ishaan Krishnan has got an appreciation: For the right reason'])
    await teacher.remove(Appraisals, 'words')
  })

  test('lead the top five and the report alike; what a reset took isn’t taken again', async () => {
    // With 100 points given here the student leads the whole school, which the rank of 1 below
    // relies on.
    await give('many', { msgType: 'Appreciation', bid: 'HELPER', points: 100 })
    await show('many')
    const [first] = await principal.call('pointsReport', 'GRN', 'Student')
    expect(first).toMatchObject({ rank: 1, id: 'S1001', points: points() })
    // The teacher's list for the class and the principal's report must agree on the same total.
    expect((await teacher.call('stdBadge', 'GRN', classId, null))[0]).toMatchObject({ noOfPoints: points() })

    const request = { school: 'GRN', bdgType: 'Student', bdgStdType: 'clsstd' } as const
    // The request names the class type but no class, so it is refused before any award is marked.
    await expect(principal.call('resetBdgPoint', request)).rejects.toThrow('at least one class')
    await expect(teacher.call('resetBdgPoint', { ...request, bdgSeleCls: [classId] })).rejects.toThrow(notYours)
    await principal.call('resetBdgPoint', { ...request, bdgSeleCls: [classId] })
    expect(await teacher.call('stdBadge', 'GRN', classId, null)).toEqual([])
    // Only one class was reset, so students of other classes still stand in the report.
    expect(await principal.call('pointsReport', 'GRN', 'Student')).not.toEqual([])
    // The award was already out of the total. Taking its 100 points off again would give -100, but
    // computing the total leaves 0.
    await teacher.remove(Appraisals, 'many')
    expect(points()).toBe(0)
  })

  test('are back when a reset is taken back, with what was earned since then, and without what was taken back', async () => {
    // The points of all the students, so that a reset or undoing that misses anybody shows in the
    // comparison.
    const everybody = () => store.find(Students, { schoolID: 'GRN' }).map(each => each.points ?? 0)
    const had = everybody()
    // Three awards for three fates after the reset: one is left alone, one is hidden and one is
    // deleted.
    for (const id of ['before', 'hidden', 'deleted']) {
      await give(id, { msgType: 'Appreciation', bid: 'STAR' })
      await show(id)
    }
    await principal.call('resetBdgPoint', { school: 'GRN', bdgType: 'Student', bdgStdType: 'sclstd' })
    // The set holds a single 0 only if nobody in the school kept a point.
    expect(new Set(everybody())).toEqual(new Set([0]))
    await give('since', { msgType: 'Appreciation', bid: 'STAR' })
    await show('since')
    await show('hidden', false)
    // Its id stays in the record of the reset, so the undoing has to pass over an award that no
    // longer exists.
    await teacher.remove(Appraisals, 'deleted')
    // The list has the newest reset first, so this is the one just made.
    const [reset] = await resets()
    expect(reset).toMatchObject({ by: 'Meenakshi Rao', whose: 'all students' })
    await principal.call('undoBdgReset', 'GRN', reset!.id)
    // Undoing takes the mark off the hidden award too, so it can be shown again as an ordinary
    // one.
    await show('hidden')
    for (const id of ['before', 'hidden', 'since']) await teacher.remove(Appraisals, id)
    // All that this test gave is gone by now, so the lists match only if everyone's earlier points
    // came back.
    expect(everybody()).toEqual(had)
    expect((await resets()).map(each => each.id)).not.toContain(reset!.id)
  })

  test('come back by the reset that is taken back, whatever was reset since', async () => {
    await give('mine', { msgType: 'Appreciation', bid: 'STAR' })
    await show('mine')
    const staff = () => store.find(Employees, { schoolID: 'GRN' }).map(each => each.points ?? 0)
    // Both totals are kept, since the two resets below concern different people and are undone one
    // after the other.
    const had = [points(), staff()]
    await principal.call('resetBdgPoint', {
      school: 'GRN',
      bdgType: 'Student',
      bdgStdType: 'clsstd',
      bdgSeleCls: [classId],
    })
    await principal.call('resetBdgPoint', { school: 'GRN', bdgType: 'Staff', bdgEmpType: 'allemp' })
    // The staff were reset last and so come first in the list.
    const [ofStaff, ofClass] = await resets()
    expect([ofStaff, ofClass]).toMatchObject([{ whose: 'all staff' }, { whose: '5-A' }])
    await principal.call('undoBdgReset', 'GRN', ofClass!.id)
    // Undoing the older reset gives the student the points back and leaves the staff at 0, as each
    // record names its own awards.
    expect([points(), new Set(staff())]).toEqual([had[0], new Set([0])])
    // The record went with the first undoing, so a second one finds nothing to put back.
    await expect(principal.call('undoBdgReset', 'GRN', ofClass!.id)).rejects.toThrow('no longer exists')
    await principal.call('undoBdgReset', 'GRN', ofStaff!.id)
    expect([points(), staff()]).toEqual(had)
    await teacher.remove(Appraisals, 'mine')
  })

  test('the leaderboard switches of a school without switches leave all else on', async () => {
    // The sample school has such a record, so it is removed first to reach the case where the
    // defaults fill in.
    await store.change(() => store.remove(SchoolOptions, store.first(SchoolOptions, { schoolId: 'GRN' })!._id))
    await principal.call('setBdgOpt', { school: 'GRN', empOpt: false, stdOpt: true })
    // The switch for messages wasn't in the request, so it is true only because the defaults were
    // stored along with the two.
    expect(store.first(SchoolOptions, { schoolId: 'GRN' })).toMatchObject({
      optSchoolBadgeEmp: false,
      optSclMessages: true,
    })
  })
})

describe('a review', () => {
  const review = { msgType: 'InternalDiary', status: 'Positive', subId: 'ENG', rating: 4 } as const
  // Asks as the parent, so it tells what the family can see and not what the store holds.
  const known = async () => ids((await parent.call('rep2', '1', ishaan, '', '')).appr)

  test('reaches the family with its release, and leaves them when it becomes internal', async () => {
    parent.subscribe('studentotherApprR', ishaan)
    parent.subscribe('studentother', ishaan, 'Review', null)
    // The three ways by which a review reaches the family: the answer to a call, the subscribed
    // reviews and the subscribed notes. They have to change together.
    const held = async () => [
      (await known()).includes('essay'),
      ids(parent.holds(Appraisals)).includes('essay'),
      ids(parent.holds(ReviewNotes)).includes('essay-note'),
    ]
    await give('essay', review)
    expect(await held()).toEqual([false, false, false])
    await show('essay')
    expect(await held()).toEqual([true, true, true])
    // Being made internal hides a review that was already released, and its note goes with it.
    await teacher.update(Appraisals, 'essay', { set: { shareReview: '1', status: 'Negative' } })
    expect(await held()).toEqual([false, false, false])
    // An internal review can't be released at all. It stays in the store, and the last test of
    // this group uses it again.
    await expect(show('essay')).rejects.toThrow('Internal consumption only')
  })

  test('that isn’t for the family isn’t for a teacher about her own child', async () => {
    // Written by the principal and kept internal, so the teacher can read it only by teaching the
    // student.
    await principal.insert(Appraisals, {
      _id: 'home',
      schoolID: 'GRN',
      classId,
      studentID: 'GRN-S1004',
      observationDate: dateOf(today()),
      ...review,
      status: 'Negative',
      shareReview: '1',
    })
    const role = store.first(RoleRecords, { userId: 'user-teacher' })!
    // Signs in anew each time and subscribes again, so that the answer follows the roles of that
    // moment.
    const reads = async () => {
      const person = await as('teacher')
      person.subscribe('clsstudentotherReview', classId)
      return ids(person.holds(Appraisals)).includes('home')
    }
    expect(await reads()).toBe(true)
    // The teacher still teaches the class, but is now also a parent of this student, and that
    // takes the right away.
    await store.change(() => assignRoles(store, { ...role, parent: true, parentOf: ['S1004'] }))
    expect(await reads()).toBe(false)
    // Sets the role back, as the later tests need the teacher without a child at the school.
    await store.change(() => assignRoles(store, { ...role, parent: false, parentOf: [] }))
  })

  test('that a colleague rewrites is told to its writer, in whose name the family reads it', async () => {
    await give('kind', { ...review, description: '<p>Helps others.</p>' })
    // The principal writes over the teacher's words. The message to the teacher quotes the old
    // text, which the record itself no longer holds.
    await principal.update(Appraisals, 'kind', { set: { description: '<p>Never helps.</p>' } })
    expect(sentTo('user-teacher')[0]!.body).toMatch(/has changed what you wrote: “.*Helps others\./)
  })

  test('stands in the year’s record, which only the school sees', async () => {
    const year = () => store.first(ReviewYears, { studentID: ishaan })!
    // It is never released, and still stands in the year's record: that one is gathered from all
    // internal reviews, shown or not.
    await give('poem', { ...review, status: 'Negative' })
    // It is last because the record is sorted by date of observation and then of creation. The
    // rating of 4 that was asked for has become 0 with the negative status.
    expect(year().reviews.at(-1)).toMatchObject({
      _id: 'poem',
      subject: 'English',
      rating: 0,
      teacherName: 'Asha Sundaram',
    })
    await teacher.update(Appraisals, 'poem', { set: { status: 'Positive' } })
    // Changing the status removes the 0 again, but doesn't bring back the 4 that was first asked
    // for.
    expect(year().reviews.at(-1)!.rating).toBeUndefined()
    for (const person of [parent, teacher]) person.subscribe('studentotherS', year()._id)
    // Both subscribe to the same record by its id, and only the teacher gets it.
    expect([parent.holds(ReviewYears).length, teacher.holds(ReviewYears).length]).toEqual([0, 1])
    await principal.remove(Appraisals, 'poem')
    expect(ids(year().reviews)).not.toContain('poem')
  })

  test('counts to the year of its class, also where that was made for another', async () => {
    const { year } = store.need(Classes, classId)
    // Changes the year of the class without the rules, so that nothing else follows from it.
    const madeFor = (year?: string) =>
      store.change(() => void store.withoutRules.update(Classes, classId, { set: { year } }))
    await madeFor('2031')
    // Given while the class belongs to 2031, so the review is gathered under that year.
    await give('late', review)
    await madeFor(year)
    // The record for 2031 is still there after the class has its own year again.
    expect(store.first(ReviewYears, { studentID: ishaan, currYear: '2031' })).toBeDefined()
  })

  test('is written by the teachers of the class, about its students', async () => {
    // Three refusals for three reasons: a parent doesn't write reviews, the nurse has no part in
    // this class, and the last student isn't in it.
    await expect(give('own', review, parent)).rejects.toThrow(notYours)
    await expect(give('other', review, await as('nurse'))).rejects.toThrow(notYours)
    await expect(give('sister', { ...review, studentID: 'GRN-S1002' })).rejects.toThrow('not in the class')
    await expect(show('essay', true, await as('nurse'))).rejects.toThrow(notYours)
  })
})

describe('an approved message', () => {
  // Puts a message in the waiting list without the rules and lets the principal approve it, so the
  // awards come about by publishing. The sender's role is `SchoolAdmin` unless `message` gives
  // another.
  async function approved(_id: string, message: Partial<Message>) {
    await store.change(() =>
      store.withoutRules.put(WaitingMessages, { _id, school: 'GRN', appr: 'GRN', msgRole: 'SchoolAdmin', ...message }),
    )
    await principal.call('addMessages', _id, null)
  }

  test('gives an employee a badge to wear for thirty days, and to keep with its points', async () => {
    const { _id, teacherID } = employee('Ramesh Yadav')
    const badge = { badgeId: 'MENTOR', desc: 'Mentor', badgeUrl: '/star.png', points: 50 }
    // A badge is worn for 30 days, so the one from 29 days ago has a day left and the one from 31
    // days ago ran out yesterday.
    for (const daysAgo of [29, 31])
      await approved(`badge-${daysAgo}`, {
        msgType: 'Badge',
        badge,
        msgTeacher: [teacherID],
        validFrom: new Date(Date.now() - daysAgo * 86_400_000),
      })
    const badges = () => store.need(Employees, _id).tbadge!.map(each => each.expDt > new Date())
    // Both still count for 50 points each, which makes 100. The older award comes first, hence
    // false before true.
    expect([store.need(Employees, _id).points, badges()]).toEqual([100, [false, true]])
    expect(store.count(EmployeeAwards, { teacherId: _id })).toBe(2)
    await store.change(() => store.remove(PublishedMessages, 'badge-29'))
    // Removing the newer message takes its award along, and leaves the 50 points of the badge that
    // has run out.
    expect([store.need(Employees, _id).points, badges()]).toEqual([50, [false]])
  })

  test('gives a student an award, unless a family sent it', async () => {
    const recognition = { msgType: 'Reco', msgStudent: ['S1001'], apprType: 'Sports' }
    await approved('relay', { ...recognition, msgSubject: 'Relay' })
    // The same kind of message, but sent in the role of a student, which gives no award.
    await approved('self', { ...recognition, msgSubject: 'Self-made', msgRole: 'Student' })
    const { reco } = await parent.call('rep2', '3', ishaan, '', '')
    // The message names the school and not a class in `appr`, so the award falls to the student's
    // own diary class.
    expect(reco[0]).toMatchObject({ shortDesc: 'Relay', classId })
    // The award is shown from the start, so its note for the family is written at once; the
    // self-made one has left none.
    expect(store.find(AwardNotes, { apprType: 'Sports' })).toMatchObject([{ studentID: ishaan, msgSubject: 'Relay' }])
    await store.change(() => store.remove(PublishedMessages, 'relay'))
    expect(store.find(AwardNotes, { apprType: 'Sports' })).toEqual([])
  })
})

describe('the catalogue', () => {
  const badge = () => store.first(Badges, { code: 'KIND' })!

  test('is loaded from a sheet, and loading it again corrects it', async () => {
    // One row with its points left open, so the same badge can be loaded with bad, first and
    // corrected points.
    const load = (points: string) =>
      principal.call('load', {
        schl: 'GRN',
        dtype: '8',
        data: [['I', 'kind', 'Badge', 'Kindness', '/clap.png', points, 'Student']],
      })
    // Points that aren't a number refuse the row, and the answer lists it.
    expect((await load('many')).refused).toHaveLength(1)
    await load('5')
    await load('8')
    // The code was typed in small letters and is found in capitals. One badge with 8 points means
    // that the second load changed the first one's record.
    expect(store.find(Badges, { code: 'KIND' })).toMatchObject([{ points: 8, badgeUrl: '/clap.png' }])
  })

  test('keeps the newer of a typed address and an upload', async () => {
    // An address in `tempUrl` takes the place of the picture that was there.
    await principal.update(Badges, badge()._id, { set: { tempUrl: '/star.png' } })
    expect(badge().badgeUrl).toBe('/star.png')
    await principal.update(Badges, badge()._id, { set: { badgeUrl: '/think.png' } })
    // A typed address wins over the earlier upload and clears it, so the two can't disagree.
    expect([badge().badgeUrl, badge().tempUrl]).toEqual(['/think.png', undefined])
    await principal.update(Badges, badge()._id, { set: { tempUrl: '/moon.png' } })
    await principal.update(Badges, badge()._id, { unset: ['tempUrl'] })
    // Taking the upload away also takes the picture that came from it, and the older typed address
    // doesn't return.
    expect(badge().badgeUrl).toBeUndefined()
  })
})

describe('a badge that was entered wrongly', () => {
  // Points and worn badges of all employees, to tell whether a correction reached anybody.
  const staff = () => store.find(Employees).map(({ _id, points, tbadge }) => [_id, points, tbadge])

  test('is corrected for who holds it, and not for who holds another of that name', async () => {
    const { load, held, correct } = sheetFor(principal, '8')
    const { action, ...mentor } = (await held()).find(row => row.code === 'MENTOR')!
    const before = staff()
    // A second badge with the same name but another code, which nobody holds.
    await load([{ ...mentor, code: 'NEWB' }])
    expect(await correct(row => row.code === 'NEWB', { desc: 'Fire Warden', points: 500 })).toEqual([])
    // Correcting the copy must change no employee; matching by name would have reached the holders
    // of the first badge.
    expect(staff()).toEqual(before)
    const holder = store.first(EmployeeAwards, { 'badge.badgeDesc': mentor.desc! as string })!.teacherId
    // An employee may hold the same badge several times, and the correction has to reach each of
    // those awards.
    const awards = store.count(EmployeeAwards, { teacherId: holder, 'badge.badgeId': 'MENTOR' })
    const pointsOf = () => store.need(Employees, holder).points!
    const now = pointsOf()
    expect(await correct(row => row.code === 'MENTOR', { points: Number(mentor.points) + 7 })).toEqual([])
    // With 7 more points for each award, a holder of two would gain 14.
    expect(pointsOf()).toBe(now + 7 * awards)
  })

  test('is corrected for the children of a house too', async () => {
    const { _id, schoolID, code } = store.first(Badges, { applicableFor: 'House' })!
    const set = { desc: 'Peregrine House', badgeUrl: '/new-logo.png' }
    await principal.update(Badges, _id, { set }, undefined, 'slip')
    // Objects with the same content are still different members of a set, so they are compared as
    // text. A single one left means that all the children of the house carry the corrected badge.
    const houses = store.find(Students, { schoolID, 'house.badgeId': code }).map(({ house }) => JSON.stringify(house))
    expect([...new Set(houses)].map(each => JSON.parse(each))).toEqual([
      { badgeId: code, badgeDesc: set.desc, badgeUrl: set.badgeUrl },
    ])
  })
})

test.each([
  ['optStdReviews', { msgType: 'InternalDiary', status: 'Positive', subId: 'ENG' }],
  ['optStdAcheivements', { msgType: 'Appreciation', bid: 'STAR' }],
  ['optStdAcheivements', { msgType: 'Reco', shortDesc: 'Chess' }],
] as const)(
  'who shows what a class has switched off for families is told why nobody hears of it: %s',
  async (off, what) => {
    // The fields say what is on, so switching off writes false.
    const setOff = (isOff: boolean) => principal.update('Classyear', classId, { set: { [off]: !isOff } })
    const id = `unseen-${what.msgType}`
    await setOff(true)
    await give(id, what)
    // The release itself succeeds, and the answer explains why it reached nobody.
    expect(await show(id)).toBe('Families don’t see this while it is switched off for them. Nobody was notified.')
    // Hidden first, so that showing it again after the switch is a new release that can notify.
    await show(id, false)
    await setOff(false)
    expect(await show(id)).toMatch(/^\d .* notified\.$/)
    await teacher.remove(Appraisals, id)
  },
)

test('a class keeps the summary of what it gave to a child who has moved on, and only that', async () => {
  const { _id: studentID = '' } = classNamed('5').studentList!.at(-1)!
  await give('farewell', { studentID, msgType: 'Appreciation', bid: 'STAR' })
  await principal.call('stdRemoveGroup', { idSelected: studentID, groupsName: classId })
  // Leaves the remaining classes as well, so that no shared class can give the teacher a right to
  // the student.
  for (const { classId: groupsName } of store.need(Students, studentID).currClasses!)
    await principal.call('stdRemoveGroup', { idSelected: studentID, groupsName: groupsName! })
  // The summary asked for with the class still holds what this class gave.
  expect(ids((await teacher.call('rep2', '2', studentID, classId, '')).bdg)).toContain('farewell')
  // Asked without a class, the student's reviews are closed to the former teacher.
  await expect(teacher.call('rep2', '1', studentID, '', '')).rejects.toThrow(notYours)
  const stranger = classNamed('1').studentList![0]!._id!
  // Naming the own class doesn't open the summary of a student who belongs to another one.
  await expect(teacher.call('rep2', '2', stranger, classId, '')).rejects.toThrow(notYours)
})
