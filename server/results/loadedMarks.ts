/*
 * Turns spreadsheet rows into stored result sheets and back. Loading a row finds the student and
 * the class, merges the one mark into the sheet with the same student, class, reference and result
 * type, and passes the whole to `handOut`. Listing does the reverse, one row for each mark.
 * Administrators can also withdraw or show all sheets of a class, year and reference at once.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { isSameId } from '../../contract/ids.ts'
import { Students } from '../../contract/people/kinds.ts'
import { ResultSheets } from '../../contract/results/kinds.ts'
import type { ResultSchema, StudentResultSheet } from '../../contract/results/resultSheets.ts'
import { admin, type Context, type Handlers, wrong } from '../core/rights/access.ts'
import {
  after,
  calledIn,
  found,
  including,
  type Row,
  type Sheets,
  studentNumbered,
  unemptied,
} from '../sheets/sheets.ts'
import { handOut, show, withdraw } from './resultSheets.ts'
import { numberOf } from './scores.ts'

/** Results that come ready-made in a spreadsheet: a row for each mark of each student. */

/** Marks must find the student in the class. Of earlier years the school may have no classes on record, or no rolls. */
function classNamed({ store, school }: Context, { studentID, class1, section, year }: Row<'marks'>) {
  const name = [class1, section].filter(Boolean).join('-')
  const known = store.find(Classes, { year }).find(each => isSameId(className(each), name))
  // Only another year gets by without a roll. If the class isn't on record either, an id is
  // composed from school, year and name: GRN, 2020 and 8-A give GRN-2020-8-A. In the current year,
  // or where a roll exists, both class and student must be found.
  if (year !== school().currYear && !known?.studentList?.length)
    return known ?? { _id: `${school()._id}-${year}-${name}`, class1, section }
  const aClass = found(known, `class ${name} in ${year}`)
  found(
    aClass.studentList?.find(each => isSameId(each.studentID, studentID)),
    `student ${studentID} in class ${name}`,
  )
  return aClass
}

/** Two subjects may have one name, and are then told apart by their codes. */
function withMark(categories: ResultSchema[], row: Row<'marks'>, was = row) {
  const { category, subjectCode, subject, range, marks } = row
  // Compares with `was`, the row before it was edited, so that a corrected name or code still
  // finds its mark. Codes decide only where both sides have one.
  const isSubject = (each: ResultSchema['markd'][number]) =>
    isSameId(each.subject, was.subject) &&
    (!was.subjectCode || !each.subjectCode || isSameId(each.subjectCode, was.subjectCode))
  // `known` is the mark as it stood, `there` the category it belongs to now. They part when an
  // edit moves a mark to another category.
  const known = calledIn(categories, 'category', was.category)?.markd.find(isSubject)
  const there = calledIn(categories, 'category', category)
  const line = {
    subjectCode: after(subjectCode, known?.subjectCode),
    subject: (was === row && known?.subject) || subject,
    markrange: after(range, known?.markrange),
    mark: marks,
  }
  const markd = including(there?.markd ?? [], line, each => each === known)
  // A mark that moves is taken out of its old category, and a category left without marks goes
  // too. The target category is left whole here, because its new list is already in `markd`.
  const others = categories.flatMap(each => {
    const rest = each === there ? each.markd : each.markd.filter(mark => mark !== known)
    return rest.length ? { ...each, markd: rest } : []
  })
  return including(others, { category: there?.category ?? category, markd }, each => each.category === there?.category)
}

/** A row says how a result starts. It neither shows nor hides the other marks of one that is there. */
function isShown({ status }: Row<'marks'>, before: StudentResultSheet | undefined, marks: ResultSchema[]) {
  // Without a status in the row, a sheet that exists stays as it is, and a new one starts hidden.
  const shows = unemptied(status, 'Status') ? status === 'Show' : !!before?.status
  // `marks` already includes this row. A hidden sheet with one mark can thus be shown by loading
  // that mark again, but not by a row that adds a second.
  if (before && shows !== !!before.status && marks.flatMap(each => each.markd).length > 1)
    throw wrong(
      shows
        ? 'The other marks of this result are hidden. “Change status - show” shows them all.'
        : 'The other marks of this result are shown already.',
    )
  return shows
}

export const sheets: Sheets = {
  marks: {
    load(context, row, { was }) {
      const { year: currYear, reference, resultType: resType, pdfRef } = row
      const { _id: studentID, schoolID: schoolId = '' } = studentNumbered(context, row.studentID)
      const aClass = classNamed(context, row)
      const whose = { studentID, classId: aClass._id }
      // Cards made from reports are kept among the same records. Asking for `resDetail` keeps a
      // row from being merged into one of those.
      const before = context.store
        .find(ResultSheets, whose)
        .find(each => each.resDetail && isSameId(each.reference, reference) && isSameId(each.resType, resType))
      const resDetail = withMark(before?.resDetail ?? [], row, was)
      // The order of the spreads matters: `before` brings its id and its own spelling of reference
      // and type, and what follows it is replaced by this row's values.
      const sheet = {
        reference,
        resType,
        class1: aClass.class1,
        ...(aClass.section && { section: aClass.section }),
        ...before,
        ...whose,
        schoolId,
        currYear,
        msgFrom: 'SchoolAdmin',
        pdfreference: after(pdfRef, before?.pdfreference),
        status: isShown(row, before, resDetail),
        resDetail,
      }
      handOut(context, sheet, before, new Date())
    },
    // Sheets without `resDetail` give no rows.
    rows: ({ store }) =>
      store.find(ResultSheets).flatMap(({ class1, section, reference, resDetail = [], ...sheet }) =>
        resDetail.flatMap(({ category, markd }) =>
          markd.map(({ subjectCode, subject, markrange: range, mark: marks }) => ({
            studentID: numberOf(sheet),
            name: store.get(Students, sheet.studentID)?.studentName,
            class1,
            section,
            reference,
            year: sheet.currYear,
            resultType: sheet.resType,
            category,
            subjectCode,
            subject,
            range,
            marks,
            status: sheet.status ? 'Show' : 'Hide',
            pdfRef: sheet.pdfreference,
          })),
        ),
      ),
  },
}

function selected({ store }: Context, typed: string[]) {
  // The typed values come by position: class, year, reference. Only the class is compared
  // regardless of case.
  const [resCls = '', currYear = '', reference = ''] = typed.map(text => text.trim())
  const matching = store
    .find(ResultSheets, { reference, currYear })
    .filter(sheet => sheet.resCls.toUpperCase() === resCls.toUpperCase())
  // An empty selection is refused, so a mistyped reference doesn't look like success.
  if (!matching.length) throw wrong(`No marks of class ${resCls} in ${currYear} have the reference ${reference}.`)
  return matching
}

export const methods: Handlers = {
  delMarks: admin((context, selection) => withdraw(context.store, selected(context, selection))),
  statusMarks: admin((context, selection) => show(context.store, selected(context, selection))),
}
