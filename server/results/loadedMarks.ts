import { ResultSheets } from '../../contract/results/kinds.ts'
import type { ResultSchema } from '../../contract/results/resultSheets.ts'
import { className } from '../../contract/setup/classyear.ts'
import { Classes } from '../../contract/setup/kinds.ts'
import { type Context, type Handlers, only, wrong } from '../core/rights/access.ts'
import { found, including, type Row, type Sheets, studentNumbered } from '../setup/sheets.ts'
import { handOut, show, withdraw } from './resultSheets.ts'

/** Results that come ready-made in a spreadsheet: a row for each mark of each student. */

/** This year's marks must find the student in the class. Of earlier years the school may have no classes on record. */
function classIdOf({ store, school }: Context, { studentID, class1, section, year }: Row<'Results'>) {
  if (!/^\d{4}$/.test(year)) throw wrong(`Year: “${year}” is not a year like 2026.`)
  const name = [class1, section].filter(Boolean).join('-')
  const known = store.find(Classes, { year }).find(each => className(each) === name)
  if (year !== school().currYear) return known?._id ?? `${school()._id}-${year}-${name}`
  const of = found(known, `class ${name} in ${year}`)
  found(
    of.studentList?.find(each => each.studentID === studentID),
    `student ${studentID} in class ${name}`,
  )
  return of._id
}

function withMark(categories: ResultSchema[], { category, subjectCode, subject, range, marks }: Row<'Results'>) {
  const isCategory = (each: ResultSchema) => each.category === category
  const line = { subjectCode, subject, markrange: range, mark: marks }
  const markd = including(categories.find(isCategory)?.markd ?? [], line, each => each.subject === subject)
  return including(categories, { category, markd }, isCategory)
}

export const sheets: Sheets = {
  Results: {
    needs: ['studentID', 'class1', 'reference', 'year', 'resultType', 'category', 'subject', 'marks'],
    load(context, row) {
      const { class1, section, year: currYear, reference, resultType: resType, pdfRef, status } = row
      const { _id: studentID, schoolID: schoolId = '' } = studentNumbered(context, row.studentID)
      const known = { studentID, classId: classIdOf(context, row), reference, resType }
      const before = context.store.find(ResultSheets, known).find(sheet => sheet.resDetail)
      const sheet = {
        ...{ ...known, schoolId, class1, currYear, msgFrom: 'SchoolAdmin' },
        ...(section && { section }),
        ...(pdfRef && { pdfreference: pdfRef }),
        status: status ? status === 'Show' : !!before?.status,
        resDetail: withMark(before?.resDetail ?? [], row),
      }
      handOut(context, sheet, before, new Date())
    },
    rows: ({ store }) =>
      store.find(ResultSheets).flatMap(({ class1, section, reference, resDetail = [], ...sheet }) =>
        resDetail.flatMap(({ category, markd }) =>
          markd.map(({ subjectCode, subject, markrange: range, mark: marks }) => ({
            studentID: sheet.studentID.slice(sheet.schoolId.length + 1),
            ...{ class1, section, reference, year: sheet.currYear, resultType: sheet.resType },
            ...{ category, subjectCode, subject, range, marks },
            ...{ status: sheet.status ? 'Show' : 'Hide', pdfRef: sheet.pdfreference },
          })),
        ),
      ),
  },
}

function selected({ store }: Context, typed: string[]) {
  const [resCls = '', currYear = '', reference = ''] = typed.map(text => text.trim())
  const matching = store
    .find(ResultSheets, { reference, currYear })
    .filter(sheet => sheet.resCls.toUpperCase() === resCls.toUpperCase())
  if (!matching.length) throw wrong(`No marks of class ${resCls} in ${currYear} have the reference ${reference}.`)
  return matching
}

const administrators = only(['admin'])

export const methods: Handlers = {
  delMarks: administrators((context, selection) => withdraw(context.store, selected(context, selection))),
  statusMarks: administrators((context, selection) => show(context.store, selected(context, selection))),
}
