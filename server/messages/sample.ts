/*
 * Fills a sample school with messages at different stages: published news and homework, comments
 * on them, messages that wait for approval, and two that were refused. Lists of short tuples say
 * how many days ago somebody wrote what to whom. A tuple becomes a record in layers, first the
 * writer's defaults, then the audience, then the extras, so a later layer overrides an earlier
 * one. The order of the steps matters, because comments look up published messages by subject and
 * refusals are drawn from the waiting messages already stored.
 */
import { Accounts } from '../../contract/accounts/kinds.ts'
import { weekdayOf } from '../../contract/days.ts'
import { Badges } from '../../contract/diary/kinds.ts'
import { commentOn } from '../../contract/messages/comments.ts'
import { PublishedMessages, Refusals, WaitingMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { refusal } from '../../contract/messages/refusal.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'
import { announce } from './messages.ts'
import { refusalOf } from './refusals.ts'

/**
 * In milliseconds, to be added to what getTime returns.
 */
const hour = 3_600_000
/**
 * The default for stdTeachMsg below, where an audience isn't narrowed to students or teachers
 * alone.
 */
const everyone = ['Students', 'Teachers']

/** Published messages, and those that wait for approval. */
export default function messages(sample: Sample) {
  const { store, add, at } = sample
  // Sorted by days ago, so GRN-message-1 is among the newest. The sort is stable, so on the same
  // day news comes before homework. Homework skips some weekdays, so which number an older message
  // gets depends on the day on which the sample is made. Find messages by subject rather than by
  // number.
  const published = [...news(sample), ...homework(sample)].sort((a, b) => a[0] - b[0])
  // The extras come last so that they can replace defaults such as msgType "WebApp" or msgComment
  // true. An undefined subject or an empty text leaves its field out altogether. The text is put
  // between paragraph tags here, which is why the one with a list closes the paragraph before the
  // list and opens another after it.
  for (const [index, [daysAgo, writer, audience, subject, text, more]] of published.entries())
    add(PublishedMessages, {
      _id: `GRN-message-${index + 1}`,
      ...written(sample, writer, daysAgo),
      ...audience,
      creationDateChg: at(-daysAgo, '10:00'),
      apprId: 'user-principal',
      ...(subject && { msgSubject: subject }),
      ...(text && { message: `<p>${text}</p>` }),
      ...more,
    })
  // Older messages were read long ago, and homework on the day that it was set.
  for (const message of store.find(PublishedMessages, {
    creationDateChg: { $gt: at(-5, '00:00') },
    msgType: { $nin: ['HomeWork', 'TodayInClass'] },
  }))
    announce(store, message)
  // Only after the loop above, which would otherwise announce recent comments as messages of their
  // own.
  comments(sample)
  waiting(sample)
  refusals(sample)
}

/**
 * Also the end of an account's id: "nurse" is looked up as user-nurse, so a new writer needs such
 * an account as well as an entry in writers.
 */
type Writer = 'principal' | 'teacher' | 'parent' | 'student' | 'nurse'
type Sent = [
  daysAgo: number,
  writer: Writer,
  audience: Partial<Message> & { appr: string },
  subject: string | undefined,
  text: string,
  more?: Partial<Message>,
]

/**
 * The role in which somebody writes, and the line that readers see. The nurse writes as a teacher
 * but names no class, as the one message from there goes to the management.
 */
const writers: Record<Writer, Pick<Message, 'msgRole' | 'msgFrom'>> = {
  principal: { msgRole: 'SchoolAdmin', msgFrom: 'from Green Valley' },
  teacher: { msgRole: 'Teacher', msgFrom: 'from Teacher of Class 5 A' },
  parent: { msgRole: 'Parent', msgFrom: 'from Parent of Ishaan Krishnan in Class 5 A' },
  student: { msgRole: 'Student', msgFrom: 'from Student of Class 5 A' },
  nurse: { msgRole: 'Teacher', msgFrom: 'from Teacher' },
}

/**
 * What messages have in common whoever gets them. They are written at 09:00, and the published
 * ones get 10:00 of the same day as creationDateChg, so they never seem published before they were
 * written.
 */
function written({ get, at }: Sample, writer: Writer, daysAgo: number) {
  const { _id, profile } = get(Accounts, `user-${writer}`)
  return {
    school: 'GRN',
    creationId: _id,
    creationBy: profile?.userName,
    creationDate: at(-daysAgo, '09:00'),
    ...writers[writer],
    msgType: 'WebApp',
    msgComment: true,
  }
}

/** To whom messages go, named as the school's people are. */
function audiences({ student, employee, year }: Sample) {
  // With the name "5-A" this gives "GRN-", the sample's year and "-5-A", so class ids follow the
  // year of the sample.
  const id = (name: string) => `GRN-${year}-${name}`
  // The ids say who gets the message, and msgFor1 holds the same people in the same order as
  // readable text, the name followed by the id in brackets.
  const students = (names: string[]) => ({
    msgStudent: names.map(name => student(name).studentID),
    msgFor1: names.map(name => `${name}(${student(name).studentID})`),
  })
  const employees = (names: string[]) => ({
    msgTeacher: names.map(name => employee(name).teacherID),
    msgFor1: names.map(name => `${name}(${employee(name).teacherID})`),
  })
  // In appr stands who approves: the class for what stays within one class, and the school, GRN,
  // for what goes to the whole school, several classes, employees or the management.
  return {
    school: (stdTeachMsg = everyone) => ({ msgFor: 'Admin', msgSchool: 'GRN', appr: 'GRN', stdTeachMsg }),
    class: (name: string, stdTeachMsg = everyone) => ({
      msgFor: 'Class',
      msgClass: [id(name)],
      msgFor1: [name],
      appr: id(name),
      stdTeachMsg,
    }),
    // No single class could approve for several, so appr is the school although msgClass lists
    // classes.
    classes: (...names: string[]) => ({
      msgFor: 'Admin1',
      msgClass: names.map(id),
      msgFor1: names,
      appr: 'GRN',
      stdTeachMsg: everyone,
    }),
    // The class in appr is fixed, whichever names are passed, so name only students of 5-A here.
    // The same class is fixed for teachers below.
    students: (...names: string[]) => ({ msgFor: 'Student', ...students(names), appr: id('5-A') }),
    employees: (...names: string[]) => ({ msgFor: 'Admin2', ...employees(names), appr: 'GRN' }),
    teachers: (...names: string[]) => ({ msgFor: 'Teacher', ...employees(names), appr: id('5-A') }),
    management: { msgFor: 'Mgmt', appr: 'GRN' },
  }
}

/**
 * Entries needn't be in order, as the caller sorts them. The age decides more than the date,
 * though: what is at most five days old is announced too, so "Reading week" at 5 is, and the badge
 * at 6 is not.
 */
function news(sample: Sample): Sent[] {
  const { day, at, get } = sample
  const to = audiences(sample)
  const file = (name: string) => sampleFile(name, 'otherLoad')
  // The badge has to be stored before this runs. The empty defaults only fill in fields that it
  // lacks.
  const { desc = '', badgeUrl = '', points } = get(Badges, 'GRN-badge-MENTOR')
  // The message carries its own copy of the badge's details beside the id.
  const badge = { badgeId: 'MENTOR', desc, badgeUrl, points }
  // For kinds whose words stand in sms. Their entries therefore have no subject and an empty text,
  // and so get neither msgSubject nor message.
  const text = (kind: string, sms: string, more?: Partial<Message>) => ({ msgType: kind, sms, ...more })
  return [
    [
      1,
      'principal',
      to.school(),
      'Annual day rehearsals',
      'The rehearsals begin on Monday after the last period. <b>Please bring</b></p><ul><li>your costume</li><li>water</li><li>a good mood</li></ul><p>The plan is attached.',
      { attachURL: [file('Annual day.jpg'), file('What to bring.pdf')], targetDate: day(2) },
    ],
    [
      2,
      'teacher',
      to.class('5-A'),
      'Bring a leaf',
      'Please bring a leaf from your street for tomorrow’s science lesson.',
      { targetDate: day(1) },
    ],
    [
      2,
      'teacher',
      to.students('Ishaan Krishnan', 'Kabir Anand'),
      'Well done at the science fair',
      'Your volcano was the talk of the hall.',
      { msgType: 'Reco', apprType: 'Academics', targetDate: day(-3), attachURL: [file('Science fair.jpg')] },
    ],
    [
      3,
      'parent',
      to.teachers('Asha Sundaram'),
      'Ishaan’s glasses',
      'Ishaan forgot his glasses. May he sit in front today?',
    ],
    [
      3,
      'principal',
      to.employees('Anjali Thomas', 'Ravi Kulkarni', 'Usha Pillai'),
      'Health week',
      'Please send me your plans for the health week by Friday.',
    ],
    [
      3,
      'principal',
      to.employees('Ramesh Yadav'),
      'New bus',
      'Your new bus arrives on Thursday.',
      { attachURL: [file('New bus.jpg')] },
    ],
    [
      3,
      'principal',
      to.employees('Kavita Nair', 'Dinesh Agarwal', 'Pooja Malhotra'),
      'Open day',
      'We need two stands in the entrance hall. Who takes which?',
    ],
    [4, 'principal', to.school(), undefined, '', text('Notification', 'School closes at noon on Friday.')],
    [
      5,
      'teacher',
      to.class('5-A'),
      'Reading week',
      'Every child reads one story aloud this week.',
      { validFrom: at(-1), validTo: at(4) },
    ],
    [2, 'parent', to.management, 'The new bus stop', 'Thank you! It makes our mornings much easier.'],
    [
      6,
      'principal',
      to.employees('Asha Sundaram'),
      'Thank you',
      'For looking after our newest colleagues.',
      { msgType: 'Badge', badge, validFrom: at(-6) },
    ],
    [7, 'principal', to.school(['Teachers']), 'Staff meeting', 'We meet on Wednesday at 15:30 in the library.'],
    [
      8,
      'principal',
      to.school(),
      'Parents’ evening',
      'We look forward to seeing you in the hall.',
      { targetDate: day(6) },
    ],
    [
      9,
      'principal',
      to.classes('2-A', '5-A', '8-A'),
      'Garden day',
      'These classes plant the new beds together.',
      { attachURL: [file('School garden.jpg')] },
    ],
    [10, 'principal', to.school(), undefined, '', text('SMS', 'Buses run 20 minutes late today because of the rain.')],
    [
      11,
      'principal',
      to.school(),
      undefined,
      '',
      text('VoiceSMS', 'Our morning assembly, for all who missed it.', {
        vtype: 'mp4',
        vl: file('Morning assembly.mp4').src,
      }),
    ],
    [
      12,
      'principal',
      to.school(),
      undefined,
      '',
      text('SMSVoice', 'This is how the new bell sounds.', { audioURL: file('School bell.wav').src }),
    ],
    [
      13,
      'principal',
      to.school(['Students']),
      'Dress code',
      'The dress code for the new term is attached.',
      { msgType: 'Mail', attachURL: [file('Dress code.pdf')], msgComment: false },
    ],
    [
      14,
      'principal',
      to.school(),
      'Sports day',
      'Thank you all for a wonderful day.',
      { attachURL: [file('Sports day.jpg')] },
    ],
  ]
}

/**
 * Taken in turn by homework, one for each day counted, and begun again after the last.
 */
const tasks = [
  ['Mathematics', 'Exercises 4 to 9 on page 32.'],
  ['English', 'Write half a page about your weekend.'],
  ['Science', 'Draw the parts of a flower and name them.'],
  ['Social studies', 'Find three rivers on the map.'],
  ['Hindi', 'Learn the poem by heart.'],
] as const

/** The last weeks of homework, and what the classes did. */
function homework(sample: Sample): Sent[] {
  const { class: toClass } = audiences(sample)
  // Index 0 is yesterday and 35 is 36 days ago. Each day gives a list of two messages or none, and
  // flat joins these lists by one level, which leaves the tuples whole.
  return Array.from({ length: 36 }, (_, index): Sent[] => {
    const daysAgo = index + 1
    // Days with these weekday numbers get nothing, but they still use up their index, so the
    // subject and class of the other days don't move.
    if ([0, 6].includes(weekdayOf(sample.day(-daysAgo)))) return []
    const [subject, text] = tasks[index % tasks.length]!
    // Every third index, from 0 on, is homework for 4-A. Index 7, for instance, is 8 days ago: 7 %
    // 5 is 2, so Science, and 7 % 3 is 1, so 5-A.
    const name = index % 3 ? '5-A' : '4-A'
    // Homework is due the day after it was set: set 3 days ago, it has the target day -2. What was
    // done in class is told to 5-A even on days when the homework is for 4-A.
    return [
      [daysAgo, 'teacher', toClass(name), subject, text, { msgType: 'HomeWork', targetDate: sample.day(1 - daysAgo) }],
      [
        daysAgo,
        'teacher',
        toClass('5-A'),
        subject,
        'We went through the homework and began a new chapter.',
        { msgType: 'TodayInClass' },
      ],
    ]
  }).flat()
}

/**
 * Builds a comment without storing it, so that it can be added as published or as waiting.
 */
function commented(sample: Sample, subject: string, writer: Writer, comment: string, hoursLater: number) {
  // The subject has to match a published message to the letter, typographic apostrophes included,
  // or the next lines fail on undefined.
  const of = sample.all(PublishedMessages).find(each => each.msgSubject === subject)!
  // Only the writer's id and name are used, so the 0 days have no effect.
  const { creationId, creationBy } = written(sample, writer, 0)
  // Counted from when the message was written: 2 hours after 09:00 is 11:00 on that same day.
  const at = new Date(of.creationDate!.getTime() + hoursLater * hour)
  const { role } = sample.as(writer).asker
  return { ...commentOn(of, comment, { creationId, creationBy }, role), creationDate: at, creationDateChg: at }
}

function comments(sample: Sample) {
  const said = [
    ['Annual day rehearsals', 'parent', 'Can parents help with the costumes?'],
    ['Annual day rehearsals', 'teacher', 'Yes, we meet on Saturday at ten.'],
    ['Bring a leaf', 'student', 'Does it have to be green?'],
    ['Parents’ evening', 'parent', 'We will be there.'],
  ] as const
  // Starting at 2 hours puts the first comment at 11:00, after its message's 10:00, and one hour
  // more for each keeps the answer about costumes after the question.
  for (const [index, [subject, writer, text]] of said.entries())
    sample.add(PublishedMessages, {
      _id: `GRN-comment-${index + 1}`,
      ...commented(sample, subject, writer, text, index + 2),
    })
}

function waiting(sample: Sample) {
  const { add, at } = sample
  const to = audiences(sample)
  const garden = { attachURL: [sampleFile('School garden.jpg', 'otherLoad')] }
  // Both fields belong together: the status marks the message as refused, and the description
  // holds the reason, who refused and when. The time is the one that refusals uses for its
  // records.
  const refused = (reason: string) => ({
    status: 'Rejected',
    statusDesc: refusal(reason, 'principal', at(-1, '11:00')),
  })
  // These have no creationDateChg or apprId, unlike the published ones, since nobody has approved
  // them yet.
  const messages: Sent[] = [
    [1, 'teacher', to.class('5-A'), 'Visit to the observatory', 'We visit the observatory on Thursday.'],
    [
      1,
      'parent',
      to.class('5-A'),
      'Lost water bottle',
      'A blue bottle went home in the wrong bag. Has anybody seen it?',
    ],
    [1, 'student', to.class('5-A'), 'Chess in the break', 'Who wants to play chess in the break?'],
    [1, 'parent', to.management, 'The gate in the morning', 'Could the side gate open earlier? The queue is long.'],
    [1, 'teacher', to.class('4-A'), 'Our garden', 'This is how far our beans have come.', garden],
    [2, 'nurse', to.management, 'Eye tests', 'May the eye tests of classes 1 to 4 take place next week?'],
    [3, 'teacher', to.class('5-A'), 'Pizza on Friday', 'Who brings what?', refused('The kitchen has to agree first')],
    [3, 'student', to.class('5-A'), 'Swap cards', 'I have 20 doubles.', refused('Please swap them in the break')],
  ]
  for (const [index, [daysAgo, writer, audience, msgSubject, text, more]] of messages.entries())
    add(WaitingMessages, {
      _id: `GRN-waiting-${index + 1}`,
      ...written(sample, writer, daysAgo),
      ...audience,
      msgSubject,
      message: `<p>${text}</p>`,
      ...more,
    })
  // A comment can wait for approval like a message. Its message has to be published already, here
  // 5 days ago at 09:00, which puts the comment at 14:00.
  const comment = commented(sample, 'Reading week', 'parent', 'May it be a story in another language?', 5)
  add(WaitingMessages, { _id: 'GRN-waiting-comment', ...comment })
}

/**
 * Keeps a record of each refusal beside the refused message, as the rules do when an approver
 * refuses one. It has to run after waiting, or it finds nothing to record.
 */
function refusals({ add, all, at, get }: Sample) {
  const by = get(Accounts, 'user-principal').profile!.userName!
  const refused = all(WaitingMessages).filter(message => message.status === 'Rejected')
  for (const [index, message] of refused.entries())
    add(Refusals, { _id: `GRN-refusal-${index + 1}`, ...refusalOf(message, by, at(-1, '11:00')) })
}
