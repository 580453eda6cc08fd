import { contentOf, type Field, type Look, lookOf } from '../../../contract/fields.ts'
import type { Values } from './draft.ts'

/** What a form shows of a record: a field, or a group or list with what it shows of that. */
export interface Shown {
  /** Where the value stands in the record that holds it. */
  key: string
  field: Field
  look: FormLook & { required: boolean }
  parts?: Shown[]
}

/** A form's own words and choices for a field. Choices may follow what else was entered. */
export type FormLook = Omit<Look, 'choices'> & {
  choices?: Look['choices'] | ((record: Values) => Look['choices'])
  /** Marks a field that the form's own check wants. */
  required?: boolean
}

/**
 * The fields to show, in this order: all that aren't hidden, or those named. "contact.name" is of the contacts no more
 * than their names; "profile.userName" stands alone, without its group.
 */
export function shownFields(
  record: Record<string, Field>,
  names: readonly string[] = Object.keys(record),
  looks: Partial<Record<string, FormLook>> = {},
  within = '',
): Shown[] {
  const shown = new Map<string, Shown>()
  for (const name of names) {
    const [key = '', ...rest] = name.split('.')
    const field = record[key]
    if (!field) throw new Error(`There is no field ${within}${name}`)
    const { entries, item } = contentOf(field)
    const path = `${within}${key}.`
    if (entries && rest.length) {
      for (const part of shownFields(entries, [rest.join('.')], looks, path))
        shown.set(`${key}.${part.key}`, { ...part, key: `${key}.${part.key}` })
      continue
    }
    const own = { ...lookOf(field), ...looks[within + key] }
    const look = { ...own, required: own.required || !!own.missing }
    if (look.input === 'hidden' || shown.has(key)) continue
    const inner = look.input ? undefined : (entries ?? (item && contentOf(item).entries))
    const some = names.flatMap(each => (each.startsWith(`${key}.`) ? each.slice(key.length + 1) : []))
    const parts = inner && shownFields(inner, some.length ? some : undefined, looks, path)
    shown.set(key, { key, field, look, parts })
  }
  return [...shown.values()]
}
