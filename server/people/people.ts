/*
 * Answers the calls that change students, employees and the two file repositories, and decides
 * which records a subscriber is sent. Each handler is wrapped in a check of who is asking and
 * narrows further inside, mostly by turning an id into a record through the context. Classes are
 * changed through changeMembership, other fields directly in the store. Publications return
 * selections, not the records themselves.
 */
import dayjs from 'dayjs'
import { isOwnStudent, management, may, staff as staffRoles, teaching } from '../../contract/access.ts'
import { dateOf, today } from '../../contract/days.ts'
import { EmployeeAwards } from '../../contract/diary/kinds.ts'
import { type Directive, nameIn } from '../../contract/files.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Selector } from '../../contract/query.ts'
import { type Context, type Handlers, only, Refused, signedIn, staff, wrong } from '../core/access.ts'
import { isStored } from '../core/files.ts'
import { type Publishers, records } from '../core/live.ts'
import type { Records } from '../core/store.ts'
import { changeMembership } from '../setup/membership.ts'
import { basic, loader } from './rules.ts'

// Students

/** Notes on a student's record who else of the family is at the school. */
function addSiblings(store: Records, { _id, siblingIds = [], siblingDetails = '' }: Student, others: Student[]) {
  // siblingIds holds bare numbers, not record ids, so the studentID is compared. With '12' noted
  // already and 12 and 15 given, just 15 is added.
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
    // With 'remove' the student leaves one class and stays at the school. Any other action takes
    // them off the rolls and closes the record as of today.
    if (action === 'remove') return changeMembership(store, rolls => void rolls.leave(classOf(classId)._id, id))
    changeMembership(store, rolls => rolls.leaveAll(student))
    store.update('Student', id, { set: { status: false, dol: dateOf(today()) } })
  }),

  addSibling: signedIn(({ store, asker, studentOf }, link) => {
    const student = studentOf(link.studentId)
    const isFamily = !may(asker.roles, staffRoles)
    // The whole list is checked before the first record is written, so one refused sibling leaves
    // them all unchanged. An unknown number and somebody else’s child meet with the same refusal,
    // which doesn’t tell a family which numbers exist.
    const siblings = link.sibling.map(id => {
      const found = store.get('Student', `${student.schoolID}-${id}`)
      if (!found || (isFamily && !isOwnStudent(asker.role, found._id))) throw new Refused()
      return found
    })
    // The link is noted on both sides: for a student with two siblings three records are updated,
    // each with the other two.
    const all = [student, ...siblings]
    for (const each of all) addSiblings(store, each, all)
    return 'Sibling information has been updated'
  }),
} satisfies Handlers

// Employees

const employees = {
  getTeachClassList: staff(({ store }, id) => {
    const employee = store.get('Teacher', id)
    if (!employee) throw wrong('This employee is not in the records.')
    changeMembership(store, rolls => rolls.employeeChanged(employee))
  }),
} satisfies Handlers

// The school's repositories of pictures (ImagesC) and of other files (ImagesC1)

type Repository = 'ImagesC' | 'ImagesC1'

/**
 * Makes the handler for one kind of upload. The file has to be stored beforehand, as only its
 * address comes in. Three directives give three attachURL entries that differ in the directive
 * alone.
 */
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
    // The entry is fetched first because it holds who loaded it. That person may remove it, and so
    // may the management.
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

/** The employee's id, if the asker may know all about the employee. */
function about({ is, isEmployee }: Context, employee: string) {
  // Returning the id lets this check stand inside a selector: a refusal throws before there is
  // anything to publish.
  if (!is(management) && !isEmployee(employee)) throw new Refused()
  return employee
}

export const publications: Publishers = {
  studentsbasic: staff(({ classOf }, classId) => [
    classId === 'ALL'
      ? records('Student', {}, { fields: ['schoolID', 'studentID', 'studentName'] })
      : records('Student', { 'currClasses.classId': classOf(classId, 'staff')._id }, { fields: basic }),
  ]),
  studentone: signedIn(({ studentOf }, id) => [records('Student', { _id: studentOf(id)._id })]),
  studentother: signedIn(({ studentOf }, id, msgType) => {
    // StudentOther is matched by the whole record id in studentID, not by the bare number.
    const selector: Selector = { studentID: studentOf(id)._id, msgType }
    return [records('StudentOther', selector)]
  }),
  studentotherS: signedIn((_, _id) => [records('StudentOther', { _id })]),
  imagesgallery: signedIn(({ store, studentOf, classOf }, id) => {
    // The id may be a student’s or a class’s. This lookup just decides which, and studentOf or
    // classOf still has to grant the record.
    const of = store.get('Student', id) ? studentOf(id) : classOf(id)
    return [records('ImageGallery', { imgid: of._id, show: true })]
  }),
  teachers: staff(() => [records('Teacher')]),
  teachershortlistone: staff((_, _id) => [records('Teacher', { _id })]),
  teacherSingle: staff((context, id) => [records('Teacher', { _id: about(context, id) })]),
  awardsTeach: staff((context, id) => [records(EmployeeAwards, { teacherId: about(context, id) })]),
  filerepC: staff(() => [records('ImagesC')]),
  filerepF: staff(() => [records('ImagesC1')]),
}
