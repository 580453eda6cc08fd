/*
 * Opens the shared entry form on the student's block, for the student and day passed in.
 */
import { _ } from '../../core/texts/index.ts'
import type { StudentDay } from './DayParts.tsx'
import { EntryForm } from './EntryForm.tsx'

export default function DairyStudent(of: StudentDay) {
  return <EntryForm of={of} block="student" title={_('diaryStudent_0', "Student's Observations for")} />
}
