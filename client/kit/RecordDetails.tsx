import type { ComponentChildren } from 'preact'
import type { Look, RecordOf, Schema } from '../../contract/fields.ts'
import { yesOrNo } from '../../contract/words.ts'
import { ldatet, lday } from '../core/school/helpers.ts'
import { useFreshPickLists } from '../core/school/pickLists.ts'
import { Details, type Line, Texts } from './Details.tsx'
import { labelOf, pickOf } from './form/options.ts'
import { type Shown, shownFields } from './form/shown.ts'
import { Html } from './Html.tsx'
import { Photo } from './Photo.tsx'

interface Props<S extends Schema> {
  schema: S
  of: Partial<RecordOf<S>>
  /** In this order. Fields of one value, or of several that are chosen. */
  fields: readonly (keyof RecordOf<S> & string)[]
  /** Where they read otherwise than in the form. Without choices, a chosen value reads as it is stored. */
  looks?: { [F in keyof RecordOf<S>]?: Pick<Look, 'label' | 'choices'> }
}

const readers: { [I in NonNullable<Look['input']>]?: (value: never) => ComponentChildren } = {
  day: lday,
  moment: ldatet,
  rich: (markup: string) => <Html of={markup} />,
  picture: (address: string) => <Photo of={address} name="" class="size-24 rounded-field" />,
}

function inWords({ input, choices }: Shown['look'], value: unknown): ComponentChildren {
  if (input === 'yesno') return yesOrNo(value)
  if (value == null || value === '') return undefined
  const read = input && readers[input]
  if (read) return read(value as never)
  return [value]
    .flat()
    .map(each => labelOf(choices as Look['choices'], each))
    .join(', ')
}

/** A record as people read it: choices by their labels, dates as dates, formatted texts under their headings. */
export function RecordDetails<S extends Schema>({ schema, of, fields, looks }: Props<S>) {
  const shown = shownFields(schema.entries, fields, looks)
  useFreshPickLists(...shown.map(({ look }) => pickOf(look.choices)))
  const line = ({ key, look }: Shown): Line => [look.label ?? key, inWords(look, of[key as keyof typeof of])]
  return (
    <div class="grid gap-4">
      <Details of={shown.filter(({ look }) => look.input !== 'rich').map(line)} />
      <Texts of={shown.filter(({ look }) => look.input === 'rich').map(line)} />
    </div>
  )
}
