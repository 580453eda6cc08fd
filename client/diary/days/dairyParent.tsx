import { _ } from '../../core/texts/index.ts'
import type { StudentDay } from './DayParts.tsx'
import { EntryForm } from './EntryForm.tsx'

export default function DairyParent(of: StudentDay) {
  const words = {
    title: _('dairyParent_0', "Parent's Observations for"),
    date: _('dairyParent_1', 'Date'),
    submit: _('dairyParent_2', 'Insert'),
    reset: _('dairyParent_3', 'Reset'),
  }
  return <EntryForm of={of} block="parent" words={words} />
}
