/*
 * Goes through the main classes with a status and adds a record of attendance for each weekday and
 * a few requests for leave. Presence, notes and lengths of leave are drawn by chance, while the
 * dates hang on today.
 */
import type { Sample } from './sample.ts'

const notes = ['Fever', 'Family function', 'Travelling', 'Doctor’s appointment', 'Not feeling well']

/** Six weeks of attendance in every main class up to yesterday, and leave asked for around today. */
export default function attendance({ today, day, chance, pick, some, all, add }: Sample) {
  for (const of of all('Classyear').filter(each => each.typeOfClass === 'Main' && each.status)) {
    const students = of.studentList ?? []
    if (!students.length) continue
    for (let offset = -42; offset < 0; offset++) {
      const date = day(offset)
      // Saturdays and Sundays, by UTC, have no record, which leaves 30 of the 42 days.
      if ([0, 6].includes(date.getUTCDay())) continue
      const noon = new Date(date.getTime() + 12 * 3_600_000)
      // Class and date make the id, so a class has one record a day.
      add('ClassOther', {
        _id: `${of._id}-Absence-${date.toISOString().slice(0, 10)}`,
        type: 'Absence',
        schoolId: of.schoolID!,
        classId: of._id,
        createdDt: noon,
        takenAt: noon,
        subject: 'All Day',
        classType: 'Classroom',
        marks: students.map(student => {
          // Mondays and Fridays are missed more often.
          const absent = chance() < ([1, 5].includes(date.getUTCDay()) ? 0.09 : 0.05)
          return {
            _id: student._id!,
            checked: !absent,
            checkedN: absent && chance() < 0.5,
            checkedN1: '98.2',
            checkedN2: true,
          }
        }),
      })
    }
    // Leave starts today and ends today, tomorrow or the day after, as the draw is cut down to 0,
    // 1 or 2.
    for (const student of some(students, 2))
      add('WrkFlw', {
        _id: `${student._id}-leave`,
        type: 'studentLeave',
        schoolID: of.schoolID!,
        studentID: student._id!,
        selectClass: [of._id],
        cls: of._id,
        leaveStartDate: today,
        leaveEndDate: day(Math.floor(chance() * 3)),
        leaveNote: pick(notes),
        leaveStatus: chance() < 0.5 ? 'applied' : 'approved',
        creationDate: day(-1),
      })
  }
}
