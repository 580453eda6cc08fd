import type { Sample } from './sample.ts'

const hour = 3_600_000

/** Published messages, those that wait for approval, and the notices that tell people of messages and events. */
export default function messages({ add, all, get, day, year }: Sample) {
  const classId = `GRN-${year}-5-A`
  const from = (username: string, daysAgo: number) => {
    const { _id, profile } = get('Users', `user-${username}`)
    const creationDate = new Date(day(-daysAgo).getTime() + 9 * hour)
    return { school: 'GRN', creationId: _id, creationBy: profile?.userName, creationDate }
  }
  const toClass = { msgFor: 'Class', msgClass: [classId], msgFor1: ['5-A'], appr: classId }
  const toSchool = { msgFor: 'Admin', msgSchool: 'GRN', appr: 'GRN' }
  const everyone = ['Students', 'Teachers']

  const published = [
    ['principal', 1, toSchool, 'Annual day rehearsals', 'The rehearsals begin on Monday after the last period.'],
    ['teacher', 2, toClass, 'Bring a leaf', 'Please bring a leaf from your street for tomorrow’s science lesson.'],
    ['principal', 4, toSchool, 'New library hours', 'The library now stays open until 16:00.'],
    ['teacher', 5, toClass, 'Reading week', 'Every child reads one story aloud this week.'],
    ['principal', 8, toSchool, 'Parents’ evening', 'We look forward to seeing you in the hall.'],
  ] as const
  for (const [index, [who, daysAgo, audience, msgSubject, text]] of published.entries())
    add('Messages', {
      _id: `GRN-message-${index + 1}`,
      ...from(who, daysAgo),
      ...audience,
      creationDateChg: from(who, daysAgo).creationDate,
      apprId: 'user-principal',
      msgType: 'WebApp',
      msgRole: who === 'principal' ? 'SchoolAdmin' : 'Teacher',
      msgFrom: who === 'principal' ? 'from Green Valley' : 'from Teacher of Class 5 A',
      stdTeachMsg: everyone,
      msgSubject,
      message: `<p>${text}</p>`,
      msgComment: true,
    })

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
  for (const { userId, schoolId } of all('UsrRole').filter(role => role.schoolId === 'GRN')) {
    const notice = (name: string, courier: 'inAppMsg' | 'inAppMsgR', timestamp: Date) => ({
      _id: `${userId}-${name}`,
      userId,
      schoolId,
      courier,
      read: false,
      timestamp,
    })
    for (const { _id, msgSubject = '', creationDate, creationBy, creationId } of all('Messages'))
      if (creationId !== userId)
        add('Notifications', {
          ...notice(_id, 'inAppMsg', creationDate!),
          data: { post: { msgid: _id, msg: msgSubject, from: creationBy, cdate: creationDate } },
        })
    for (const [inDays, sub, msg] of events) {
      const tdate = new Date(day(inDays).getTime() + 4 * hour)
      const endt = new Date(tdate.getTime() + 3 * hour)
      add('Notifications', {
        ...notice(`event-${inDays}`, 'inAppMsgR', day(-1)),
        data: { post: { sub, msg, from: 'Green Valley', cdate: day(-1), tdate, stdt: tdate, endt } },
      })
    }
  }
}
