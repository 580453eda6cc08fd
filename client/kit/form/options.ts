/*
 * Turns a field's choices, either written out or named as a pick list, into entries with a value
 * and a label, for inputs to offer and for records to be read by.
 */
import { useMemo } from 'preact/hooks'
import type { Look, PickList } from '../../../contract/fields.ts'
import { pickList, useFreshPickLists } from '../../core/school/pickLists.ts'
import type { Option } from '../Choice.tsx'
import type { Values } from './entered.ts'
import type { FormLook } from './shown.ts'

export interface Entry {
  value: string
  label: string
  picture?: string
}

const entriesOf = (choices: readonly Option[] = []): Entry[] =>
  choices.map(choice => (typeof choice === 'string' ? { value: choice, label: choice } : choice))

export const pickOf = (choices: FormLook['choices']): PickList | undefined =>
  choices && 'pick' in choices ? choices.pick : undefined

/** What can be chosen, while an input shows it. */
export function useOptions(choices: Look['choices']): readonly Entry[] {
  const pick = pickOf(choices)
  useFreshPickLists(pick)
  // Kept for as long as `choices` is the same object, so that a render doesn't make a new list.
  const own = useMemo(() => (pick ? [] : entriesOf(choices as readonly Option[])), [choices])
  return pick ? pickList(pick) : own
}

/** What people read where a value was chosen for this record. */
export function labelOf(choices: Look['choices'], value: unknown, record: Values = {}): string {
  const pick = pickOf(choices)
  const options = pick ? pickList(pick) : entriesOf(choices as readonly Option[])
  const named = choices && 'named' in choices && record[choices.named!]
  // The list's own label wins; then comes the value with the name from the record, as in "S2
  // Bela"; at last the bare value.
  return options.find(option => option.value === value)?.label ?? (named ? `${value} ${named}` : String(value))
}
