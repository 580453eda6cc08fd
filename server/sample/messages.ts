/*
 * Fills three collections for the school GRN from fixed lists: published messages, waiting
 * messages, and one notification for each pairing of a role with an event. Senders are looked up
 * as they are needed, and the lookup throws when one isn't there, so the accounts have to be built
 * first. Nothing is drawn by lot here, so the result follows from the day, the year and the users
 * and roles in the store.
 */
import type { Sample } from './sample.ts'

const hour = 3_600_000

/** Published messages, those that wait for approval, and reminders of events. */
export default function messages({ add, all, get, day, year }: Sample) {
  const classId = `GRN-${year}-5-A`
  // The lookup gives the sender's id and name, and the time is nine hours past the date that lies
  // so many days back: from('teacher', 2) stamps with user-teacher and the day before yesterday. A
  // user without a profile leaves creationBy undefined.
  const from = (username: string, daysAgo: number) => {
    const { _id, profile } = get('Users', `user-${username}`)
    const creationDate = new Date(day(-daysAgo).getTime() + 9 * hour)
    return { school: 'GRN', creationId: _id, creationBy: profile?.userName, creationDate }
  }
  const toClass = { msgFor: 'Class', msgClass: [classId], msgFor1: ['5-A'], appr: classId }
  const toSchool = { msgFor: 'Admin', msgSchool: 'GRN', appr: 'GRN' }
  const everyone = ['Students', 'Teachers']

  // The loop over the published messages compares with this very object, so a copy with the same
  // fields would count as another audience and get stdTeachMsg.
  const toManagement = { msgFor: 'Mgmt', appr: 'GRN' }

  // The position in this list makes the id, so the fourth row becomes GRN-message-4, and a row put
  // in between renumbers those after it. The literal types that “as const” keeps let the first
  // entry of a row serve as a key of roles and senders.
  const published = [
    [
      'principal',
      1,
      toSchool,
      'Annual day rehearsals',
      'They take place after the last period.',
      { targetDate: day(2) },
    ],
    [
      'teacher',
      2,
      toClass,
      'Bring a leaf',
      'Please bring a leaf from your street for science.',
      { targetDate: day(1) },
    ],
    ['principal', 4, toSchool, 'New library hours', 'The library now stays open until 16:00.', {}],
    [
      'teacher',
      5,
      toClass,
      'Reading week',
      'Every child reads one story aloud this week.',
      { validFrom: day(-1), validTo: day(4) },
    ],
    [
      'principal',
      8,
      toSchool,
      'Parents’ evening',
      'We look forward to seeing you in the hall.',
      { targetDate: day(6) },
    ],
    ['parent', 2, toManagement, 'The new bus stop', 'Thank you! It makes our mornings much easier.', {}],
    ['teacher', 3, toManagement, 'A second projector', 'The one of class 5 A is on loan most of the week.', {}],
  ] as const
  const roles = { principal: 'SchoolAdmin', teacher: 'Teacher', parent: 'Parent' }
  const senders = {
    principal: 'from Green Valley',
    teacher: 'from Teacher of Class 5 A',
    parent: 'from Parent of Ishaan Krishnan in Class 5 A',
  }
  // For messages to the management the condition is false, and spreading false adds no field at
  // all.
  for (const [index, [who, daysAgo, audience, msgSubject, text, dates]] of published.entries())
    add('Messages', {
      _id: `GRN-message-${index + 1}`,
      ...from(who, daysAgo),
      ...audience,
      ...dates,
      creationDateChg: from(who, daysAgo).creationDate,
      apprId: 'user-principal',
      msgType: 'WebApp',
      msgRole: roles[who],
      msgFrom: senders[who],
      ...(audience !== toManagement && { stdTeachMsg: everyone }),
      msgSubject,
      message: `<p>${text}</p>`,
      msgComment: true,
    })

  // The role stands in the row because it doesn't follow from the sign-in: the nurse writes as a
  // Teacher.
  const waiting = [
    ['teacher', 'Teacher', toClass, 'Visit to the observatory', 'We visit the observatory on Thursday.'],
    [
      'parent',
      'Parent',
      toClass,
      'Lost water bottle',
      'A blue bottle went home in the wrong bag. Has anybody seen it?',
    ],
    ['student', 'Student', toClass, 'Chess in the break', 'Who wants to play chess in the break?'],
    ['nurse', 'Teacher', toSchool, 'Eye tests', 'The eye tests of classes 1 to 4 take place next week.'],
  ] as const
  for (const [index, [who, msgRole, audience, msgSubject, text]] of waiting.entries())
    add('MessagesTemp', {
      _id: `GRN-waiting-${index + 1}`,
      ...from(who, 0),
      ...audience,
      msgType: 'WebApp',
      msgRole,
      msgFrom: `from ${msgRole} of Class 5 A`,
      stdTeachMsg: everyone,
      msgSubject,
      message: `<p>${text}</p>`,
      msgComment: true,
    })

  const events = [
    [1, 'Sports day', 'Wear your house colours.'],
    [2, 'Science fair', 'The doors open at ten.'],
    [6, 'Music evening', 'The choir sings in the hall.'],
  ] as const
  // The id joins user and days ahead, as in user-parent-event-2. Two events on one day, or a
  // second role of the same user in this school, would give an id twice, at which add throws.
  for (const { userId, schoolId } of all('UsrRole').filter(role => role.schoolId === 'GRN'))
    for (const [inDays, sub, msg] of events) {
      const tdate = new Date(day(inDays).getTime() + 9 * hour)
      const endt = new Date(tdate.getTime() + 3 * hour)
      add('Notifications', {
        _id: `${userId}-event-${inDays}`,
        userId,
        schoolId,
        courier: 'inAppMsgR',
        read: false,
        timestamp: day(-1),
        data: { post: { sub, msg, from: 'Green Valley', cdate: day(-1), tdate, stdt: tdate, endt } },
      })
    }
}
