import { Classes } from '../../contract/classes/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import type { Acting } from '../core/rights/writer.ts'
import { withdraw } from './resultSheets.ts'
import { consolidate } from './summaries.ts'

/** The number of a deleted student may be given again, and the next family is not to find these results as theirs. */
export function removeResults(acting: Acting, { _id, schoolID: schoolId, studentID }: Student) {
  const { store } = acting
  withdraw(store, store.find(ResultSheets, { studentID: _id }))
  const classes = new Set<string>()
  for (const sheet of store.find(MarkSheets, { schoolId })) {
    const stdMarks = sheet.stdMarks.filter(row => row.stdId !== studentID)
    const loadMarks = sheet.loadMarks?.filter(block => block.studentID !== studentID)
    if (stdMarks.length < sheet.stdMarks.length || loadMarks?.length !== sheet.loadMarks?.length) {
      // The summaries are reckoned once for each class, below.
      store.withoutRules.put(MarkSheets, { ...sheet, stdMarks, ...(loadMarks && { loadMarks }) })
      classes.add(sheet.classId)
    }
  }
  for (const aClass of store.find(Classes, { _id: { $in: [...classes] } })) consolidate(acting, aClass)
}
