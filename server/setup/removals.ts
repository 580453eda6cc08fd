import type { Cache } from '../../contract/collections.ts'
import { Ptms } from '../../contract/meetings/ptm.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import type { Student } from '../../contract/people/student.ts'
import { EventCards } from '../../contract/planning/cards.ts'
import type { Selector } from '../../contract/query.ts'
import { type Classyear, className } from '../../contract/setup/classyear.ts'
import type { Records } from '../core/records/store.ts'
import { wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'

/** A removal leaves nothing behind that nobody can handle: it is refused, or takes that along. */

/** What is opened, decided and removed by way of its class, with the field that names the class. */
const reachedByClass: Record<string, [Cache, field: string][]> = {
  'attendance or diaries': [['ClassOther', 'classId']],
  'homework, class work or quizzes': [
    ['ClassHomeWork', 'classId'],
    ['Classwork', 'classID'],
    ['ClassQuizMain', 'classId'],
  ],
  marks: [['ClassResults', 'classId']],
  'students’ records': [
    ['StudentOther', 'classId'],
    ['StudentAppr', 'classId'],
    ['StudentMed', 'classId'],
  ],
  messages: [
    ['Messages', 'msgClass'],
    ['MessagesTemp', 'msgClass'],
  ],
  'requests for leave': [['WrkFlw', 'cls']],
  'a timetable, events or plans': [
    ['EventListT', 'eventFor'],
    ['EventList', 'eventFor'],
    ['Classplan', 'classId'],
  ],
  meetings: [
    ['Classptm', 'classId'],
    ['OneOnOne', 'classId'],
  ],
  galleries: [['ImageGallery', 'imgid']],
}

export function assertUnused(store: Records, of: Classyear) {
  const kept = Object.keys(reachedByClass).filter(name =>
    reachedByClass[name]!.some(([cache, field]) => store.first(cache, { [field]: of._id })),
  )
  if (kept.length)
    throw wrong(`${className(of)} (${of.year}) still has ${kept.join('; ')}. Set it inactive: that keeps them.`)
}

/** A class of the same id may be made again. */
export function forgetClass(store: Records, { _id, schoolID: schoolId }: Classyear) {
  for (const list of ['primaryApproverOf', 'backupApproverOf'] as const)
    for (const role of store.find('UsrRole', { schoolId, [list]: _id }))
      store.update('UsrRole', role._id, { set: { [list]: role[list]!.filter(id => id !== _id) } })
  for (const role of store.find('UsrRole', { schoolId, driverOf: _id }))
    store.update('UsrRole', role._id, { unset: ['driverOf'] })
}

/** What is reached only by way of its person, and would else wait for ever on somebody's desk or in a count. */
const goesWithStudent = (id: string): [Cache, Selector][] => [
  ['WrkFlw', { type: 'studentLeave', studentID: id }],
  ['WrkFlw', { wrkType: 'Enroll', 'wrkOj.studentKey': id }],
  ['StudentExtra', { studentKey: id }],
  ['StudentDiary', { studentId: id }],
  ['StudentOther', { msgType: 'PickInfo', studentID: id }],
  ['SchoolPtm', { stdID: id }],
  ['NotiMaster', { _id: id }],
]

const goesWithEmployee = (teacherId: string): [Cache, Selector][] => [
  ['TeacherOther', { type: { $in: ['leave', 'leaveent', 'timetable'] }, teacherId }],
  ['TeacherOther', { msgType: 'Appreciation', teacherId }],
  ['TeacherAbs', { teacherId, approved: false }],
]

function removeAll(store: Records, lists: [Cache, Selector][]) {
  for (const [cache, selector] of lists) for (const { _id } of store.find(cache, selector)) store.remove(cache, _id)
}

export const removeWithStudent = (store: Records, { _id }: Student) => removeAll(store, goesWithStudent(_id))
export const removeWithEmployee = (store: Records, { _id }: Teacher) => removeAll(store, goesWithEmployee(_id))

export const rules = [
  rule(Ptms, {
    follow: ({ everything }, meeting, before) =>
      meeting || removeAll(everything, [['SchoolPtm', { pId: before!._id }]]),
  }),
  rule(EventCards, {
    follow: ({ everything }, card, before) =>
      card || removeAll(everything, [['ImageOther', { parentId: before!._id }]]),
  }),
]
