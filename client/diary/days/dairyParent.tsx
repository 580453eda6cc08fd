/*
 * Opens the shared entry form on the parent's block for the student's day.
 */
import { _ } from '../../core/texts/index.ts'
import type { StudentDay } from './DayParts.tsx'
import { EntryForm } from './EntryForm.tsx'

export default function DairyParent(of: StudentDay) {
  return <EntryForm of={of} block="parent" title={_('dairyParent_0', "Parent's Observations for")} />
}
