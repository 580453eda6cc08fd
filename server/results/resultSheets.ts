/*
 * Turns a prepared report into a result sheet for each student, and shows, remarks on or deletes
 * those sheets. Loading renews the report from the class first, then puts one hidden sheet per
 * student that refers back to it; families can read a sheet only once it has been shown. Later
 * calls for the whole batch find its sheets again through loadedFrom. A sheet that is loaded anew
 * keeps its id and its remarks, as it is laid over the earlier one.
 */
import { management, staff as staffRoles, teaching } from '../../contract/access.ts'
import { className } from '../../contract/classes/names.ts'
import { ResultSheets } from '../../contract/results/kinds.ts'
import type { ClassResults } from '../../contract/results/records.ts'
import type { StudentResultSheet } from '../../contract/results/resultSheets.ts'
import { leads } from '../classes/classes.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, Refused, staff, wrong, wrote } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'
import { assertStill } from '../core/rights/writes.ts'
import { loadedFrom, renewed } from './job.ts'
import { forgetChanges, sheetOf } from './markSheets.ts'

/** Results may be loaded for a class of a year that the school has no record of. */
const keeps = ({ is, opensClass }: Context, sheet: StudentResultSheet) =>
  is(management) || opensClass(sheet.classId, 'staff')

export const rules = [
  rule(ResultSheets, {
    read: [
      { who: staffRoles, if: keeps },
      { who: teaching, if: ({ opensStudent }, sheet) => opensStudent(sheet.studentID, 'staff') },
      {
        who: ['parent', 'student'],
        // The status is asked first: a hidden sheet is kept even from the student's own family.
        if: (context, sheet) => sheet.status && familyFinds(context, 'results', sheet.studentID),
      },
    ],
  }),
]

/**
 * The id, the class name and the creation stamps are not the caller's to give. The id comes from
 * the earlier sheet, the others are set by handOut.
 */
type Loaded = Omit<StudentResultSheet, '_id' | 'msgType' | 'resCls' | `creation${string}`>

/** Gives a student a sheet, in place of the one that was loaded before. What the teacher wrote on that one stays. */
export function handOut(acting: Acting, sheet: Loaded, before: StudentResultSheet | undefined, at: Date) {
  const { user, name } = writerOf(acting)
  // The order of the spreads matters: what the new sheet bears wins, and what it lacks, such as
  // teacherComment, survives from the earlier one.
  return acting.store.put(ResultSheets, {
    ...before,
    ...sheet,
    resCls: className(sheet),
    msgFrom: sheet.msgFrom || (acting.asker.role?.teacher ? 'Teacher' : 'SchoolAdmin'),
    creationID: user._id,
    creationBy: name,
    creationDate: at,
  })
}

export function loadReport(acting: Acting, report: ClassResults, at = new Date()) {
  const { _id: reference, description: resType, loadMarks = [] } = report
  const { schoolId, classId, class1, section, currYear, pdfreference } = report
  // Keyed by the full id, with the school in front, as the sheets bear it.
  const earlier = new Map(loadedFrom(acting.store, report).map(sheet => [sheet.studentID, sheet]))
  // With the status false, loading again also hides what families could already see.
  const common = { schoolId, classId, class1, section, currYear, pdfreference, resType, reference, status: false }
  return loadMarks.map(({ studentID: number, resultData }) => {
    // The report has bare numbers: S1001 in the school GRN becomes GRN-S1001.
    const studentID = `${schoolId}-${number}`
    return handOut(acting, { ...common, studentID, loadMarks: resultData }, earlier.get(studentID), at)
  })
}

export function show(store: Records, sheets: readonly StudentResultSheet[]) {
  for (const sheet of sheets) store.put(ResultSheets, { ...sheet, status: true })
}

export function withdraw(store: Records, sheets: readonly StudentResultSheet[]) {
  for (const { _id } of sheets) store.remove(ResultSheets, _id)
}

type Named = Parameters<typeof sheetOf>[1]

function reportOf(context: Context, named: Named) {
  const sheet = sheetOf(context, named)
  if (sheet.status !== 'PrepLoad') throw wrong('This sheet is not prepared for loading.')
  return sheet
}

function loadedOf(context: Context, named: Named) {
  const sheets = loadedFrom(context.store, reportOf(context, named))
  // Without this, showing or deleting a report that no student has would pass for done.
  if (!sheets.length) throw wrong('These marks are not loaded to the students.')
  return sheets
}

function keptSheet(context: Context, id: string) {
  const sheet = context.store.need(ResultSheets, id)
  // Narrower than the reading rules: a teacher who sees the sheet only by way of the student can't
  // change it.
  if (!keeps(context, sheet)) throw new Refused()
  return sheet
}

const adminOrTeacher = only(['admin', 'teacher'])

export const methods: Handlers = {
  loadStdMarks: staff((context, named) => {
    const report = reportOf(context, named)
    loadReport(context, renewed(context.store, context.classOf(report.classId), report))
    // The cards now have the marks as they stand, so notes of changes since the last loading are
    // out of date.
    forgetChanges(context.store, report._id)
  }),
  statusStdMarks: staff((context, named) => show(context.store, loadedOf(context, named))),
  delStdMarks: staff((context, named) => {
    const [report, loaded] = [reportOf(context, named), loadedOf(context, named)]
    // A remark on a single card is enough to narrow who may delete the batch.
    if (
      loaded.some(each => each.teacherComment) &&
      !wrote(context, report) &&
      !leads(context, context.classOf(report.classId))
    )
      throw wrong(
        'These report cards bear remarks. Only who loaded them, the class teacher or the management can delete them.',
      )
    withdraw(context.store, loaded)
    forgetChanges(context.store, named.id)
  }),

  chgStatus: adminOrTeacher((context, id, _, action, wasShown) => {
    const sheet = keptSheet(context, id)
    if (action === 'del') {
      withdraw(context.store, [sheet])
      return 'Deleted'
    }
    // By what the asker saw: two who press "Hide" at once don't show it again.
    context.store.update(ResultSheets, id, { set: { status: !wasShown } })
    // Names what was done, not the new status: a sheet that was seen as shown is now hidden, and
    // the answer is Hide.
    return wasShown ? 'Hide' : 'Show'
  }),

  updateComment: adminOrTeacher((context, { id, teacherComment, pComment }, was) => {
    // The form sends both as they stand. What was emptied goes.
    const set = { teacherComment, pComment, teacherCommentDt: new Date() }
    const sheet = keptSheet(context, id)
    // Stands before the update, so that a refusal leaves the remarks as they were.
    assertStill(context, sheet, was)
    context.store.update(ResultSheets, sheet._id, { set })
  }),
}
