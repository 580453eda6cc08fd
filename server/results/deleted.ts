import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import { rule } from '../core/rights/rules.ts'
import type { Acting } from '../core/rights/writer.ts'
import { withdraw } from './resultSheets.ts'
import { consolidate } from './summaries.ts'

/** The number of a deleted student may be given again, and the next family is not to find these results as theirs. */
function forget(acting: Acting, { _id, schoolID: schoolId, studentID }: Student) {
  const { store } = acting
  withdraw(store, store.find(ResultSheets, { studentID: _id }))
  const classes = new Set<string>()
  for (const sheet of store.find(MarkSheets, { schoolId })) {
    const stdMarks = sheet.stdMarks.filter(row => row.stdId !== studentID)
    const loadMarks = sheet.loadMarks?.filter(block => block.studentID !== studentID)
    if (stdMarks.length < sheet.stdMarks.length || loadMarks?.length !== sheet.loadMarks?.length) {
      store.put(MarkSheets, { ...sheet, stdMarks, ...(loadMarks && { loadMarks }) })
      classes.add(sheet.classId)
    }
  }
  for (const of of store.find('Classyear', { _id: { $in: [...classes] } })) consolidate(acting, of)
}

export const rules = [
  rule(Students, {
    follow({ asker, everything }, student, before) {
      if (!student && before) forget({ asker, store: everything }, before)
    },
  }),
]
