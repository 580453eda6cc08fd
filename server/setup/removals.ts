/*
 * Decides what happens to dependent records when a class, student, employee or event card is
 * removed. For classes, one table of sources is searched: assertUnused refuses a deletion on any
 * find, assertOfNoYear refuses a change of year on some of them, and forgetClass clears the class
 * from the roles. For people nothing is refused here: their lists of selectors go through
 * removeAll, which deletes whatever matches. Cards use the same removeAll from a rule that runs
 * after the change.
 */
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { Registrations, StudentLeaves } from '../../contract/attendance/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { className } from '../../contract/classes/names.ts'
import { Appraisals, EmployeeAwards, StudentDays } from '../../contract/diary/kinds.ts'
import { MedicalEvents } from '../../contract/health/kinds.ts'
import { ClassworkItems, HomeWorks } from '../../contract/homework/kinds.ts'
import { FeedbackRounds, StudentMeetings } from '../../contract/meetings/kinds.ts'
import { LastTold, PublishedMessages, WaitingMessages } from '../../contract/messages/kinds.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Galleries, SmsReceivers } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { CalendarEvents, CardPictures, EventCards, Plans, TimetablePeriods } from '../../contract/planning/kinds.ts'
import type { Selector } from '../../contract/query.ts'
import { Quizzes } from '../../contract/quizzes/kinds.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import type { Source } from '../../contract/sources.ts'
import { PickUpPersons } from '../../contract/transport/kinds.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'

/** A removal leaves nothing behind that nobody can handle: it is refused, or takes that along. */

/** What is opened, decided and removed by way of its class, with the field that names the class. */
const reachedByClass: Record<string, [Source, field: string][]> = {
  'attendance or diaries': [['ClassOther', 'classId']],
  'homework, class work or quizzes': [
    [HomeWorks, 'classId'],
    [ClassworkItems, 'classID'],
    [Quizzes, 'classId'],
  ],
  marks: [[MarkSheets, 'classId']],
  'students’ records': [
    ['StudentOther', 'classId'],
    [Appraisals, 'classId'],
    [MedicalEvents, 'classId'],
  ],
  messages: [
    [PublishedMessages, 'msgClass'],
    [WaitingMessages, 'msgClass'],
  ],
  'requests for leave': [['WrkFlw', 'cls']],
  'a timetable, events or plans': [
    [TimetablePeriods, 'eventFor'],
    [CalendarEvents, 'eventFor'],
    [Plans, 'classId'],
  ],
  meetings: [
    [FeedbackRounds, 'classId'],
    [StudentMeetings, 'classId'],
  ],
  galleries: [[Galleries, 'imgid']],
}

/**
 * Gives the headings of the table under which at least one record names the class. One hit is
 * enough for a heading, so nothing is counted. The headings are also the words shown to the user,
 * and must read well after “still has”.
 */
const keptIn = (store: Records, { _id }: Classyear) =>
  Object.keys(reachedByClass).filter(name =>
    reachedByClass[name]!.some(([source, field]) => store.first(source, { [field]: _id })),
  )

/**
 * A class with a request for leave and a quiz is refused with “still has homework, class work or
 * quizzes; requests for leave”, in the order of the table. Returns silently when nothing is found.
 */
export function assertUnused(store: Records, aClass: Classyear) {
  const kept = keptIn(store, aClass)
  if (kept.length)
    throw wrong(`${className(aClass)} (${aClass.year}) still has ${kept.join('; ')}. Set it inactive: that keeps them.`)
}

/**
 * These must be spelled exactly as the headings of reachedByClass. A heading renamed there alone
 * would no longer match, and the year of a class could then be changed despite its records.
 */
const ofItsYear = ['attendance or diaries', 'marks', 'students’ records']

/** Next year's pupils would find among theirs what those of this year have reached and missed. */
export function assertOfNoYear(store: Records, aClass: Classyear) {
  // Homework, messages or requests for leave do not hold the year, though they do prevent a
  // deletion.
  const kept = keptIn(store, aClass).filter(name => ofItsYear.includes(name))
  if (kept.length)
    throw wrong(
      `${className(aClass)} has ${kept.join('; ')} of ${aClass.year}, so its year stays. Add a new one, and promote or move the students.`,
    )
}

/** A class of the same id may be made again. */
export function forgetClass(store: Records, { _id, schoolID: schoolId }: Classyear) {
  // The lists may name other classes too, so only this id is filtered out. Someone in both lists
  // is updated twice, once for each. An id left behind would make its holders approvers of a new
  // class with the same id.
  for (const list of ['primaryApproverOf', 'backupApproverOf'] as const)
    for (const role of store.find(RoleRecords, { schoolId, [list]: _id }))
      store.update(RoleRecords, role._id, { set: { [list]: role[list]!.filter(id => id !== _id) } })
  // Here the field holds one class and not a list, so it is dropped altogether.
  for (const role of store.find(RoleRecords, { schoolId, driverOf: _id }))
    store.update(RoleRecords, role._id, { unset: ['driverOf'] })
}

/** What is reached only by way of its person, and would else wait for ever on somebody's desk or in a count. */
const goesWithStudent = (id: string): [Source, Selector][] => [
  [StudentLeaves, { studentID: id }],
  ['WrkFlw', { wrkType: 'Enroll', 'wrkOj.studentKey': id }],
  ['StudentExtra', { studentKey: id }],
  [StudentDays, { studentId: id }],
  [PickUpPersons, { studentID: id }],
  ['SchoolPtm', { stdID: id }],
  [SmsReceivers, { _id: id }],
  [LastTold, { whose: id }],
]

/**
 * Narrower than all that names the employee: approved registrations stay, and so do TeacherOther
 * records of types not listed.
 */
const goesWithEmployee = (teacherId: string): [Source, Selector][] => [
  ['TeacherOther', { type: { $in: ['leave', 'leaveent', 'timetable'] }, teacherId }],
  [EmployeeAwards, { teacherId }],
  [Registrations, { teacherId, approved: false }],
]

/**
 * Goes through the lists in order and removes each match by its id. A selector that finds nothing
 * is no error, so the lists can name records that few people have.
 */
function removeAll(store: Records, lists: [Source, Selector][]) {
  for (const [source, selector] of lists) for (const { _id } of store.find(source, selector)) store.remove(source, _id)
}

/**
 * Uses the full id, such as 'GRN-12', in each selector, whatever the field is called.
 */
export const removeWithStudent = (store: Records, { _id }: Student) => removeAll(store, goesWithStudent(_id))
/**
 * Called with the record of the employee, of which only the id is needed.
 */
export const removeWithEmployee = (store: Records, { _id }: Teacher) => removeAll(store, goesWithEmployee(_id))

export const rules = [
  rule(EventCards, {
    // After a removal there is no card, and its id has to come from the record as it was before.
    // When a card is added or changed, card is set and the pictures are left alone.
    follow: ({ everything }, card, before) =>
      card || removeAll(everything, [[CardPictures, { parentId: before!._id }]]),
  }),
]
