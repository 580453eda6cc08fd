/*
 * Fills the sample school with campaigns, about two months of check-ins and what the counsellor
 * did about them. Check-ins are written through keepCheckIn and notes are handed to takeUp, the
 * same functions the application has for them. Chance decides most moods and stories, but who asks
 * for help follows a fixed rhythm of days. Dates are counted from today, so the sample stays
 * recent.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { addDays, daysBetween, weekdayOf } from '../../contract/days.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { HelpActions, HelpNotes, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import type { Feeling, Mood } from '../../contract/wellbeing/records.ts'
import { yesOrNo } from '../../contract/words.ts'
import { createdByEmployee } from '../core/rights/writer.ts'
import type { Sample } from '../sample/sample.ts'
import { sampleCampaigns } from './campaigns/sample.ts'
import { keepCheckIn, type Person } from './checkIns.ts'
import { takeUp } from './help.ts'

/**
 * followUp goes through the help requests in the store, so it has to run after the check-ins that
 * ask for help.
 */
export default function wellbeing(sample: Sample) {
  sampleCampaigns(sample)
  checkIns(sample)
  followUp(sample)
}

type Story = Pick<Feeling, 'reason' | 'story'>

/**
 * Sorted by who speaks and by tone, so that a story fits both the person and the mood drawn for
 * the check-in.
 */
const stories: Record<Person['recType'], Record<'bright' | 'low', Story[]>> = {
  Student: {
    bright: [
      { reason: 'School', story: 'We built a volcano in science.' },
      { reason: 'School', story: 'Our house won the relay.' },
      { reason: 'Friend', story: 'My best friend sits next to me now.' },
      { reason: 'Family', story: 'My grandparents have come to stay.' },
      { reason: 'Teacher', story: 'My essay was read out.' },
    ],
    low: [
      { reason: 'School', story: 'There are three tests this week.' },
      { reason: 'Friend', story: 'They did not let me play in the break.' },
      { reason: 'Family', story: 'My father is away for a month.' },
      { reason: 'Student', story: 'Somebody hides my things on the bus.' },
    ],
  },
  Staff: {
    bright: [
      { reason: 'Student', story: 'The whole class handed in its projects.' },
      { reason: 'School', story: 'The new timetable suits me.' },
    ],
    low: [
      { reason: 'School', story: 'Too many substitutions this week.' },
      { reason: 'Family', story: 'My mother is in hospital.' },
    ],
  },
}

/**
 * Repeating a mood makes it likelier. With an even draw, Happy comes up twice as often as Excited,
 * and among the low moods Ok comes three times as often as Angry.
 */
const bright: Mood[] = ['Excited', 'Happy', 'Happy']
const low: Mood[] = ['Ok', 'Ok', 'Ok', 'Sad', 'Sad', 'Angry', 'Scared']

/** The school days of two months until yesterday, with a dip around the tests. A few of each class answer every day. */
function checkIns(sample: Sample) {
  const { store, all, pick, some, at, today, year } = sample
  const classes = store.find(Classes, { schoolID: 'GRN', year, typeOfClass: 'Main' }).map(aClass =>
    (aClass.studentList ?? []).map(
      ({ _id = '', studentName = '' }): Person => ({
        recType: 'Student',
        recId: _id,
        name: studentName,
        classes: [aClass._id],
        classDetail: [className(aClass)],
      }),
    ),
  )
  const staff = all(Employees)
    .filter(each => each.schoolID === 'GRN')
    .map(
      (each): Person => ({ recType: 'Staff', recId: each._id, name: each.teacherName, classes: [], classDetail: [] }),
    )

  // Offsets run from -59 to -1, so today has no check-ins yet. Weekdays 0 and 6 are dropped as the
  // weekend.
  const schoolDays = Array.from({ length: 59 }, (_, day) => day - 59).filter(
    offset => ![0, 6].includes(weekdayOf(addDays(today, offset))),
  )
  for (const [turn, offset] of schoolDays.entries()) {
    const regDate = addDays(today, offset)
    // Counts the school days still to come in the list, 0 for the last one. Counting from the end
    // ties the requests for help to the most recent days, however many weekends lie between.
    const toCome = schoolDays.length - 1 - turn
    // The dip covers the offsets -17 to -10, where 55 in 100 answers are bright instead of 78.
    const happiness = offset > -18 && offset < -9 ? 0.55 : 0.78
    const given = { schoolId: 'GRN', regDate, half: 'Pre' } as const
    // One student for each class when there are more than 20 classes, otherwise four, which keeps
    // a large school from multiplying the records. Staff come last, and the next step relies on
    // that.
    const people = [...classes.flatMap(members => some(members, classes.length > 20 ? 1 : 4)), ...some(staff, 8)]
    // Not left to chance, so that both lists have open requests, whichever day of the week it is.
    const askers = [toCome % 3 === 0 && pick(people), toCome % 8 === 1 && people.at(-1)]
    for (const [index, person] of people.entries()) {
      // Minutes stay between 10 and 59, always two digits: the person at index 49 answers at
      // 07:59, the one at index 50 at 07:10 again.
      const creationDate = at(offset, `07:${10 + (index % 50)}`)
      const needsHelp = askers.includes(person)
      // For whoever asks for help the happiness is 0, so the mood is sure to be a low one. Only
      // low moods carry an answer about help, and a bright one would lose the request.
      keepCheckIn(
        store,
        { ...given, creationDate, userId: index % 3 ? 'user-student' : 'user-parent' },
        person,
        feelingOf(sample, person, needsHelp ? 0 : happiness, needsHelp),
      )
    }
  }
}

/**
 * Draws one answer. The tone is settled first because mood, story and the question about help all
 * depend on it. Parts that don't apply are left out of the record rather than set to empty values.
 */
function feelingOf({ chance, pick }: Sample, { recType }: Person, happiness: number, needsHelp: boolean): Feeling {
  const isBright = chance() < happiness
  // Whoever asks for help also gives a reason; of the others about 8 in 100 do.
  const tells = needsHelp || chance() < 0.08
  const isUnwell = chance() < 0.03
  return {
    mood: pick(isBright ? bright : low),
    ...(tells && pick(stories[recType][isBright ? 'bright' : 'low'])),
    ...(!isBright && { help: needsHelp ? pick(['Yes1', 'Yes1', 'Yes2'] as const) : 'No' }),
    unwell: yesOrNo(isUnwell),
    ...(isUnwell && { temperature: pick([99.1, 99.8, 100.4]), symptoms: pick(['Cough', 'Sore throat', 'Headache']) }),
  }
}

/** The counsellor has seen those who asked a while ago, and has closed the oldest requests. */
function followUp({ store, add, as, at, day, today }: Sample) {
  for (const { _id, schoolId, recId, recType, name, latestReqDt } of store.find(HelpRequests)) {
    // The meeting is on the day after the latest request, as an offset from today: a request of 12
    // days ago gives -11.
    const met = daysBetween(today, latestReqDt) + 1
    // Requests of the last ten days stay untouched, so the list keeps some that nobody has taken
    // up.
    if (met > -10) continue
    // True for requests that are at least 37 days old: 37 days ago gives -36, while 36 days ago
    // gives -35 and stays open.
    const isOver = met < -35
    const entry = {
      schoolId,
      recId,
      recType,
      name,
      noteDt: day(met),
      ...createdByEmployee(as('counsellor'), at(met, '14:00')),
    }
    const notes = '<p>We talked for half an hour about what weighs most, and about who could help.</p>'
    takeUp(store, add(HelpNotes, { ...entry, _id: `${_id}-note`, notes }))
    // Due three weeks after the meeting, so an action may lie ahead or be overdue: a meeting at
    // -11 makes it due in 10 days, one at -30 made it due 9 days ago.
    add(HelpActions, {
      ...entry,
      _id: `${_id}-action`,
      doneByDt: day(met + 21),
      notes: '<p>Meet again after three weeks.</p>',
      ...(isOver ? { status: 'Closed', statusComment: '<p>Much better now.</p>' } : { status: 'Open' }),
    })
    // Closed an hour after the note was written, under the same condition as the action, so the
    // two agree.
    if (isOver) store.update(HelpRequests, _id, { set: { status: 'Closed', closedDt: at(met, '15:00') } })
  }
}
