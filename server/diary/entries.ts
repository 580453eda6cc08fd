import { isDeepStrictEqual } from 'node:util'
import { staff as staffRoles } from '../../contract/access.ts'
import { checkRecord } from '../../contract/check.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { subjectNames } from '../../contract/classes/names.ts'
import { presentOr } from '../../contract/classes/stays.ts'
import { belongsOn, type Day, formatDay, isDay } from '../../contract/days.ts'
import {
  type Blocks,
  blocksIn,
  canBeSubject,
  diaryClassOf,
  enteredIn,
  type GridUpdate,
  isGrid,
  isKeptByTeachers,
  ScoreBlock,
  type StudentDiary,
  SubjectBlock,
  subjectsIn,
  TeacherBlock,
} from '../../contract/diary/entries.ts'
import { ClassDays, StudentDays } from '../../contract/diary/kinds.ts'
import type { Schema } from '../../contract/fields.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student, studentClsSchema } from '../../contract/people/student.ts'
import { awayAmong } from '../attendance/students/whereabouts.ts'
import { familyOf, notify } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, granted, type Handlers, signedIn, staff, wrong } from '../core/rights/access.ts'
import { assertOn, familyFinds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { signatureOf } from '../core/rights/writer.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { classTaught, teachesClass, teachesStudent } from './readers.ts'

/** A day is kept twice: in each student's diary, which the family reads, and in one record for the teachers of the class. */

/** The id of a day, by the student or the class whose diary it is in. */
export const dayId = (owner: string | undefined, sdate: Day) => `${owner}-diary-${sdate}`

/** Replaces these blocks of the student's day. The class hears of it by `recordClassDay`. */
export function recordStudentDay(store: Records, student: Student, sdate: Day, blocks: Record<string, object>) {
  const _id = dayId(student._id, sdate)
  store.put(StudentDays, {
    _id,
    sdate,
    schoolId: student.schoolID,
    classId: diaryClassOf(student) ?? '',
    stdID: student.studentID,
    studentId: student._id,
    ...store.get(StudentDays, _id),
    ...blocks,
  })
}

/** The days after leaving are the next class's. */
const membersOn = (aClass: Classyear, sdate: Day) => presentOr(aClass, ({ dol }) => belongsOn(sdate, { dol }))

/** Tells the class's day anew whose entries exist. */
export function recordClassDay(store: Records, aClass: Classyear, sdate: Day, grids: Record<string, Blocks> = {}) {
  const _id = dayId(aClass._id, sdate)
  const alist = membersOn(aClass, sdate).map(({ _id: studentId, studentID = '', studentName = '' }) => {
    const { score: _, ...entered } = enteredIn(store.get(StudentDays, dayId(studentId, sdate)))
    return { studentID, studentName, ...entered }
  })
  store.put(ClassDays, {
    ...store.get(ClassDays, _id),
    ...grids,
    _id,
    sdate,
    schoolId: aClass.schoolID!,
    classId: aClass._id,
    alist,
  })
}

/** The class's grids go on with a new student whose place the office has yet to confirm; the student's own diary doesn't open. */
const diarist = (context: Context, studentId: string) =>
  granted(
    (familyFinds(context, 'studentDiary', studentId) || teachesStudent(context, studentId)) &&
      context.store.get(Students, studentId),
  )

function assertDay(sdate: string) {
  if (!isDay(sdate)) throw wrong('Date is incorrect')
}

/** A student's day has one block of each name: the main class's, or else a group's. What was entered before a move stays. */
function showEntry(store: Records, student: Student, sdate: Day, name: string) {
  const { currClasses = [], oldClasses = [], studentID } = student
  const isMain = ({ type }: studentClsSchema) => type === 'Main'
  const entry = [...oldClasses, ...currClasses]
    .sort((one, other) => Number(isMain(other)) - Number(isMain(one)))
    .map(({ classId }) => blocksIn(store.get(ClassDays, dayId(classId, sdate)), name)?.[studentID])
    .find(Boolean)
  if (entry) return recordStudentDay(store, student, sdate, { [name]: entry })
  const diary = store.get(StudentDays, dayId(student._id, sdate))
  if (!diary) return
  const left = without(diary, name)
  if (Object.values(enteredIn(left)).some(Boolean)) store.put(StudentDays, left)
  else store.remove(StudentDays, diary._id)
}

type Sent = [update: GridUpdate, was: Record<string, unknown> | undefined]

/** Students whom the grid doesn't name keep what was entered for them. */
function saveGrid(context: Context, [{ classId, sdate, arec = {} }, was]: Sent, name: string, schema: Schema) {
  const { store } = context
  assertOn(context, 'classDiary', classId)
  const aClass = classTaught(context, classId)
  assertDay(sdate)
  if (!Object.keys(arec).length) throw wrong('There is no student to enter.')
  const before = blocksIn(store.get(ClassDays, dayId(aClass._id, sdate)), name)
  assertStill(context, { arec: Object.fromEntries(Object.keys(arec).map(id => [id, before?.[id]])) }, was)
  const members = membersOn(aClass, sdate)
  const grid = Object.entries(arec).map(([studentID, given]) => {
    const student = store.get(Students, members.find(each => each.studentID === studentID)?._id)
    if (!student) throw wrong(`Student ${studentID} is not in this class.`)
    const { value, problems } = checkRecord(schema, given)
    if (problems) throw wrong(`${studentCalled(student)}: ${problems.map(problem => problem.text).join('. ')}`)
    return { student, block: { ...value, studentID } }
  })
  const blocks = Object.fromEntries(grid.map(({ block }) => [block.studentID, block]))
  recordClassDay(store, aClass, sdate, { [name]: { ...before, ...blocks } })
  for (const { student } of grid) showEntry(store, student, sdate, name)
  recordClassDay(store, aClass, sdate)
}

const without = <T extends object>(record: T, name: string) =>
  Object.fromEntries(Object.entries(record).filter(([field]) => field !== name)) as T

/** A grid under the wrong day or subject: the day is as if it had never been entered. */
function removeGrid(context: Context, classId: string, sdate: Day, name: string) {
  const { store } = context
  assertOn(context, 'classDiary', classId)
  const aClass = classTaught(context, classId)
  const day = store.get(ClassDays, dayId(aClass._id, sdate))
  const entries = isGrid(name) && blocksIn(day, name)
  if (!day || !entries) throw wrong('Nothing has been entered here.')
  store.put(ClassDays, without(day, name))
  for (const studentID of Object.keys(entries)) {
    const student = store.get(Students, `${aClass.schoolID}-${studentID}`)
    if (student) showEntry(store, student, sdate, name)
  }
  recordClassDay(store, aClass, sdate)
  const { alist } = store.need(ClassDays, day._id)
  if (!isKeptByTeachers(without(day, name)) && !alist.some(each => Object.values(each).includes(true)))
    store.remove(ClassDays, day._id)
}

/** Teachers enter what a family has written on paper, and it stands there as the parents' word. */
function tellParents({ store, asker }: Context, student: Student, { sdate, parent, _id }: StudentDiary) {
  const remark = parent?.parentRemark ? `. It said “${parent.parentRemark}”` : ''
  notify(store, familyOf(store, student._id, 'parent'), {
    student,
    text: child =>
      `${signatureOf(store, asker.userId!)} has changed the parents’ part in the diary of ${child} for ${formatDay(sdate)}${remark}`,
    opens: { page: 'diary' },
    about: { cache: StudentDays.cache, id: _id },
  })
}

export const methods: Handlers = {
  dairyUpdate: signedIn((context, { _id, schoolId, sdate, dtype, studentID, dayAtSchool, ...answers }, was) => {
    const { store, is } = context
    const student = diarist(context, `${schoolId}-${studentID}`)
    assertDay(sdate)
    const byParent = dtype === 'dairyParentO'
    if (byParent && !is(['parent']) && !teachesStudent(context, student._id))
      throw wrong('Should be entered by parent only')
    const part = byParent ? 'parent' : 'student'
    const said = byParent ? answers : { ...(dayAtSchool && { dayAtSchool }) }
    const before = store.get(StudentDays, dayId(student._id, sdate))
    assertStill(context, before?.[part], was)
    if (!Object.keys(said).length && !enteredIn(before)[part]) throw wrong('Nothing has been entered.')
    recordStudentDay(store, student, sdate, { [part]: said })
    if (byParent && before?.parent && !context.isOwnStudent(student._id) && !isDeepStrictEqual(said, before.parent))
      tellParents(context, student, before)
    for (const { classId } of student.currClasses ?? []) {
      const aClass = store.get(Classes, classId)
      if (aClass && aClass.typeOfClass !== 'BusRoute') recordClassDay(store, aClass, sdate)
    }
  }),

  dairyUpdateTeacher: staff((context, ...sent) => saveGrid(context, sent, 'teacher', TeacherBlock)),
  dairyUpdateScore: staff((context, ...sent) => saveGrid(context, sent, 'score', ScoreBlock)),
  dairyUpdateSubject: staff((context, ...sent) => {
    const [{ subject = '', classId, sdate }] = sent
    const isTaught = [...subjectNames(classTaught(context, classId).subList).values()].includes(subject)
    // What was entered before the class renamed or dropped a subject can still be put right.
    if (!isTaught && !blocksIn(context.store.get(ClassDays, dayId(classId, sdate)), subject))
      throw wrong(`This class has no subject "${subject}".`)
    if (!canBeSubject(subject))
      throw wrong(`The diary needs the name "${subject}" for itself. Please rename the subject.`)
    saveGrid(context, sent, subject, SubjectBlock)
  }),
  dairyRemove: staff(removeGrid),
}

export const publications: Publishers = {
  classdiary: staff((context, sdate, classId) => {
    const aClass = classTaught(context, classId)
    return [
      records(ClassDays, { _id: dayId(aClass._id, sdate) }),
      records(StudentDays, { _id: { $in: membersOn(aClass, sdate).map(each => dayId(each._id, sdate)) } }),
    ]
  }),
  stddiary: signedIn((context, sdate, studentId) => [
    records(StudentDays, { _id: dayId(diarist(context, studentId)._id, sdate) }),
  ]),
}

const mayRead = (context: Context, { studentId }: StudentDiary) =>
  familyFinds(context, 'studentDiary', studentId) || (context.is(staffRoles) && teachesStudent(context, studentId))

/** Whether somebody has written of this child, and not only sent what the grids begin with. */
const isWrittenOf = (day: StudentDiary) =>
  [day.teacher?.Remark, day.score?.Gkscore, ...subjectsIn(day).map(([, { RemarkSubject }]) => RemarkSubject)].some(
    Boolean,
  )

export const rules = [
  rule(ClassDays, { read: [{ who: staffRoles, if: (context, day) => teachesClass(context, day.classId) }] }),
  rule(StudentDays, {
    read: [
      { who: 'signedIn', if: mayRead, fields: ['sdate', 'classId', 'stdID', 'studentId', 'parent', 'student'] },
      // The grids are often sent before attendance is taken, and begin with the best of each choice.
      {
        who: 'signedIn',
        if: (context, day) =>
          mayRead(context, day) &&
          (isWrittenOf(day) || !awayAmong(context.store, [day.studentId], day.sdate).has(day.studentId)),
      },
    ],
  }),
]
