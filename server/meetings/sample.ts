/*
 * Fills the sample school with feedback rounds, parent-teacher meetings and meetings of two, so
 * that past, running and coming ones can all be seen. Dates are counted in days from today,
 * negative for the past, and stay relative whenever the sample is made. The class and its students
 * must already be in the sample, as must the employees, since they are looked up here. Two
 * students, whose sign-ins visitors try, are treated apart from the random choice throughout.
 */
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import {
  FeedbackAnswers,
  FeedbackRounds,
  PtmAttendances,
  Ptms,
  StaffMeetings,
  StudentMeetings,
} from '../../contract/meetings/kinds.ts'
import type { Relative, SchoolPtmAttendance } from '../../contract/meetings/ptm.ts'
import { launchForms } from '../../contract/meetings/questionnaires.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { createdByEmployee } from '../core/rights/writer.ts'
import type { Sample } from '../sample/sample.ts'
import { classFacts } from './feedback.ts'
import { withEmployee, withStudent } from './oneOnOne.ts'
import { prepare } from './ptm.ts'

/** Feedback that a class is asked for, the school's parent-teacher meetings, and meetings of two. */
export default function meetings(sample: Sample) {
  const fiveA = sample.get(Classes, `GRN-${sample.year}-5-A`)
  feedback(sample, fiveA)
  parentTeacherMeetings(sample)
  withStudents(sample, fiveA)
  withEmployees(sample)
}

/**
 * from is the first day relative to today, and answered the share of students who reply to a form.
 */
const campaigns = [
  { code: 'TERM2', desc: 'How was the second term?', from: -2, answered: 0.4 },
  { code: 'TERM1', desc: 'How was the first term?', from: -90, answered: 0.8 },
  { code: 'YEAREND', desc: 'Looking back on the year', from: 40, answered: 0 },
]

function feedback({ store, day, at, some, pick }: Sample, aClass: Classyear) {
  const flags = { sklParent: true, teachParent: true, sklStudent: true, stdSelf: true, stdTeacher: true }
  // Only forms whose flag is among those switched on for the round get answers, so the answers
  // agree with the flags stored with it.
  const forms = Object.entries(launchForms).filter(([, { flag }]) => flag! in flags)
  // Whoever tries the sample sign-ins has yet to answer.
  const students = aClass.studentList!.filter(each => !['Ishaan Krishnan', 'Kabir Anand'].includes(each.studentName!))
  for (const [index, { code, desc, from, answered }] of campaigns.entries()) {
    // TERM2 runs from day -2 to day 9 and is launched; YEAREND runs from day 40 to 51 and is not.
    // Math.min keeps the creation in the past: day -4 for TERM2, and day -2 rather than 38 for
    // YEAREND.
    const round = store.put(FeedbackRounds, {
      _id: `GRN-feedback-${index + 1}`,
      schoolId: 'GRN',
      code,
      desc,
      classId: aClass._id,
      ...classFacts(aClass),
      startDate: day(from),
      endDate: day(from + 11),
      launch: from < 0,
      ...flags,
      createdDt: at(Math.min(from, 0) - 2),
      createdId: 'user-teacher',
    })
    // The students are drawn anew for each form, so one may have answered some forms and not
    // others.
    for (const [form, { subType }] of forms)
      for (const { studentID } of some(students, students.length * answered)) {
        // Answers date from the second day of the round, which is day -1 for TERM2 and so already
        // past. YEAREND, still to come, has an answered share of 0.
        store.put(FeedbackAnswers, {
          _id: `${round._id}-${studentID}-${form}`,
          schoolID: 'GRN',
          feedbackRef: round._id,
          classId: aClass._id,
          form,
          subType,
          studentId: studentID,
          creationDate: at(from + 1),
          question1: pick(['Somewhat Agree', 'Agree', 'Strongly Agree']),
        })
      }
  }
}

/**
 * recorded is the share of students with an entry: all of them for the past meeting, half for the
 * running one, none for the coming one.
 */
const ptms = [
  { desc: 'First term parent-teacher meeting', from: -75, recorded: 1 },
  { desc: 'Second term parent-teacher meeting', from: -1, recorded: 0.5, showHide: true },
  { desc: 'Year-end parent-teacher meeting', from: 60, recorded: 0 },
]
const comers: Relative[][] = [['Mother'], ['Father'], ['Father', 'Mother'], ['Guardian']]
const remarks = [
  'Takes part eagerly and helps others.',
  'Should read aloud at home for ten minutes a day.',
  'Homework is often late; the parents will check the diary.',
]

function parentTeacherMeetings(sample: Sample) {
  const { add, store, day, at, chance, pick } = sample
  // A class that is not found, or has no teacher, leaves teacher undefined; the visit then names
  // nobody as its writer and has no remark. whoApp takes the last of whoAttend, so Father and
  // Mother give Mother.
  const visit = ({ mainClassID }: SchoolPtmAttendance, on: number, remarked: boolean) => {
    const teachers = store.get(Classes, mainClassID)?.classTeacher ?? []
    const teacher = teachers.length ? pick(teachers) : undefined
    const whoAttend = pick(comers)
    return {
      ptcAttend: true,
      reportTime: at(on, `${pick(['09', '10', '11'])}:${pick(['00', '15', '30', '45'])}`),
      whoAttend,
      whoApp: whoAttend.slice(-1),
      ...(teacher && { modiId: teacher.teacherID, modiBy: teacher.teacherName }),
      ...(teacher && remarked && { teach: [{ teacherID: teacher.teacherID!, remark: pick(remarks) }] }),
    }
  }
  for (const [index, { from, recorded, ...said }] of ptms.entries()) {
    // said brings desc and, for the second meeting, showHide. The days run from -75 to -72, -1 to
    // 2 and 60 to 63, so the first is over and the second is still running.
    const meeting = add(Ptms, {
      _id: `GRN-ptm-${index + 1}`,
      schoolID: 'GRN',
      campaignType: 'SchoolPtm',
      ...said,
      startDate: day(from),
      endDate: day(from + 3),
      ...createdByEmployee(sample.as('principal'), at(Math.min(from, 0) - 7)),
    })
    // With recorded 0 the meeting stays unprepared, and the management can try out that step. The
    // first meeting is over, yet prepare still makes its records because none exist.
    for (const record of recorded ? prepare(store, meeting) : []) {
      const signsIn = ['Ishaan Krishnan', 'Kabir Anand'].includes(record.studentName)
      // The two who sign in are left open at the running meeting and always recorded at the past
      // one. For the others, a recorded of 0.5 skips about half.
      if (signsIn ? recorded < 1 : chance() > recorded) continue
      // The two always came and get a remark if their class has a teacher. Of the others, about 85
      // in 100 came, and a quarter of those may have a remark.
      const set = signsIn || chance() < 0.85 ? visit(record, from, signsIn || chance() < 0.25) : { ptcAttend: false }
      // modiDate marks the record as entered, so prepare, dropLeavers and keepVisits treat it like
      // the staff's own work.
      store.update(PtmAttendances, record._id, { set: { ...set, modiDate: at(from, '16:00') } })
    }
  }
}

/** Half an hour, so many days from today. One with notes has taken place. */
const appointment = ({ at }: Sample, inDays: number, hour: number, notes?: string) => ({
  schoolId: 'GRN',
  status: notes ? ('Completed' as const) : ('Scheduled' as const),
  startDtTime: at(inDays, `${hour}:00`),
  endDtTime: at(inDays, `${hour}:30`),
  ...(notes && { notes: `<p>${notes}</p>` }),
})

const studentNotes = [
  'We made a plan for homework: half an hour before play. <b>To be reviewed in a month.</b>',
  'Finds fractions hard. Will join the practice group on Tuesdays.',
  'Has settled in well, and would like to take part in the science fair.',
]

function withStudents(sample: Sample, aClass: Classyear) {
  // appointment must be spread after more: it returns the notes wrapped in a paragraph, which
  // replace the bare text from more. The day is part of the id, so one student can have several
  // meetings.
  const meet = (studentIdKey: string, inDays: number, more: { notes?: string; meetingURL?: string } = {}) =>
    sample.add(StudentMeetings, {
      _id: `${studentIdKey}-meeting${inDays}`,
      classId: aClass._id,
      studentIdKey,
      ...more,
      meetInfo: more.meetingURL ? 'By video.' : 'In the class room, after school.',
      ...appointment(sample, inDays, 10, more.notes),
      ...withStudent(sample.as('teacher'), aClass, studentIdKey),
      ...stampsAt(sample, inDays),
    })
  const named = (name: string) => sample.student(name)._id
  const [ishaan, kabir] = [named('Ishaan Krishnan'), named('Kabir Anand')]
  // Notes decide the status: the two past meetings become Completed, the two coming ones
  // Scheduled.
  meet(ishaan, -30, { notes: studentNotes[0] })
  meet(ishaan, 1)
  meet(kabir, -21, { notes: studentNotes[2] })
  meet(kabir, 3, { meetingURL: 'https://meet.example/kabir' })
  const others = aClass.studentList!.map(each => each._id!).filter(id => id !== ishaan && id !== kabir)
  // One meeting a week going back: days -3, -10, -17 and so on. Index 1, 5, 9 and 13 get no notes,
  // which leaves past meetings that are still Scheduled.
  for (const [index, id] of sample.some(others, 14).entries())
    meet(id, -3 - 7 * index, index % 4 === 1 ? {} : { notes: sample.pick(studentNotes) })
}

/** It was set up some days before. */
function stampsAt({ at }: Sample, inDays: number) {
  // A meeting 30 days ago was set up on day -33, one in 3 days on day -3, never in the future.
  const creationDate = at(Math.min(inDays, 0) - 3)
  return { creationDate, modiDate: creationDate }
}

const staffNotes = [
  'Went through the plans for the term. <b>Agreed:</b> one lesson visit a month.',
  'Would like to attend the workshop on assessment; the office will book it.',
  'The work load is fine. Asked for more time to prepare before examinations.',
]

function withEmployees(sample: Sample) {
  const meet = (staffIdKey: string, inDays: number, notes?: string) =>
    sample.add(StaffMeetings, {
      _id: `${staffIdKey}-meeting${inDays}`,
      staffIdKey,
      meetInfo: 'In the principal’s office.',
      ...appointment(sample, inDays, 11, notes),
      ...withEmployee(sample.as('principal'), staffIdKey),
      ...stampsAt(sample, inDays),
    })
  const named = (name: string) => sample.employee(name)._id
  meet(named('Asha Sundaram'), -45, staffNotes[0])
  meet(named('Asha Sundaram'), 2)
  meet(named('Anjali Thomas'), 4)
  const principal = named('Meenakshi Rao')
  // The principal holds these meetings, so she is taken out of the list of those she meets.
  const others = sample.store.find(Employees, { schoolID: 'GRN', status: true }).filter(each => each._id !== principal)
  // Every sixth day going back from day -2. Index 2 and 7, on days -14 and -44, stay without notes
  // and so Scheduled.
  for (const [index, { _id }] of sample.some(others, 12).entries())
    meet(_id, -2 - 6 * index, index % 5 === 2 ? undefined : sample.pick(staffNotes))
}
