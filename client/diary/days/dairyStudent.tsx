import { _ } from '../../core/texts/index.ts'
import type { StudentDay } from './DayParts.tsx'
import { EntryForm } from './EntryForm.tsx'

export default function DairyStudent(of: StudentDay) {
  const words = {
    title: _('diaryStudent_0', "Student's Observations for"),
    date: _('diaryStudent_1', 'Date'),
    submit: _('diaryStudent_2', 'Insert'),
    reset: _('diaryStudent_3', 'Reset'),
  }
  return <EntryForm of={of} block="student" words={words} />
}
