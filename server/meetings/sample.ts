import type { Sample } from '../sample/sample.ts'

/** Feedback that a class is asked for, and meetings of the next days. */
export default function meetings({ add, all, get, day, at, year }: Sample) {
  const of = get('Classyear', `GRN-${year}-5-A`)
  add('Classptm', {
    _id: 'GRN-feedback-1',
    type: 'ptm',
    schoolId: 'GRN',
    code: 'TERM2',
    desc: 'How was the second term?',
    classId: of._id,
    class1: of.class1!,
    section: of.section,
    year,
    startDate: day(-2),
    endDate: day(9),
    createdDt: at(-4),
    createdId: 'user-teacher',
    sklParent: true,
    teachParent: true,
    sklStudent: true,
    stdSelf: true,
    stdTeacher: true,
    launch: true,
  })

  const employee = (name: string) => all('Teacher').find(each => each.teacherName === name)!
  const planned = (inDays: number, hour: number) => ({
    schoolId: 'GRN',
    status: 'Scheduled' as const,
    startDtTime: at(inDays, `${hour}:00`),
    endDtTime: at(inDays, `${hour}:30`),
  })
  const setUpBy = (name: string, username: string) => ({
    creationId: employee(name).teacherID,
    creationUId: `user-${username}`,
    creationBy: name,
  })
  for (const [studentName, inDays, more] of [
    ['Ishaan Krishnan', 1, { meetInfo: 'In the class room, after school.' }],
    ['Kabir Anand', 3, { meetInfo: 'By video.', meetingURL: 'https://meet.example/kabir' }],
  ] as const) {
    const { _id, studentID } = all('Student').find(each => each.studentName === studentName)!
    add('OneOnOne', {
      _id: `GRN-meeting-${studentID}`,
      ...planned(inDays, 10),
      ...setUpBy('Asha Sundaram', 'teacher'),
      staffIdKey: employee('Asha Sundaram')._id,
      studentIdKey: _id,
      studentId: studentID,
      studentName,
      classId: of._id,
      classIdp: `${of.class1} ${of.section}(${year})`,
      ...more,
    })
  }
  for (const [staffName, inDays] of [
    ['Asha Sundaram', 2],
    ['Anjali Thomas', 4],
  ] as const) {
    const { _id, teacherID } = employee(staffName)
    add('OneOnOneStaff', {
      _id: `GRN-meeting-${teacherID}`,
      ...planned(inDays, 11),
      ...setUpBy('Meenakshi Rao', 'principal'),
      mgrIdKey: employee('Meenakshi Rao')._id,
      staffIdKey: _id,
      staffId: teacherID,
      staffName,
      meetInfo: 'In the principal’s office.',
    })
  }
}
