/*
 * Takes enrolments of a student in a class, either at once or as a request to the office. Both
 * ways go first through one check of rights, class, student and free seats; the window of
 * enrolment is checked after it. The direct way changes the roll, charges the fees and tells
 * family and staff. The other way files a request that stays open until the student appears on the
 * roll of that class, which answerEnrolments finds by comparing the roll before and after a
 * change. The publications show offered classes and their fee templates.
 */
import { staff } from '../../contract/access.ts'
import { OfficeRequests } from '../../contract/accounts/kinds.ts'
import { type Classyear, enrolmentFields, isFinished } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { isMember, seatsFilled } from '../../contract/classes/stays.ts'
import { formatDay, isWithin, today } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { complete, raised } from '../accounts/requests.ts'
import { familyOf, staffOf } from '../core/outgoing/notify.ts'
import { type Context, type Handlers, only, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { assertOn } from '../core/rights/features.ts'
import { signatureOf } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { chargeEnrolment } from '../fees/recalculation.ts'
import { tellOthers } from '../people/telling.ts'
import { changeMembership } from './members/membership.ts'

/**
 * The query and the function put the same rule in two forms, one for finding classes and one for a
 * class already at hand, so they have to change together. A class without hideClass counts as
 * shown in both.
 */
const offered = { status: true, enroll: true, hideClass: { $ne: true } } as const
export const isOffered = ({ status, enroll, hideClass }: Classyear) => status && enroll && !hideClass

/** The class and the student of an enrolment for which there is room. Families speak only for their own. */
function candidate(context: Context, classId: string, studentID: string) {
  const { store, school, is, isOwnStudent } = context
  // The office completes what was asked for before.
  if (!is(['admin'])) assertOn(context, 'enrolment')
  // Students are kept under school and studentID together: GRN and N7 give GRN-N7. The right to
  // speak for that key is checked before any lookup, so who is refused doesn't learn whether the
  // class or student exists.
  const id = `${school()._id}-${studentID}`
  if (!is(staff) && !isOwnStudent(id)) throw new Refused()
  const aClass = store.get(Classes, classId)
  const student = store.get(Students, id)
  if (!aClass) throw wrong('This class or group no longer exists.')
  if (isFinished(aClass, school().currYear)) throw wrong(`${className(aClass)} (${aClass.year}) is over.`)
  if (!student?.status) throw wrong(`There is no active student ${studentID} in the school.`)
  if (isMember(aClass, studentID)) throw wrong('Already enrolled in the class/group')
  // No maxSeats, or 0, means no limit. With 30 seats, 29 filled let one more in and 30 refuse.
  if (aClass.maxSeats && seatsFilled(aClass) >= aClass.maxSeats) throw wrong(`All ${aClass.maxSeats} seats are taken.`)
  return { of: aClass, student }
}

/**
 * This stays apart from candidate because the office enrols directly without it, also after the
 * closing day.
 */
function assertOpen(aClass: Classyear) {
  if (!isOffered(aClass)) throw wrong('This class or group is not open for enrollment.')
  // Each end of the window is asked by itself, with the other left open, so that the refusal can
  // name the day that matters.
  if (!isWithin(today(), aClass.enrollStDt, undefined))
    throw wrong(`Enrollment opens on ${formatDay(aClass.enrollStDt)}.`)
  if (!isWithin(today(), undefined, aClass.enrollEnDt))
    throw wrong(`Enrollment closed on ${formatDay(aClass.enrollEnDt)}.`)
}

function fileRequest(context: Context, aClass: Classyear, { _id, schoolID, studentID, studentName }: Student) {
  const about = { schoolID, wrkType: 'Enroll' }
  const same = { 'wrkOj.classId': aClass._id, 'wrkOj.studentId': studentID }
  // Only a request that isn't completed stands in the way. After a completed one, the same student
  // can ask for the same class again.
  if (context.store.first(OfficeRequests, { ...about, ...same, rst: { $ne: 'Completed' } }))
    throw wrong('A request for this enrollment is with the school already.')
  const name = aClass.classDescription ?? className(aClass)
  // The check for duplicates finds a request by classId and studentId, while answerEnrolments
  // matches studentKey with the _id of a line on the roll. Without these three, a request could be
  // filed twice or stay open after the enrolment.
  context.store.put(OfficeRequests, {
    ...about,
    ...raised(context),
    rdesc: `Enrolment in ${name}`,
    wrkOj: {
      desc: `${studentCalled({ studentName, studentID })} (${studentID}) would like to join ${name}.`,
      classId: aClass._id,
      studentId: studentID,
      studentKey: _id,
      studentName,
    },
  })
}

/** Whoever asked for a place hears of it, by whatever road the office has given it. */
export function answerEnrolments(context: Context, aClass: Classyear, before: Classyear | undefined) {
  const { asker, everything: store } = context
  // Lines are compared by _id alone, so an edited line is no new arrival. Without a class before,
  // everybody on the roll counts as joined.
  const joined = (aClass.studentList ?? []).filter(line => !before?.studentList?.some(each => each._id === line._id))
  if (!asker.userId || !joined.length) return
  const asked = { schoolID: aClass.schoolID!, wrkType: 'Enroll', 'wrkOj.classId': aClass._id }
  for (const request of store.find(OfficeRequests, { ...asked, rst: { $ne: 'Completed' } })) {
    const { studentKey, studentName } = request.wrkOj ?? {}
    // Requests of students who aren't among the new lines stay open.
    if (joined.some(each => each._id === studentKey))
      complete({ asker, store }, request, `${studentCalled({ studentName })} is enrolled in ${className(aClass)}.`)
  }
}

export const methods: Handlers = {
  addEnrollAuto: only(['admin', 'parent'])((context, _school, classId, fees, studentID) => {
    const { store, is, asker, isOwnStudent } = context
    const { of, student } = candidate(context, classId, studentID)
    // The office also completes requests that came in time, and alone says which fees apply.
    const isOffice = is(['admin'])
    if (!isOffice) {
      // The common check lets staff through for any student. A parent who is also on the staff
      // would pass it for another family's child, so ownership is asked again here.
      if (!isOwnStudent(student._id)) throw new Refused()
      assertOpen(of)
      if (!of.enrollAuto) throw wrong('Automatic enrollment not allowed for this class.')
    }
    // Screens without a choice of fees send the id of the class in its place.
    const own = isOffice && fees !== of._id ? fees : undefined
    // The choice may be the id of a template, which gives its code, or else stands as it was sent.
    // An empty choice becomes undefined.
    const feeId = store.get(FeeTemplates, own)?.code ?? (own || undefined)
    changeMembership(store, rolls => {
      rolls.join(of._id, student, { feeId })
      // A parent who is also on the staff enrols as a parent.
      rolls.confirm(of._id, student._id)
    })
    chargeEnrolment(store, student, of)
    const text = (child: string) => `${signatureOf(store, asker.userId!)} has enrolled ${child} in ${className(of)}.`
    tellOthers(context.everything, student, [...familyOf(store, student._id), ...staffOf(store, of._id)], text)
  }),

  addEnrollManual: signedIn((context, _school, classId, _fees, studentID) => {
    // The fees that a caller sends are not kept in the request. Unlike the direct way, this one
    // holds the office to the window as well.
    const { of, student } = candidate(context, classId, studentID)
    assertOpen(of)
    fileRequest(context, of, student)
  }),
}

/** What whoever thinks of enrolling learns of a class. */
export const offer = [
  'schoolID',
  'class1',
  'section',
  'year',
  'status',
  'typeOfClass',
  'classDescription',
  'classDescriptionLong',
  'whoShouldAttend',
  ...enrolmentFields,
  'validStDt',
  'validEnDt',
  'enrollType',
] as const

export const publications: Publishers = {
  enrollopt: signedIn(({ school }) => [records(Classes, { schoolID: school()._id, ...offered }, { fields: offer })]),
  enrolloptOne: signedIn(({ store }, _id) => {
    const aClass = store.get(Classes, _id)
    // A class that is gone or no longer offered gives an empty list instead of an error.
    if (!aClass || !isOffered(aClass)) return []
    return [records(Classes, { _id }), records(FeeTemplates, { code: { $in: aClass.feeTemplate ?? [] } })]
  }),
}
