import { isDeepStrictEqual } from 'node:util'
import dayjs from 'dayjs'
import { isOwnStudent, management, may, staff as staffRoles, teaching } from '../../contract/access.ts'
import { dateOf, today } from '../../contract/days.ts'
import { type Directive, nameIn } from '../../contract/files.ts'
import { selfEdited, type Teacher } from '../../contract/people/employee.ts'
import type { Student } from '../../contract/people/student.ts'
import { type Classyear, className } from '../../contract/setup/classyear.ts'
import { isPast, rebuildRoleList } from '../accounts/accounts.ts'
import { type Context, type Handlers, only, Refused, signedIn, staff, wrong } from '../core/access.ts'
import { isStored } from '../core/files.ts'
import type { Publishers } from '../core/live.ts'
import type { Records } from '../core/store.ts'
import { writerOf } from '../core/writer.ts'
import type { WriteRule, WriteRules } from '../core/writes.ts'

/** The record without these fields. They are left out, not emptied: another subscription may show them. */
const without = <T extends object>(record: T, fields: readonly (keyof T)[]) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !fields.includes(name as keyof T))) as T

// Students

/**
 * What the asker may see of a student: families no group that is hidden from them, and staff no telephone numbers unless
 * the school lets them.
 */
export function studentFor({ asker, store }: Context) {
  if (may(asker.roles, management)) return (student: Student) => student
  return (student: Student): Student => {
    const seen = without(student, ['idWithAccess'])
    if (isOwnStudent(asker.role, student._id))
      return { ...seen, currClasses: student.currClasses?.filter(each => !each.showHide) }
    if (store.get('School', student.schoolID)?.optSklTeachNoInfo) return seen
    const contact = student.contact?.map(each => without(each, ['mobileNo', 'phoneNo']))
    return { ...without(seen, ['mailID', 'studentMobileNo']), contact }
  }
}

const basic = [
  ...(['schoolID', 'studentID', 'studentName', 'status', 'currClasses', 'picture', 'gender', 'points'] as const),
  ...(['house', 'currBadges', 'aboutYou', 'yourInterests', 'splAbled', 'allergies'] as const),
] satisfies (keyof Student)[]

/** What the whole staff may find: skills and interests of students, and how to reach their parents. */
const findable: string[] = [
  ...['_id', ...basic, 'admissionNo', 'studentMobileNo', 'contact'],
  ...['otherAchievements', 'extraActParticipate', 'extraTrain'],
]

export function foundStudent(context: Context) {
  const seen = studentFor(context)
  if (may(context.asker.roles, management)) return seen
  return (student: Student) =>
    Object.fromEntries(Object.entries(seen(student)).filter(([field]) => findable.includes(field))) as Student
}

/** Takes a student off the rolls of these classes, which keep the student's name for the days before. */
function leaveClasses(store: Records, student: Student, classes: Classyear[]) {
  for (const of of classes) {
    const studentList = of.studentList?.map(each =>
      each._id === student._id && !each.dol ? { ...each, dol: dateOf(today()) } : each,
    )
    const currFilledSeat = studentList?.filter(each => !each.dol).length
    store.update('Classyear', of._id, { set: { studentList, currFilledSeat } })
  }
  const { currClasses = [], oldClasses = [] } = student
  const hasLeft = ({ classId }: { classId?: string }) => classes.some(of => of._id === classId)
  const left = currClasses.filter(hasLeft).map(each => ({ ...each, status: false }))
  store.update('Student', student._id, {
    set: { currClasses: currClasses.filter(each => !hasLeft(each)), oldClasses: [...oldClasses, ...left] },
  })
  for (const role of store.find('UsrRole', { schoolId: student.schoolID }))
    if (isOwnStudent(role, student._id)) rebuildRoleList(store, role)
}

/** Notes on a student's record who else of the family is at the school. */
function addSiblings(store: Records, { _id, siblingIds = [], siblingDetails = '' }: Student, others: Student[]) {
  const added = others.filter(each => each._id !== _id && !siblingIds.includes(each.studentID))
  const lines = added
    .map(each => [each.studentName, each.currClasses?.find(one => one.type === 'Main')?.cls].filter(Boolean).join(', '))
    .filter(line => !siblingDetails.includes(line))
  store.update('Student', _id, {
    set: {
      siblingSchool: true,
      siblingIds: [...siblingIds, ...added.map(each => each.studentID)],
      siblingDetails: [siblingDetails, ...lines].filter(Boolean).join('\n'),
    },
  })
}

const students = {
  changeStd: only(teaching)(({ store, studentOf, classOf }, id, _studentID, classId, _school, action) => {
    const student = studentOf(id, 'staff')
    if (action === 'remove') return leaveClasses(store, student, [classOf(classId)])
    leaveClasses(store, student, store.find('Classyear', { 'studentList._id': id }))
    store.update('Student', id, { set: { status: false, dol: dateOf(today()) } })
  }),

  addSibling: signedIn(({ store, asker, studentOf }, link) => {
    const student = studentOf(link.studentId)
    const isFamily = !may(asker.roles, staffRoles)
    const siblings = link.sibling.map(id => {
      const found = store.get('Student', `${student.schoolID}-${id}`)
      if (!found || (isFamily && !isOwnStudent(asker.role, found._id))) throw new Refused()
      return found
    })
    const all = [student, ...siblings]
    for (const each of all) addSiblings(store, each, all)
    return 'Sibling information has been updated'
  }),
} satisfies Handlers

// Employees

const isSelf = ({ asker }: Context, employee: string) => asker.role?.alist?.addInfo?.empIdf === employee

/** The employee's id, if the asker may know all about the employee. */
const about = (context: Context, employee: string) => {
  if (!may(context.asker.roles, management) && !isSelf(context, employee)) throw new Refused()
  return employee
}

/** An employee without what colleagues need not know of each other. */
export const asColleague = (employee: Teacher) =>
  without(employee, ['dob', 'Contact', 'mStatus', 'Relation', 'Rmobno', 'idWithAccess', 'tagId'])

const employees = {
  getTeachClassList: staff(({ store }, id) => {
    const employee = store.get('Teacher', id)
    if (!employee) throw wrong('This employee is not in the records.')
    const clsList = store
      .find('Classyear', { schoolID: employee.schoolID, 'classTeacher._id': id }, { sort: { year: -1, class1: 1 } })
      .map(of => {
        const place = of.classTeacher!.find(each => each._id === id)!
        const status = !!of.status && !isPast(place.dol)
        return { cls: className(of), year: of.year!, type: of.typeOfClass!, role: place.headTeacher!, status }
      })
    store.update('Teacher', id, { set: { clsList } })
  }),
} satisfies Handlers

// The school's repositories of pictures (ImagesC) and of other files (ImagesC1)

type Repository = 'ImagesC' | 'ImagesC1'

/** Who loaded an entry, and when. */
function loader(context: Context) {
  const { user, name } = writerOf(context)
  return { loadedBy: name, loadedUserId: user._id, loadedUserName: user.username ?? user._id, creationDate: new Date() }
}

const fileAway = (repository: Repository, what: string, ...directives: Directive[]) =>
  staff((context, address: string) => {
    if (!isStored(address)) throw wrong('This file is not stored here.')
    const { store, asker } = context
    const file = { src: address, filename: nameIn(address) }
    store.put(repository, {
      schoolID: asker.role!.schoolId,
      ...loader(context),
      desc: `${what}, ${dayjs().format('DD-MMM-YY HH:mm')}`,
      attachURL: directives.map(directive => ({ ...file, directive })),
    })
  })

const removeFrom = (repository: Repository) =>
  staff(({ store, asker }, { id }: { id: string }) => {
    const entry = store.get(repository, id)
    if (!entry) throw wrong('This entry no longer exists.')
    if (entry.loadedUserId !== asker.userId && !may(asker.roles, management)) throw new Refused()
    store.remove(repository, id)
  })

export const methods: Handlers = {
  ...students,
  ...employees,
  repdel1: removeFrom('ImagesC'),
  repdel2: removeFrom('ImagesC1'),
  cameraload: fileAway('ImagesC', 'Photo', 'imageLoadL', 'imageLoadM', 'imageLoadS'),
  videoload: fileAway('ImagesC1', 'Video', 'videoLoad'),
}

export const publications: Publishers = {
  studentsbasic: staff(({ classOf }, classId) => [
    { cache: 'Student', selector: { 'currClasses.classId': classOf(classId, 'staff')._id }, fields: basic },
  ]),
  studentone: signedIn((context, id) => [
    { cache: 'Student', selector: { _id: context.studentOf(id)._id }, show: studentFor(context) },
  ]),
  imagesgallery: signedIn(({ store, studentOf, classOf }, id) => {
    const of = store.get('Student', id) ? studentOf(id) : classOf(id)
    return [{ cache: 'ImageGallery', selector: { imgid: of._id, show: true } }]
  }),
  teachers: staff(() => [{ cache: 'Teacher', selector: {}, show: asColleague }]),
  teachershortlistone: staff((_, id) => [{ cache: 'Teacher', selector: { _id: id }, show: asColleague }]),
  teacherSingle: staff((context, id) => [{ cache: 'Teacher', selector: { _id: about(context, id) } }]),
  awardsTeach: staff((context, id) => [
    { cache: 'TeacherOther', selector: { teacherId: about(context, id), msgType: 'Appreciation' } },
  ]),
  filerepC: staff(() => [{ cache: 'ImagesC', selector: {} }]),
  filerepF: staff(() => [{ cache: 'ImagesC1', selector: {} }]),
}

// What people write on records themselves

/** A write that changes these fields and nothing else. */
function touching<T extends object>(
  fields: readonly (keyof T)[],
  mayWrite: (context: Context, person: T, before: T) => boolean,
): WriteRule<T> {
  return {
    who: 'signedIn',
    allow: (context, person, before) =>
      isDeepStrictEqual(without(person, fields), without(before!, fields)) && mayWrite(context, person, before!),
  }
}

const insertFile = { who: staffRoles, stamp: loader }

export const writes: WriteRules = {
  ImagesC: { insert: insertFile },
  ImagesC1: { insert: insertFile },
  Student: {
    update: touching(['picture'], ({ asker, store }, student) => {
      if (may(asker.roles, teaching)) return true
      return isOwnStudent(asker.role, student._id) && !!store.get('School', student.schoolID)?.optSklPhotoUpd
    }),
  },
  Teacher: {
    update: touching([...selfEdited, 'picture_url'], (context, { _id, schoolID, phoneNo }, before) => {
      const { asker, store } = context
      if (may(asker.roles, ['admin'])) return true
      const isFixed = phoneNo && phoneNo !== before.phoneNo && store.get('School', schoolID)?.optSklTeacherShrNo
      return !isFixed && (may(asker.roles, management) || isSelf(context, _id))
    }),
  },
}
