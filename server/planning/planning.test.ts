/*
 * Tries the rules of planning from outside: people of a sample school sign in, write, call and
 * subscribe, and the tests look at what is stored, what each of them holds and which letters they
 * get. Most checks come in pairs, one for whom something reaches and one for whom it doesn't.
 * Dates are counted from today, so the tests hold on whatever day they run; where time has to
 * pass, only the clock's date is replaced.
 */
import { describe, expect, test, vi } from 'vitest'
import { addDays, dateOf, formatDay, momentOn, today, weekdayOf } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { picturesIn } from '../../contract/planning/cards.ts'
import { type CalendarEvent, weekdayNames } from '../../contract/planning/events.ts'
import {
  CalendarEvents,
  CardPictures,
  EventCards,
  Plans,
  Tasks,
  TeachingSlots,
  TimetablePeriods,
} from '../../contract/planning/kinds.ts'
import { weekOf } from '../../contract/planning/plans.ts'
import { isGiven, periodDays } from '../../contract/planning/timetable.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './reminders.ts'

/**
 * The store shows what was really saved, while a person got from "as" sees only what the rules let
 * through.
 */
const { store, as, sentTo, classNamed, listsOf } = sampleSchool()

const classId = (class1: string, section: string) => classNamed(class1, section)._id
/**
 * Gives a day as text, as sheets and day functions take it; the next one gives the Date that
 * records hold.
 */
const inDays = (days: number) => addDays(today(), days)
const day = (days: number) => dateOf(inDays(days))
/**
 * Matches refusals for want of rights only, so a test can't pass because the input was wrong.
 */
const refused = /authori[sz]ed|allowed/i

describe('a timetable', () => {
  // One lesson a week, on Mondays. The other days are left open, which lets a test see what they
  // are filled with.
  const period = () => ({
    eventSchool: 'GRN',
    eventFor: classId('5', 'A'),
    eventStart: day(0),
    eventEnd: day(30),
    eventStartTime: '15:00',
    eventEndTime: '15:40',
    eMonday: 'Chess',
    mTeacher: listsOf('teacher').empId,
  })

  test('of the sample gives a teacher each of its lessons', () => {
    // A period is one row with a subject for each day, so it counts once for each day that has
    // one.
    const lessons = store
      .find(TimetablePeriods)
      .flatMap(each => periodDays.filter(({ subject }) => isGiven(each[subject])))
    expect(store.count(TeachingSlots)).toBe(lessons.length)
  })

  test('gives, moves and takes the teacher’s lessons', async () => {
    const teacher = await as('teacher')
    // No class is asked for, yet the lessons come: they are picked by the teacher's own number and
    // classes.
    teacher.subscribe('eventsAll', [])
    // Writes day and time together, with Sunday as 0 and Monday as 1, so that a moved lesson shows
    // in one comparison.
    const chess = () =>
      teacher.holds(TeachingSlots).flatMap(each => (each.subject === 'Chess' ? `${each.day} ${each.sTime}` : []))
    await teacher.insert(TimetablePeriods, { _id: 'chess', ...period() })
    expect(chess()).toEqual(['1 15:00'])
    // A day without a lesson is stored with "NA" as its teacher, and the creator is taken from the
    // sign-in.
    expect(store.get(TimetablePeriods, 'chess')).toMatchObject({ wTeacher: 'NA', creationId: 'user-teacher' })
    // Moves day and time in one save. The Monday lesson has to go and the Sunday one to come,
    // which leaves exactly one, at 15:10.
    const set = { eMonday: 'NA', eSunday: 'Chess', sunTeacher: listsOf('teacher').empId, eventStartTime: '15:10' }
    await teacher.update(TimetablePeriods, 'chess', { set })
    expect(chess()).toEqual(['0 15:10'])
    await teacher.remove(TimetablePeriods, 'chess')
    expect(chess()).toEqual([])
  })

  // The first two fail for want of rights with a sound period. The teacher's rows each spoil one
  // value: an end equal to the start, 15:00, is refused as well.
  test.each([
    ['parent', {}, refused],
    ['nurse', {}, refused],
    ['teacher', { eventEndTime: '15:00' }, /End Time has to be after/],
    ['teacher', { eventStartTime: '3 pm' }, /not a time/],
    ['teacher', { eventEnd: day(-1) }, /Valid to/],
    ['teacher', { tTeacher: 'nobody' }, /No teacher of 5-A has the Employee Id “nobody”/],
  ])('refuses %s a period with %j', async (who, more, why) => {
    await expect((await as(who)).insert(TimetablePeriods, { ...period(), ...more })).rejects.toThrow(why)
  })
})

test('a teacher who has left a class is given no more of its lessons', async () => {
  const aClass = classNamed('7')
  const { _id, teacherID } = aClass.classTeacher!.at(-1)!
  // The teacher is taken out of the class directly in the store, so only the check on the new
  // period is tried here.
  await store.change(() => changeMembership(store, rolls => rolls.release(aClass._id, _id!)))
  // Names the released teacher for a lesson that would otherwise be sound; the principal writes
  // it, so rights can't be the reason for the refusal.
  const period = { eventFor: aClass._id, eventStart: day(0), eventEnd: day(9), eMonday: 'Chess', mTeacher: teacherID }
  await expect(
    (await as('principal')).insert(TimetablePeriods, { ...period, eventStartTime: '15:00', eventEndTime: '15:40' }),
  ).rejects.toThrow(/No teacher of 7-A/)
})

describe('an event', () => {
  // A sound event of one whole day, tomorrow. Each test changes only what it is about.
  const event = (more: Partial<CalendarEvent> = {}) => ({
    eventSchool: 'GRN',
    eventFor: [classId('5', 'A')],
    eventType: 'VC',
    eventTitle: 'Quiz',
    eventReccur: false,
    eventAllDay: true,
    eventStart: day(1),
    eventEnd: day(1),
    ...more,
  })

  test('of a class reaches its families’ meetings, and is changed only soundly', async () => {
    const [teacher, parent] = [await as('teacher'), await as('parent')]
    await teacher.call('loadeventsAutoform', event())
    parent.subscribe('eventsAllMeet', classId('5', 'A'))
    const { _id } = parent.holds(CalendarEvents).find(each => each.eventTitle === 'Quiz')!
    // An event that no longer lasts all day needs its times, and this one has none.
    await expect(teacher.update(CalendarEvents, _id, { set: { eventAllDay: false } })).rejects.toThrow(/is mandatory/)
    // The teacher may write to 5-A but not to the whole school, so moving an own event there is
    // refused like a new one.
    await expect(teacher.update(CalendarEvents, _id, { set: { eventFor: ['GRN'] } })).rejects.toThrow(refused)
    await expect(parent.remove(CalendarEvents, _id)).rejects.toThrow(refused)
    // This list is for staff, and a subscription that isn't granted gives false.
    expect(parent.subscribe('eventsub')).toBe(false)
  })

  test('of the school is no longer for a family whose last child has left', async () => {
    const student = await as('student')
    student.subscribe('eventsAll', [])
    // Makes sure that there was something to lose, or the empty list at the end would prove
    // nothing.
    expect(student.holds(CalendarEvents)).not.toEqual([])
    const [idSelected = ''] = listsOf('student').stdlistKey!
    // The last day is yesterday, so the student is a former one at once. The subscription made
    // before must lose its events without being renewed.
    await (await as('principal')).call('exitStd', { idSelected, lastDate: day(-1) })
    expect(student.holds(CalendarEvents)).toEqual([])
  })

  // Only the first row fails for want of rights. The others come from people who may write, and
  // fail at the check of what they wrote: "selectone" is no class, and the days of a series can't
  // be parted by a semicolon.
  test.each<[string, Partial<CalendarEvent>, RegExp]>([
    ['teacher', { eventFor: ['GRN'] }, refused],
    ['teacher', { eventFor: [] }, /missing/],
    ['principal', { eventFor: ['selectone'] }, /no class selectone/],
    ['principal', { eventReccur: true, eventEnd: undefined }, /Days on which/],
    ['principal', { eventReccur: true, eventDOW: '1;3' }, /Write the days/],
    ['principal', { eventEnd: undefined }, /Start Date and End Date is mandatory/],
    ['principal', { eventEnd: day(0) }, /can’t be before/],
    ['principal', { eventURL: 'javascript:alert(1)' }, /must begin with/],
  ])('is refused to %s with %j', async (who, more, why) => {
    await expect((await as(who)).call('loadeventsAutoform', event(more))).rejects.toThrow(why)
  })
})

describe('sheets', () => {
  test('of periods give lessons, and overwrite a period that begins at the same time', async () => {
    const principal = await as('principal')
    // After the times come pairs of subject and teacher, one for each day from Monday on. Only
    // Monday is filled here. The times are written in two ways on purpose, and are stored as 06:00
    // and 06:30.
    const row = (cls: string, subject: string) => [
      'I',
      cls,
      inDays(0),
      inDays(9),
      '6:00',
      '06:30:00',
      subject,
      listsOf('teacher').empId!,
    ]
    // The class is given as a loose name, as an id, as a name that doesn't exist and not at all.
    // The first two mean the same class and are loaded; rows are counted from 1, so 3 and 4 are
    // refused.
    const data = [row('5 a', 'Yoga'), row(classId('5', 'A'), 'Judo'), row('13-Z', 'Yoga'), row('', 'Yoga')]
    const outcome = await principal.call('load', { type: 'inputdata', schl: 'GRN', dtype: '9', data })
    expect(outcome).toMatchObject({ loaded: 2, refused: [{ row: 3, text: 'There is no class 13-Z.' }, { row: 4 }] })
    // The class may choose between two lessons, and a sheet that comes again doubles neither.
    await principal.call('load', { type: 'inputdata', schl: 'GRN', dtype: '9', data })
    // Both lessons stand side by side on Monday: rows of one sheet add up, while the same sheet
    // loaded again replaces what it gave before.
    expect(store.find(TeachingSlots, { sTime: '06:00' })).toMatchObject([
      { subject: 'Yoga', day: 1, eTime: '06:30' },
      { subject: 'Judo', day: 1, eTime: '06:30' },
    ])
  })

  test('of periods leave a day as it is where the row says nothing of it, and free it by "NA"', async () => {
    const principal = await as('principal')
    const teacher = listsOf('teacher').empId!
    // Loads a single row and returns the subjects that are left at that time, so each call shows
    // what the one before it has kept.
    const load = async (...days: string[]) => {
      const data = [['I', '5-A', inDays(0), inDays(9), '5:00', '5:30', ...days]]
      await principal.call('load', { type: 'inputdata', schl: 'GRN', dtype: '9', data })
      return store.find(TeachingSlots, { sTime: '05:00' }).map(each => each.subject)
    }
    await load('Yoga', teacher)
    // The first pair is blank and belongs to Monday, so Yoga stays; the second adds Judo on
    // Tuesday.
    expect(await load('', '', 'Judo', teacher)).toEqual(['Yoga', 'Judo'])
    // "NA" takes Monday's lesson away. The row ends there, and Tuesday, of which it says nothing,
    // keeps Judo.
    expect(await load('NA')).toEqual(['Judo'])
  })

  test('of events take back what they gave, and load neither row of an id that comes twice', async () => {
    const principal = await as('principal')
    const before = store.count(CalendarEvents)
    // The rows that the school gets out are put in again below, which must change them in place
    // and add none.
    const { alist } = await principal.call('returnData1', { dtype: 'Events', schl: 'GRN' })
    // The addressees are the whole school, in small letters, and a class by its name; both must
    // come out as ids.
    const fair = ['F1', 'Holiday', 'grn, 5-A', 'Harvest', 'true', 'false', '', '', inDays(3), '', inDays(4)]
    const outcome = await principal.call('loadevents', {
      type: 'eventdata',
      schl: 'GRN',
      dtype: 'Events',
      data: [...alist, fair, fair, fair.with(0, 'F2'), fair.with(0, 'f2').with(3, 'Sowing')],
    })
    // With 10 rows given out, the added ones are 11 to 14. Row 11 is loaded and its exact repeat,
    // 12, refused. Rows 13 and 14 have ids that differ only in case but other titles, so neither
    // is loaded.
    const last = alist.length + 4
    expect(outcome).toMatchObject({
      loaded: alist.length + 1,
      refused: [{ row: last - 2 }, { row: last - 1 }, { row: last }],
    })
    // Only the fair is new: the rows that came back have found their own events.
    expect(store.count(CalendarEvents)).toBe(before + 1)
    expect(store.first(CalendarEvents, { eventID: 'F1' })?.eventFor).toEqual(['GRN', classId('5', 'A')])
  })

  test('of events leave as it is what a row says nothing of', async () => {
    const principal = await as('principal')
    const load = async (...row: string[]) => {
      const outcome = await principal.call('loadevents', {
        type: 'eventdata',
        schl: 'GRN',
        dtype: 'Events',
        data: [row],
      })
      expect(outcome).toMatchObject({ refused: [] })
    }
    await load('Y1', 'Others', 'GRN', 'Yoga', 'false', 'true', '1,3', '09:00', inDays(0), '10:00', inDays(60))
    // The title is set apart, so that everything else can be compared as a whole after the second
    // load.
    const { eventTitle: _, ...yoga } = store.first(CalendarEvents, { eventID: 'Y1' })!
    expect(yoga).toMatchObject({ eventReccur: true, eventAllDay: false, eventStartTime: '09:00' })
    // The row ends after the title. Days, times and dates must stay as they were, not be emptied.
    await load('Y1', 'Others', 'GRN', 'Yoga for all')
    expect(store.first(CalendarEvents, { eventID: 'Y1' })).toEqual({ ...yoga, eventTitle: 'Yoga for all' })
  })
})

describe('cards', () => {
  // Staff may see any card that is shown, so the last row, refused to a teacher, is the case of a
  // hidden card.
  test.each([
    ['parent', 'events-1', true],
    ['parent', 'handbook-1', true],
    ['parent', 'events-4', false],
    ['parent', 'staffHandbook-1', false],
    ['teacher', 'staffHandbook-1', true],
    ['teacher', 'events-4', false],
  ])('%s reads %s: %s', async (who, name, reads) => {
    const reader = await as(who)
    const _id = `GRN-card-${name}`
    reader.subscribe('schoolsother', 'GRN', 'sklevent')
    const card = await reader.call('getevent', _id)
    // The single card and the list go different ways to the reader, and have to agree on who may
    // see it.
    expect([!!card?.mainDesc, reader.holds(EventCards).some(each => each._id === _id)]).toEqual([reads, reads])
    // What isn't among the fields for readers stays away even from those who may read the card.
    expect(card?.intRef).toBeUndefined()
  })

  test('are born hidden, and show only when they are whole', async () => {
    const principal = await as('principal')
    // The card is asked to show at once and is complete, so it can be hidden only because new
    // cards are.
    const whole = { cardDesc: 'Short', mainDesc: '<p>Longer</p>', showHide: true }
    await principal.insert(EventCards, { _id: 'fete', intRef: 'Fete', cardTitle: 'Fete', subtype: 'Events', ...whole })
    expect(store.get(EventCards, 'fete')?.showHide).toBe(false)
    const show = (cardDesc: string, mainDesc: string) =>
      principal.update(EventCards, 'fete', { set: { showHide: true, cardDesc, mainDesc } })
    // Makes a text of exactly so many words, to try both sides of the limit: 41 are refused, 40
    // pass.
    const words = (count: number) => Array(count).fill('a').join(' ')
    await expect(show('Short', '')).rejects.toThrow(/are mandatory/)
    await expect(show('Longer', 'Short')).rejects.toThrow(/cannot be shorter/)
    await expect(show(words(41), words(50))).rejects.toThrow(/40 words/)
    await show(words(40), words(50))
  })

  test('keep two pictures of one name apart', async () => {
    const principal = await as('principal')
    for (const name of ['a', 'b']) {
      // Each record holds one picture in two sizes, and all have the same file name. Large and
      // small can therefore be matched only within their record, not by name.
      const attachURL = ['imageLoadL', 'imageLoadS'].map(directive => ({
        src: `/${name}-${directive}`,
        filename: 'image.jpg',
        directive,
      }))
      await principal.insert(CardPictures, { parentId: 'GRN-card-handbook-2', attachURL })
    }
    expect(picturesIn(store.find(CardPictures, { parentId: 'GRN-card-handbook-2' }))).toMatchObject([
      { large: '/a-imageLoadL', small: '/a-imageLoadS' },
      { large: '/b-imageLoadL', small: '/b-imageLoadS' },
    ])
  })
})

describe('a plan', () => {
  // Eight days after the first day of this week, which is a Sunday here, comes a Monday that still
  // lies ahead.
  const monday = addDays(weekOf(today()), 8)
  const plan = () =>
    ({ classId: classId('5', 'A'), subject: 'Art', planType: 'Weekly', startMonday: dateOf(monday) }) as const

  test('reaches the class only while it is final and shared', async () => {
    const [teacher, parent] = [await as('teacher'), await as('parent')]
    // The span reaches far enough to both sides to hold the plan, so only its state decides
    // whether the parent sees it.
    const [from, to] = [momentOn(inDays(-40)), momentOn(inDays(40))]
    parent.subscribe('planStudent', classId('5', 'A'), from, to, from, to)
    expect(parent.subscribe('planClass', classId('5', 'A'), from, to, from, to)).toBe(false)
    const shows = () => parent.holds(Plans).some(each => each._id === 'art')

    // The teacher claims that the plan is final and shared, under another name. None of this is
    // taken over: it begins as a draft and bears the name of the one signed in.
    await teacher.insert(Plans, { _id: 'art', ...plan(), status: 'final', share: true, teacherName: 'Somebody' })
    expect(store.get(Plans, 'art')).toMatchObject({ status: 'notStarted', teacherName: 'Asha Sundaram' })
    await expect(teacher.call('planShareChg', 'art', 'GRN')).rejects.toThrow(/is a draft/)
    // The status can't be written directly, only changed through its own call.
    await expect(teacher.update(Plans, 'art', { set: { status: 'final' } })).rejects.toThrow(refused)
    // The call is given the status that the plan has now and turns it over: "notStarted" makes it
    // final, "final" makes it a draft again.
    await teacher.call('planStatusChg', 'art', 'GRN', 'notStarted')
    await expect(teacher.update(Plans, 'art', { set: { monDay: 'Clay' } })).rejects.toThrow(/is final/)
    // Final alone isn't enough; the class sees it only after the next call has shared it.
    expect(shows()).toBe(false)
    await teacher.call('planShareChg', 'art', 'GRN')
    expect(shows()).toBe(true)
    await teacher.call('planStatusChg', 'art', 'GRN', 'final')
    expect(shows()).toBe(false)
    // The plan was shared before it became a draft and is seen again as soon as it is final,
    // without being shared anew.
    await teacher.call('planStatusChg', 'art', 'GRN', 'notStarted')
    expect(shows()).toBe(true)
    await expect((await as('nurse')).call('planDelete', 'art', 'GRN')).rejects.toThrow(refused)
    await teacher.call('planDelete', 'art', 'GRN')
  })

  test('begins on a Monday', async () => {
    // Takes a plan that is sound otherwise and moves it by one day.
    const tuesday = { ...plan(), startMonday: dateOf(addDays(monday, 1)) }
    await expect((await as('teacher')).insert(Plans, tuesday)).rejects.toThrow('Date has to be Monday')
  })

  test('is listed for any day of its week', async () => {
    const principal = await as('principal')
    const listed = async (from: string, to: string) =>
      (await principal.call('repTabularSklClassPlanData', 'GRN', from, to)).rlist
    // The plan is stored under its Monday, so asking for the Friday alone finds it only if the
    // whole week counts.
    const friday = addDays(monday, 4)
    expect((await listed(friday, friday)).flatMap(each => each.startMonday ?? [])).toEqual([dateOf(monday)])
    // Without bounds, all plans are listed.
    expect(await listed('', '')).toHaveLength(store.count(Plans))
    await expect(listed(friday, monday)).rejects.toThrow(/can’t be before/)
  })
})

test('a task is its participants’, who hear how it goes', async () => {
  // The teacher writes the task, the nurse has to do it, the librarian is kept informed, and
  // finance has no part in it.
  const [teacher, nurse, librarian, finance] = await Promise.all([
    as('teacher'),
    as('nurse'),
    as('librarian'),
    as('finance'),
  ])
  // The name is false on purpose: it must be replaced by the one from the employee's record, just
  // as the status "Completed" must become "Open".
  const members = {
    primaryId: listsOf('nurse').empIdf,
    infoIds: [listsOf('librarian').empIdf!],
    primaryName: 'Forged',
  }
  await teacher.insert(Tasks, {
    _id: 'kit',
    shortDesc: 'Kit',
    priority: 'High',
    todoBy: new Date(),
    status: 'Completed',
    ...members,
  })
  const task = () => store.get(Tasks, 'kit')
  // Letters may arrive a little after the save, so this asks again until the text is there.
  const heard = (who: string) => expect.poll(() => sentTo(`user-${who}`).map(letter => letter.body))
  expect(task()).toMatchObject({ status: 'Open', primaryName: listsOf('nurse').empName, creationBy: 'Asha Sundaram' })
  await heard('nurse').toContain('You have a part in the task “Kit”.')

  finance.subscribe('todoone', 'kit')
  // Finance may subscribe but gets nothing, as somebody who has no part in the task.
  expect(finance.holds(Tasks)).toEqual([])
  await expect(finance.update(Tasks, 'kit', { set: { status: 'Archive' } })).rejects.toThrow(refused)
  // Who takes part may change how the task goes, but not who else takes part.
  const takenOver = librarian.update(Tasks, 'kit', { set: { primaryId: listsOf('librarian').empIdf } })
  await expect(takenOver).rejects.toThrow('who takes part')
  await nurse.update(Tasks, 'kit', { set: { status: 'Started' } })
  // A save without modiDt leaves no name; the next one sends it and is signed with the nurse's, as
  // the record has it.
  expect(task()?.modiBy).toBeUndefined()
  await heard('teacher').toContain('The task “Kit” is now Started.')
  await nurse.update(Tasks, 'kit', { set: { statusDesc: 'Ordered', modiDt: new Date() } })
  expect(task()?.modiBy).toBe(listsOf('nurse').empName)
  await expect(teacher.update(Tasks, 'kit', { set: { shortDesc: 'Other' } })).rejects.toThrow(refused)
  const { empIdf: successor } = listsOf('finance')
  // Even the writer can't hand the task on while the nurse is still employed. The same save passes
  // below, once her status is off.
  await expect(teacher.update(Tasks, 'kit', { set: { primaryId: successor } })).rejects.toThrow(refused)
  // Goes past the rules and sets only the status, so nothing else that belongs to leaving takes
  // place.
  await store.change(() => void store.withoutRules.update(Employees, members.primaryId!, { set: { status: false } }))
  await teacher.update(Tasks, 'kit', { set: { primaryId: successor, modiDt: new Date() } })
  await heard('nurse').toContain('You no longer have a part in the task “Kit”.')
  await store.change(() => void store.withoutRules.update(Employees, members.primaryId!, { set: { status: true } }))
  // A note on the progress may be emptied again.
  await teacher.update(Tasks, 'kit', { set: { statusDesc: '' } })
  await teacher.update(Tasks, 'kit', { set: { todoBy: new Date('2040-01-05T10:00') } })
  await heard('finance').toContain('The task “Kit” is now to be done by Jan 5, 2040 10:00 AM.')

  // Taking part isn't enough to delete a task; the one who wrote it may.
  await expect(librarian.remove(Tasks, 'kit')).rejects.toThrow(refused)
  await teacher.remove(Tasks, 'kit')
  await heard('librarian').toContain('The task “Kit” has been deleted.')
})

test('a task for somebody without a sign-in is for its writer to tell, and can be completed after that one was deleted', async () => {
  const teacher = await as('teacher')
  const gone = { _id: 'GRN-E999', teacherID: 'E999', empID: 'E999', teacherName: 'Mira Sen' }
  // A copy of the nurse's record under another number gives an employee for whom no account
  // exists, so no notice can reach her.
  await store.change(() => store.put(Employees, { ...store.need(Employees, listsOf('nurse').empIdf), ...gone }))
  const task = { _id: 'fair', shortDesc: 'Fair', priority: 'High', todoBy: new Date(), status: 'Open' } as const
  // The teacher has to do it alone, so that the notice to pass on the news can only be about the
  // one in the team.
  await teacher.insert(Tasks, { ...task, primaryId: listsOf('teacher').empIdf, teamIds: [gone._id] })
  expect(store.find(Notices, { userId: 'user-teacher' }).map(each => each.data.post?.msg)).toContain(
    'Please tell those who aren’t signed in (Mira Sen): You have a part in the task “Fair”.',
  )
  await store.change(() => store.remove(Employees, gone._id))
  // The deleted colleague is still in the team. Since the team isn't changed, this doesn't stand
  // in the way, and her name is kept.
  await teacher.update(Tasks, 'fair', { set: { status: 'Completed' } })
  expect(store.get(Tasks, 'fair')).toMatchObject({ status: 'Completed', teamNames: ['Mira Sen'] })
  // An id that is added must be that of an employee.
  await expect(teacher.update(Tasks, 'fair', { set: { infoIds: ['GRN-nobody'] } })).rejects.toThrow('no employee')
})

test('an event of the next days is remembered by those whom it is for, once and as it is now', async () => {
  const [principal, parent, other] = [await as('principal'), await as('parent'), await as('parent2')]
  const cls = classNamed('6')._id
  // Counts only reminders of this event in the app, not the letters about its changes, which are
  // looked at through sentTo.
  const reminders = (person: typeof parent) =>
    person
      .holds('Notifications')
      .filter(({ about, courier }) => about?.id === 'trip' && courier === 'inAppMsgR')
      .flatMap(({ data }) => data.post ?? [])
  const event = {
    _id: 'trip',
    eventSchool: 'GRN',
    eventFor: [classNamed('5')._id],
    eventType: 'Others',
    eventTitle: 'A trip',
    eventReccur: false,
    eventAllDay: false,
    eventStartTime: '09:00',
    eventEndTime: '12:00',
    eventStart: dateOf(addDays(today(), 1)),
    eventEnd: dateOf(addDays(today(), 1)),
  }
  await principal.insert(CalendarEvents, event)
  expect(reminders(parent)).toMatchObject([{ sub: 'A trip', tdate: momentOn(event.eventStart, '09:00') }])
  await principal.update(CalendarEvents, 'trip', { set: { eventStartTime: '10:00' } })
  // The daily run finds a reminder there already. It must leave one, with the new time of 10:00,
  // and not add a second.
  await store.change(() => daily(store))
  expect(reminders(parent)).toMatchObject([{ tdate: momentOn(event.eventStart, '10:00') }])
  await principal.update(CalendarEvents, 'trip', { set: { eventEndTime: '11:00' } })
  expect(reminders(parent)).toMatchObject([
    { endt: momentOn(event.eventStart, '11:00'), msg: expect.stringContaining('Ishaan') },
  ])
  // The parent has a child in each of the two classes. The reminder stays a single one but now
  // names the other child.
  await principal.update(CalendarEvents, 'trip', { set: { eventEndTime: '12:00', eventFor: [classNamed('2')._id] } })
  expect(reminders(parent)).toMatchObject([{ msg: expect.stringContaining('Diya') }])
  await principal.update(CalendarEvents, 'trip', { set: { eventFor: event.eventFor } })
  // Eight days ahead is too far off for a reminder, so the one that was set has to go.
  const later = dateOf(addDays(today(), 8))
  await principal.update(CalendarEvents, 'trip', { set: { eventStart: later, eventEnd: later } })
  expect(reminders(parent)).toEqual([])
  // The newest letter comes first.
  const last = () => sentTo('user-parent')[0]?.body
  expect(last()).toMatch(/^Ishaan Krishnan: “A trip” is now on .* \(was /)
  await principal.remove(CalendarEvents, 'trip')
  expect(last()).toMatch(/“A trip” .* doesn’t take place/)
  await principal.insert(CalendarEvents, { ...event, eventStartTime: '10:00' })
  // Writes the same days once more: saving without a change must not double the reminder.
  await principal.update(CalendarEvents, 'trip', { set: { eventStart: event.eventStart, eventEnd: event.eventEnd } })
  expect(reminders(parent)).toHaveLength(1)

  // A club that meets on one day of the week.
  const club = {
    eventReccur: true,
    eventDOW: `${weekdayOf(addDays(today(), 2))}`,
    eventEnd: dateOf(addDays(today(), 90)),
  }
  // The event begins tomorrow, but its weekday first comes the day after. The reminder has to name
  // that day, with the event's hours, and not the first day of the series.
  await principal.update(CalendarEvents, 'trip', { set: club })
  expect(reminders(parent)).toMatchObject([
    { tdate: momentOn(addDays(today(), 2), '10:00'), endt: momentOn(addDays(today(), 2), '12:00') },
  ])
  // Eight days on, the club's next day is the ninth, which is tomorrow by the new clock. Only the
  // date is replaced, so timers go on running.
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(addDays(today(), 8), '00:01') })
  await store.change(() => daily(store))
  // The reminder for the past week is gone, and today() already follows the changed clock.
  expect(reminders(parent)).toMatchObject([{ tdate: momentOn(addDays(today(), 1), '10:00') }])
  vi.useRealTimers()

  await principal.update(CalendarEvents, 'trip', { set: { eventFor: [cls] } })
  // The event has moved to another class, so the parent loses the reminder and gets a letter that
  // it is no longer meant for the child.
  expect([reminders(parent), reminders(other)]).toEqual([[], []])
  expect(last()).toMatch('is no longer for you')
})

test('a change is told of all days of an event, also while it lasts', async () => {
  const principal = await as('principal')
  const last = () => sentTo('user-parent')[0]?.body
  const [first, second, third] = [1, 2, 3].map(ahead => addDays(today(), ahead)) as [string, string, string]
  // Addressed to the whole school, so that the parent hears of each of these events.
  const whole = { eventSchool: 'GRN', eventFor: ['GRN'], eventType: 'Others', eventAllDay: true }
  const closure = { _id: 'rain', ...whole, eventTitle: 'Closed: rain', eventReccur: false }
  await principal.insert(CalendarEvents, { ...closure, eventStart: dateOf(first), eventEnd: dateOf(second) })
  const series = { eventReccur: true, eventStart: dateOf(today()), eventEnd: dateOf(addDays(today(), 90)) }
  // The weekdays are taken from tomorrow and the day after, so the series always has a day soon.
  const [weekday, next] = [first, second].map(weekdayOf) as [number, number]
  await principal.insert(CalendarEvents, {
    _id: 'club',
    ...whole,
    eventTitle: 'Club',
    ...series,
    eventDOW: `${weekday}`,
  })
  await principal.update(CalendarEvents, 'club', { set: { eventDOW: `${next}` } })
  expect(last()).toContain(`“Club” is now on ${weekdayNames[next]}s until`)
  // The start is now ahead, so the letter has to name it too; before, the weekday and the end were
  // enough.
  await principal.update(CalendarEvents, 'club', { set: { eventStart: dateOf(addDays(today(), 30)) } })
  expect(last()).toContain(`“Club” is now on ${weekdayNames[next]}s from ${formatDay(addDays(today(), 30))} until`)
  // Whoever makes a change isn't told of it.
  expect(sentTo('user-principal').filter(each => each.body.includes('Club'))).toEqual([])

  const hour = { eventAllDay: false, eventStartTime: '08:00', eventEndTime: '09:00' }
  await principal.insert(CalendarEvents, {
    _id: 'visit',
    ...whole,
    ...hour,
    eventTitle: 'Visit',
    eventReccur: false,
    eventStart: dateOf(second),
    eventEnd: dateOf(second),
  })
  await principal.update(CalendarEvents, 'visit', { set: { eventStartTime: '08:30' } })
  // Only the hour has changed, and the letter gives the new one and the old.
  expect(last()).toContain('08:30 (was')

  // At this hour the visit, from 08:30 to 09:00, is over, while the closure still lasts for the
  // rest of the day.
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(second, '11:00') })
  const office = await as('principal')
  await office.remove(CalendarEvents, 'visit')
  // Still the letter from before: removing what is over tells nobody.
  expect(last()).toContain('08:30 (was')
  await office.update(CalendarEvents, 'rain', { set: { eventEnd: dateOf(third) } })
  // The letter names all days from the first, though that one has passed already.
  expect(last()).toContain(`is now on ${formatDay(first)} to ${formatDay(third)}`)
  await office.remove(CalendarEvents, 'rain')
  expect(last()).toContain('doesn’t take place')
  vi.useRealTimers()
})

test('whose child has left the school hears no more of its events', async () => {
  const principal = await as('principal')
  const event = { _id: 'fête', eventSchool: 'GRN', eventFor: ['GRN'], eventType: 'Others', eventTitle: 'Fête' }
  const days = { eventReccur: false, eventAllDay: true, eventStart: day(1), eventEnd: day(1) }
  await principal.insert(CalendarEvents, { ...event, ...days })
  // Counts letters about this event only, since the child's leaving may bring others.
  const heard = (person: string) => sentTo(`user-${person}`).filter(({ body }) => body.includes('Fête')).length
  await principal.call('exitStd', { idSelected: listsOf('student').stdlistKey![0]!, lastDate: day(-1) })
  await principal.update(CalendarEvents, 'fête', { set: { eventStart: day(2), eventEnd: day(2) } })
  await principal.remove(CalendarEvents, 'fête')
  // The new date and the removal make two letters for the parent, who has another child at the
  // school. The student who left gets none.
  expect([heard('parent'), heard('student')]).toEqual([2, 0])
})

test('a teacher who is put back into a class has her lessons there, though the timetable was changed meanwhile', async () => {
  const principal = await as('principal')
  const [cls, { empId = '', empIdf: teacherId = '' }] = [classNamed('5')._id, listsOf('teacher')]
  const lessons = () => store.count(TeachingSlots, { classId: cls, teacherId })
  const before = lessons()
  await principal.call('removeTeacher', empId, cls, 'GRN', 'remove')
  // Saves each period of the class while the teacher is away. Her lessons must not be lost by
  // this, although she can't be given any at that moment.
  for (const { _id } of store.find(TimetablePeriods, { eventFor: cls }))
    await principal.update(TimetablePeriods, _id, { set: { eventEnd: dateOf(addDays(today(), 60)) } })
  await principal.call('insertTeachersToClass', { schoolID: 'GRN', class: cls, teacherID: teacherId, role: 'Teacher' })
  // The second value makes sure that there were lessons at all, as 0 would equal 0.
  expect([lessons(), before > 0]).toEqual([before, true])
})

test('what an employee who leaves was to do is told to those who count on it, and the own online room is closed to the class', async () => {
  const [principal, teacher, parent] = [await as('principal'), await as('teacher'), await as('parent')]
  const { empIdf = '' } = listsOf('teacher')
  const cls = classNamed('5')._id
  // A meeting with a link on every day of the week, created by the teacher: the kind of event that
  // leads into her own room.
  const event = {
    _id: 'doubts',
    eventSchool: 'GRN',
    eventFor: [cls],
    eventType: 'Meeting',
    eventTitle: 'Doubts with Asha',
    eventURL: 'https://meet.example/own-room',
    eventReccur: true,
    eventDOW: '0,1,2,3,4,5,6',
    eventAllDay: true,
    eventStart: dateOf(today()),
    eventEnd: dateOf(addDays(today(), 30)),
  }
  await teacher.insert(CalendarEvents, event)
  // The same event as a holiday. Its link leads to no meeting room, so it has to stay open when
  // she leaves.
  await teacher.insert(CalendarEvents, {
    ...event,
    _id: 'holi',
    eventType: 'Holiday',
    eventURL: 'https://school.example/holi',
  })
  const task = { _id: 'paint', shortDesc: 'Paint', priority: 'High', todoBy: new Date(), status: 'Open' } as const
  await principal.insert(Tasks, { ...task, primaryId: empIdf })
  parent.subscribe('eventsAll', cls)
  // Reads what the parent holds and not what is stored, because the link is taken out only on the
  // way to the reader.
  const links = () => ['doubts', 'holi'].map(id => parent.holds(CalendarEvents).find(each => each._id === id)!.eventURL)
  expect(links()).toEqual(['https://meet.example/own-room', 'https://school.example/holi'])

  // Her last day was yesterday, so she counts as gone at once and the parent's open subscription
  // must lose the link.
  await principal.call('removeEmp', { idSelected: empIdf, lastDate: dateOf(addDays(today(), -1)) })
  expect(links()).toEqual([undefined, 'https://school.example/holi'])
  // The principal wrote the task and manages events and timetable, so all three messages come
  // together here.
  const told = sentTo('user-principal').map(each => each.body)
  for (const text of ['“Paint”, has left', '“Doubts with Asha”', 'The timetable of 5-A'])
    expect(told).toContainEqual(expect.stringContaining(text))
  // The next one who leaves has nothing to do with it.
  await principal.call('removeEmp', {
    idSelected: listsOf('librarian').empIdf!,
    lastDate: dateOf(addDays(today(), -1)),
  })
  // Still one letter: when the librarian leaves, the teacher's room isn't told of again.
  expect(sentTo('user-principal').filter(each => each.body.includes('“Doubts with Asha”'))).toHaveLength(1)
  // By saving it, the principal becomes the creator of the event, which opens the link to families
  // again.
  await principal.update(CalendarEvents, 'doubts', { set: { eventURL: 'https://meet.example/school' } })
  expect(links()).toEqual(['https://meet.example/school', 'https://school.example/holi'])
})
