import { management, may, rolesOf, servesClass, staff as staffRoles } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { isDay } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import { marksProblem, outOf100 } from '../../contract/results/marks.ts'
import type { ClassResults, NewMarkSheet, StudentMarks } from '../../contract/results/records.ts'
import { counted } from '../../contract/words.ts'
import { leads } from '../classes/classes.ts'
import { notify, staffOf } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, Refused, staff, wrong, wrote } from '../core/rights/access.ts'
import { rule, servesClassOf } from '../core/rights/rules.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'
import { remove, update } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { headOf } from './gradebook.ts'
import { loadedFrom, prepareReport } from './job.ts'
import { numberOf } from './scores.ts'
import { neighboursOf } from './sections.ts'
import { consolidate } from './summaries.ts'

/** The lines as they are kept: who somebody is comes from the class, or from the sheet for one who has left it since. */
function checkedRows(
  { stdMarks, maxMarks }: Pick<ClassResults, 'stdMarks' | 'maxMarks'>,
  { studentList = [] }: Classyear,
  before: StudentMarks[] = [],
): StudentMarks[] {
  const listed = studentList.map(({ studentID = '', studentName = '', admissionNo, rollNo }) => ({
    stdId: studentID,
    stdName: studentName,
    stdANo: admissionNo,
    stdRNo: rollNo,
  }))
  const students = new Map([...before, ...listed].map(each => [each.stdId, each]))
  const problem = marksProblem(stdMarks, maxMarks, [...students.keys()])
  if (problem) throw wrong(problem)
  return stdMarks.map(({ stdId, mark, markGrade, stdInEx = 'Include', stdRemarks }) => {
    const { stdName, stdANo, stdRNo } = students.get(stdId)!
    return {
      stdId,
      stdName,
      mark,
      mark100: outOf100(mark, maxMarks),
      stdInEx,
      ...(stdANo && { stdANo }),
      ...(stdRNo && { stdRNo }),
      ...(markGrade && { markGrade }),
      ...(stdRemarks && { stdRemarks }),
    }
  })
}

export function enterMarks(acting: Acting, aClass: Classyear, entered: Omit<NewMarkSheet, 'classId'>, at = new Date()) {
  const { termId, subId, description, descriptionLong, observationDate, typeOfMark, markRange, maxMarks } = entered
  const term = aClass.termList?.find(each => each.termId === termId)
  if (!term) throw wrong(`The class has no term ${termId}.`)
  const taught = aClass.subList?.find(each => each.subId === subId)
  if (!taught) throw wrong(`The class has no subject ${subId}.`)
  if (!isDay(observationDate)) throw wrong('Date is incorrect')
  // A test that was saved twice would count twice.
  if (
    acting.store.count(MarkSheets, {
      classId: aClass._id,
      termId,
      subId,
      description: { $alike: description },
      status: { $in: ['Draft', 'Final'] },
    })
  )
    throw wrong(`${subjectCalled(taught)} has a test ${description} in ${term.desc} already.`)
  return acting.store.put(MarkSheets, {
    ...headOf(acting, aClass, at),
    termId,
    subId,
    description,
    descriptionLong,
    observationDate,
    typeOfMark,
    markRange,
    maxMarks,
    status: 'Draft',
    termDesc: term.desc,
    subject: taught.subject,
    subjectCategory: taught.subjectCategory,
    stdMarks: checkedRows(entered, aClass),
  })
}

/** A sheet of a class that the asker works with. */
export function sheetOf({ store, classOf }: Context, { classId, id }: { classId: string; id: string }) {
  const aClass = classOf(classId, 'staff')
  const sheet = store.need(MarkSheets, id)
  if (sheet.classId !== aClass._id) throw new Refused()
  return sheet
}

/** Marks that somebody has typed go only by that person or who leads the class; the rest can be made again. */
function assertMayDeleteSheet(context: Context, sheet: ClassResults) {
  const isTyped = ['Draft', 'Final'].includes(sheet.status)
  if (isTyped && !wrote(context, sheet) && !leads(context, context.classOf(sheet.classId)))
    throw wrong('Only its writer, the class teacher or the management can delete this sheet.')
}

/** Whether the class is closed to the employee who has entered the marks. Who came and left on one day isn't even on its list. */
const isOrphaned = (store: Records, { teacherId, classId }: ClassResults) =>
  !!teacherId &&
  !store
    .find(RoleRecords, { 'alist.addInfo.empIdf': teacherId })
    .some(role => may(rolesOf(role), management) || servesClass(role, classId))

/** A draft is its writer's alone, for as long as that one can finish it. */
function mayFinish(context: Context, sheet: ClassResults) {
  if (sheet.status !== 'Draft' || !servesClassOf(context, sheet)) return false
  return wrote(context, sheet) || (leads(context, context.classOf(sheet.classId)) && isOrphaned(context.store, sheet))
}

/** Without its report, nobody could take the cards of a class back. */
function assertNotLoaded(store: Records, sheet: ClassResults) {
  const loaded = sheet.status === 'PrepLoad' ? loadedFrom(store, sheet).length : 0
  if (loaded)
    throw wrong(
      `${counted(loaded, 'student')} would keep this report. Take it back first: “Delete Loaded Student Marks”.`,
    )
}

/** The classes on whose report cards these marks stand: their own, and the other sections of those who change. */
function reportedIn({ store, classOf }: Context, { classId, stdMarks }: ClassResults) {
  const [aClass, marked] = [classOf(classId), new Set<string | undefined>(stdMarks.map(row => row.stdId))]
  const others = neighboursOf(store, aClass).filter(each => each.studentList?.some(line => marked.has(line.studentID)))
  return [aClass, ...others].map(each => each._id)
}

function tellOfDeletion(context: Context, sheet: ClassResults) {
  const { store } = context
  const { schoolId, subject, description, termDesc } = sheet
  const { name } = writerOf(context)
  const text = `The final marks of ${className(sheet)} in ${subject} (${termDesc}, ${description}) were deleted by ${name}. Please check the summaries and reports.`
  const told: string[] = []
  for (const classId of reportedIn(context, sheet)) {
    const staff = staffOf(store, classId)
    notify(store, staff, { schoolId, text, from: name, opens: { page: 'marks', class: classId }, but: told })
    told.push(...staff)
  }
}

/** Marks that have changed since are news of the marks, which lead to the report. Once that is loaded again they are in it. */
export function forgetChanges(store: Records, report: string) {
  const opening = { 'about.cache': MarkSheets.cache, 'data.post.opens.record': report }
  for (const { _id } of store.find(Notices, opening)) store.remove(Notices, _id)
}

/** Families keep a report as it was loaded, until that is done again. */
function tellOfOlderReports(context: Context, sheet: ClassResults) {
  const { store, asker, opensClass } = context
  const { schoolId, termId, subId, termDesc, stdMarks } = sheet
  const marked = new Set(stdMarks.map(row => row.stdId))
  const covering = { status: 'PrepLoad', termIdA: termId, subIdA: subId } as const
  for (const report of store.find(MarkSheets, { classId: { $in: reportedIn(context, sheet) }, ...covering })) {
    const { classId } = report
    const loaded = loadedFrom(store, report).filter(card => marked.has(numberOf(card))).length
    if (!loaded) continue
    const [whose, marks] = [counted(loaded, 'student'), `${subjectCalled(sheet)} (${termDesc})`]
    forgetChanges(store, report._id)
    notify(store, [...staffOf(store, classId), opensClass(classId, 'staff') ? asker.userId : undefined], {
      schoolId,
      from: writerOf(context).name,
      text: `The marks of ${className(sheet)} in ${marks} have changed since “${report.description}” was loaded for ${whose}. Please load it and show it again.`,
      opens: { page: 'report', class: classId, record: report._id },
      about: { cache: MarkSheets.cache, id: sheet._id },
    })
  }
}

/** A subject or a term that is over still counts in everybody's year. */
function assertWithoutMarks(store: Records, aClass: Classyear, { subList = [], termList = [] }: Classyear) {
  const gone = [
    ...subList
      .filter(({ subId }) => !aClass.subList?.some(each => each.subId === subId))
      .map(each => ({ name: subjectCalled(each), of: { subId: each.subId } })),
    ...termList
      .filter(({ termId }) => !aClass.termList?.some(each => each.termId === termId))
      .map(({ termId, desc = termId }) => ({ name: desc, of: { termId } })),
  ]
  const marked = gone.find(({ of }) => store.first(MarkSheets, { classId: aClass._id, status: 'Final', ...of }))
  if (marked)
    throw wrong(
      `${className(aClass)} has final marks in ${marked.name}, which count for the year, so it stays on the list. Delete them first if they were a mistake.`,
    )
}

export const rules = [
  rule(Classes, {
    check: ({ everything }, aClass, before) => before && assertWithoutMarks(everything, aClass, before),
  }),
  rule(MarkSheets, {
    read: [{ who: staffRoles, if: servesClassOf }],
    derived: { mayFinish },
    update: [
      {
        who: staffRoles,
        if: mayFinish,
        fields: ['status', 'typeOfMark', 'markRange', 'maxMarks', 'stdMarks'],
      },
    ],
    remove: [{ who: staffRoles, if: servesClassOf }],
    check(_, { status }, before) {
      if (before?.status === 'Draft' && status !== 'Draft' && status !== 'Final')
        throw wrong('A draft can only be made final.')
    },
    stamp: ({ classOf }, sheet, before) => ({ stdMarks: checkedRows(sheet, classOf(sheet.classId), before?.stdMarks) }),
    follow(context, sheet, before) {
      const touched = (sheet ?? before)!
      if (!sheet) {
        assertMayDeleteSheet(context, touched)
        assertNotLoaded(context.store, touched)
      }
      if (touched.status !== 'Final') return
      consolidate(context, context.classOf(touched.classId))
      if (!sheet) tellOfDeletion(context, touched)
      else if (before?.status === 'Draft') tellOfOlderReports(context, sheet)
    },
  }),
]

export const methods: Handlers = {
  internalR2: staff((context, entered) => void enterMarks(context, context.classOf(entered.classId, 'staff'), entered)),
  finalStdMarks: staff((context, named) => {
    const sheet = sheetOf(context, named)
    if (sheet.status !== 'Draft') throw wrong('Only a draft can be made final.')
    update(context, MarkSheets, sheet._id, { set: { status: 'Final' } })
  }),
  delResult: staff((context, { _id }) => remove(context, MarkSheets, _id)),
  // The teachers were told by the removal itself, which still knew the class and can't be left out by a client.
  intResNotify: staff(() => undefined),
  intResJob2: staff((context, job) => {
    const aClass = context.classOf(job.cclass, 'staff')
    // A summary that was deleted comes back by this.
    consolidate(context, aClass)
    prepareReport(context, aClass, job)
  }),
}

export const publications: Publishers = {
  intResList: staff(({ classOf }, _, classId) => [
    // The marks come with the one sheet that is opened.
    records(MarkSheets, { classId: classOf(classId, 'staff')._id }, { fields: inList }),
  ]),
  intResListOne: staff(({ classOf }, _, classId, _id) => [
    records(MarkSheets, { _id, classId: classOf(classId, 'staff')._id }),
  ]),
}

const inList = [
  'schoolId',
  'classId',
  'currYear',
  'status',
  'termId',
  'subId',
  'subject',
  'description',
  'maxMarks',
  'creationId',
  'teacherName',
  'observationDate',
  'lastUpdateDt',
] as const
