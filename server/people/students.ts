import { isOwnStudent, management, schoolside, staff, teaching } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { className } from '../../contract/classes/classyear.ts'
import { formatDay } from '../../contract/days.ts'
import { Badges } from '../../contract/diary/kinds.ts'
import { needsOf } from '../../contract/health/needs.ts'
import { infirmary } from '../../contract/health/roles.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { type NewStudent, objectionToStudent } from '../../contract/people/office.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Selector } from '../../contract/query.ts'
import { rebuildRoleList } from '../accounts/roleLists.ts'
import { takeOff, tellOfStriking } from '../classes/classes.ts'
import { assertNotOver } from '../classes/joining.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { mainsBeside } from '../classes/members/mirrors.ts'
import { firstDay, isToCome } from '../classes/members/stays.ts'
import { familyOf, holdersOf, notify, staffOf } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, only, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { seen } from '../core/rights/reads.ts'
import { rule } from '../core/rights/rules.ts'
import { signatureOf } from '../core/rights/writer.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { identified } from './contacts.ts'
import { leaveSchool, noteLastDay } from './leaving.ts'
import { isSiblingLine, siblingLine } from './names.ts'
import { newRecordId } from './numbers.ts'
import { topFive } from './office.ts'
import { basic } from './rules.ts'

/** Notes on a student's record who else of the family is at the school. */
function addSiblings(store: Records, { _id, siblingIds = [], siblingDetails = '' }: Student, family: Student[]) {
  const siblings = family.filter(each => each._id !== _id)
  const others = siblingDetails.split('\n').filter(line => line && !siblings.some(each => isSiblingLine(line, each)))
  store.update(Students, _id, {
    set: {
      siblingSchool: true,
      siblingIds: [...new Set([...siblingIds, ...siblings.map(each => each.studentID)])],
      siblingDetails: [...others, ...siblings.map(siblingLine)].join('\n'),
    },
  })
}

const namesSibling = ({ siblingSchool, siblingDetails = '' }: Student, { studentName = '' }: Student) =>
  !!siblingSchool && siblingDetails.includes(studentName.split(' ')[0]!)

/** The numbers without those of the students who are gone. */
const without = (ids: string[] = [], gone: readonly Student[]) =>
  ids.filter(id => !gone.some(each => each.studentID === id))

/** Whoever was named by a slip and is taken out again names this one no longer either. */
export function unlinkSiblings(store: Records, student: Student, before: Student) {
  const { _id, schoolID, siblingIds = [] } = student
  const named = siblingIds.flatMap(id => store.get(Students, `${schoolID}-${id}`) ?? [])
  const gone = named.filter(each => namesSibling(before, each) && !namesSibling(student, each))
  if (!gone.length) return
  store.update(Students, _id, { set: { siblingIds: without(siblingIds, gone) } })
  for (const sibling of gone) {
    const lines = (sibling.siblingDetails ?? '').split('\n').filter(line => line && !isSiblingLine(line, student))
    const set = {
      siblingIds: without(sibling.siblingIds, [student]),
      siblingDetails: lines.join('\n'),
      siblingSchool: lines.length > 0,
    }
    store.update(Students, sibling._id, { set })
  }
}

/** Whoever has changed a record knows it. */
export function tellOthers(
  { everything: store, asker }: Context,
  { _id, schoolID }: Student,
  to: string[],
  text: string,
) {
  const others = to.filter(userId => userId !== asker.userId)
  notify(store, others, { schoolId: schoolID, text, opens: { page: 'student', student: _id } })
}

const classTeachers = (store: Records, { currClasses }: Student) =>
  staffOf(store, mainAmong(currClasses)?.classId ?? '')

/** What classmates read is seen by no approver. */
export function tellOfFamilysWords(context: Context, student: Student, before: Student) {
  const { everything: store, asker } = context
  const { _id } = student
  if (!isOwnStudent(asker.role, _id)) return
  const name = studentCalled(student)
  const words = (['aboutYou', 'yourInterests'] as const).flatMap(field =>
    student[field] && student[field] !== before[field] ? `“${student[field]}”` : [],
  )
  if (words.length)
    tellOthers(
      context,
      student,
      classTeachers(store, student),
      `Classmates now read about ${name}: ${words.join(', ')}`,
    )
  if (student.picture && student.picture !== before.picture)
    tellOthers(context, student, classTeachers(store, student), `The family has changed the photo of ${name}.`)
}

/** By these the office finds a record, and writes certificates. */
const identity = [
  ['studentName', 'the name'],
  ['dob', 'the date of birth'],
  ['admissionNo', 'the admission number'],
] as const

/** By these the school finds the way home. */
const wayHome = [
  ['address', 'the address'],
  ['loc', 'the place on the map'],
  ['modeTransport', 'the way to school'],
] as const

/** Parents and school go by these: whoever changes them, the others hear of it. */
export function tellOfReliedOn(context: Context, student: Student, before: Student) {
  const { everything: store, asker, is } = context
  const { _id, schoolID, currClasses } = student
  if (!asker.userId) return
  const by = signatureOf(store, asker.userId)
  const name = studentCalled(student)
  const parents = familyOf(store, _id, 'parent')
  const [was, now] = [before, student].map(each => {
    const { details } = needsOf(each, [])
    return details ? `“${details}”` : 'nothing'
  })
  if (was !== now) {
    const text = `${by} has changed the allergies and needs of ${name}: it said ${was}, and now says ${now}.`
    const caring = [...classTeachers(store, student), ...holdersOf(store, schoolID, infirmary)]
    tellOthers(context, student, [...parents, ...caring], text)
  }
  if (is(management)) return
  const said = (value: Student['dob'] | string) => (value instanceof Date ? formatDay(value) : (value ?? 'nothing'))
  const renamed = identity.flatMap(([field, called]) =>
    said(student[field]) === said(before[field])
      ? []
      : `${called} from ${said(before[field])} to ${said(student[field])}`,
  )
  if (renamed.length)
    tellOthers(
      context,
      student,
      holdersOf(store, schoolID, ['admin']),
      `${by} has changed on the school’s record of ${name}: ${renamed.join(', ')}.`,
    )
  const moved = wayHome.flatMap(([field, called]) => (student[field] === before[field] ? [] : called))
  if (moved.length) {
    const rides = currClasses?.some(each => each.type === 'BusRoute')
    const bus = rides ? holdersOf(store, schoolID, ['gpsadmin']) : []
    const text = `${by} has changed on the school’s record of ${name}: ${moved.join(', ')}.`
    tellOthers(context, student, [...parents, ...bus], text)
  }
}

export function addStudent(store: Records, student: NewStudent) {
  const { schoolID, studentID } = student
  const objection = objectionToStudent(
    student,
    (field, value) => !!store.first(Students, { schoolID, [field]: { $alike: value } }),
  )
  const _id = newRecordId(store, 'Student', schoolID, studentID, objection)
  return store.put(Students, {
    ...student,
    _id,
    contact: identified(student.contact),
    currClasses: [],
    oldClasses: [],
  })
}

export const methods: Handlers = {
  insStudent: only(['admin'])(({ store }, student) => void addStudent(store, student)),

  exitStd: managers((context, { idSelected, lastDate, tc }, was) => {
    const { store, studentOf } = context
    const student = studentOf(idSelected)
    assertStill(context, { lastDate: student.dol, tc: student.tc }, was)
    const said = noteLastDay(store, student, lastDate)
    store.update(Students, idSelected, lastDate && tc ? { set: { tc } } : { unset: ['tc'] })
    return said
  }),

  stdAddGroup: managers((context, { idSelected, groupsName, rollNo, joinDate, feeTemplate }) => {
    const { store, studentOf, classOf } = context
    const student = studentOf(idSelected)
    if (!groupsName) throw wrong('Select a group or class.')
    const aClass = classOf(groupsName)
    if (feeTemplate && !aClass.feeTemplate?.includes(feeTemplate))
      throw wrong(`${className(aClass)} has no fee ${feeTemplate}.`)
    const doj = joinDate ?? firstDay(aClass, student)
    assertNotOver(store, aClass, doj)
    if (!changeMembership(store, rolls => rolls.join(aClass._id, student, { rollNo, doj, feeId: feeTemplate }))) {
      const known = aClass.studentList?.find(line => line._id === student._id)
      throw wrong(`${studentCalled(student)} is in ${className(aClass)} already, from ${formatDay(known?.doj)}.`)
    }
    const [other] = mainsBeside(store, student._id, aClass)
    const from = isToCome({ doj }) ? ` from ${formatDay(doj)}` : ''
    return `${studentCalled(student)} has been added to ${className(aClass)}${from}${other ? `, and is in ${other.cls} as well` : ''}.`
  }),

  stdRemoveGroup: managers((context, { idSelected, groupsName }, meant) => {
    const student = context.studentOf(idSelected)
    if (!groupsName) throw wrong('Select a group or class.')
    const aClass = context.classOf(groupsName)
    takeOff(context, student, aClass, meant)
    const [other] = mainsBeside(context.store, student._id, aClass)
    const where = aClass.typeOfClass === 'Main' ? `, and is in ${other?.cls ?? 'no class'} now` : ''
    return `${studentCalled(student)} has been removed from ${className(aClass)}${where}.`
  }),

  changeStd: only(teaching)((context, id, _studentID, classId, _school, action, _now, meant) => {
    const student = context.studentOf(id, 'staff')
    if (action === 'remove') return takeOff(context, student, context.classOf(classId, 'staff'), meant)
    leaveSchool(context.store, student)
    tellOfStriking(context, student, classId, `noted that ${studentCalled(student)} has left the school`)
  }),

  stdBadge: signedIn((context, _school, classId) => {
    const aClass = context.classOf(classId)
    if (!finds(context, 'studentLeaderboard')) return []
    // The best of the class, and of these whom the asker may see.
    const best = topFive(context.store.find(Students, { 'currClasses.classId': aClass._id }))
    const shown = best.flatMap(student => seen(context, 'Student', student) ?? [])
    return shown.map(({ studentID, points, studentName = '' }) => ({
      studentId: studentID,
      noOfPoints: points,
      studentName,
    }))
  }),

  addSibling: signedIn(({ store, asker, is, opensStudent, studentOf }, link) => {
    const student = studentOf(link.studentId)
    const keepsRecord = is(teaching) && opensStudent(student._id, 'staff')
    if (!keepsRecord && !isOwnStudent(asker.role, student._id)) throw new Refused()
    const siblings = link.sibling.map(id => {
      const found = store.get(Students, `${student.schoolID}-${id}`)
      if (!found || (!keepsRecord && !isOwnStudent(asker.role, found._id))) throw new Refused()
      return found
    })
    const all = [student, ...siblings]
    for (const each of all) addSiblings(store, each, all)
    return 'Sibling information has been updated'
  }),
}

/** By which an office finds a student among thousands. */
const short = [
  'schoolID',
  'studentID',
  'admissionNo',
  'otherID',
  'studentName',
  'status',
  'currClasses.cls',
  'currClasses.year',
] as const

export const publications: Publishers = {
  studentshortlist: only(schoolside)(() => [records(Students, {}, { fields: short })]),
  student1: signedIn(({ is, studentOf }, id) => [records(Students, { _id: is(schoolside) ? id : studentOf(id)._id })]),
  studentsbasic: signedIn(({ is, classOf }, classId) => [
    classId === 'ALL' && is(staff)
      ? records(Students, {}, { fields: ['schoolID', 'studentID', 'studentName'] })
      : records(Students, { 'currClasses.classId': classOf(classId)._id }, { fields: basic }),
  ]),
  studentone: signedIn(({ studentOf }, id) => [records(Students, { _id: studentOf(id)._id })]),
  studentother: signedIn(({ studentOf }, id, msgType) => {
    const selector: Selector = { studentID: studentOf(id)._id, msgType }
    return [records('StudentOther', selector)]
  }),
  studentotherS: signedIn((_, _id) => [records('StudentOther', { _id })]),
}

/** A house is chosen by its badge, which says what it is called and how it looks. */
function houseOf({ everything }: Context, { schoolID, house }: Student) {
  if (!house?.badgeId) return {}
  const badge = everything.first(Badges, { schoolID, code: house.badgeId, applicableFor: 'House' })
  if (!badge) throw wrong(`The school has no house ${house.badgeId}.`)
  return { badgeId: house.badgeId, badgeDesc: badge.desc ?? house.badgeId, badgeUrl: badge.badgeUrl ?? '' }
}

/** The number of a deleted record may be given again: the next student's is not this family's. */
export function forgetStudent(store: Records, student: Student) {
  const { _id, schoolID, studentID } = student
  for (const role of store.find(RoleRecords, { schoolId: schoolID, parentOf: studentID }))
    store.update(RoleRecords, role._id, { set: { parentOf: without(role.parentOf, [student]) } })
  for (const role of store.find(RoleRecords, { schoolId: schoolID, studentId: studentID }))
    store.update(RoleRecords, role._id, { unset: ['studentId'] })
  for (const sibling of store.find(Students, { schoolID, siblingIds: studentID }))
    store.update(Students, sibling._id, { set: { siblingIds: without(sibling.siblingIds, [student]) } })
  changeMembership(store, rolls => rolls.strike(student))
  for (const role of store.find(RoleRecords, { schoolId: schoolID, 'alist.addInfo.stdlistKey': _id }))
    rebuildRoleList(store, role)
}

export const rules = [
  rule(Students, {
    remove: ['admin'],
    fixed: ['studentID'],
    check({ everything }, { _id, schoolID, admissionNo }, before) {
      if (
        admissionNo !== before?.admissionNo &&
        everything.first(Students, { schoolID, admissionNo: { $alike: admissionNo }, _id: { $ne: _id } })
      )
        throw wrong('Admission No already exists!')
    },
    stamp: (context, student, before) =>
      student.house?.badgeId === before?.house?.badgeId ? {} : { house: houseOf(context, student) },
  }),
]
