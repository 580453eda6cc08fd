import type { ComponentType } from 'preact'
import { valueAt } from '../../../contract/change.ts'
import { contentOf } from '../../../contract/fields.ts'
import { Button } from '../Button.tsx'
import { useDerived } from './derived.ts'
import { choicesOf, type Draft, join } from './draft.ts'
import { heavyInputs } from './heavyInputs.tsx'
import type { InputProps } from './input.ts'
import { inputs } from './inputs.tsx'
import { List } from './List.tsx'
import { NoneYet } from './NoneYet.tsx'
import type { Shown } from './shown.ts'
import { Label, Said } from './words.tsx'

/** Fields beside each other where there is room. `holder` is the path of the record that they belong to. */
export const Fields = ({ of, draft, holder = '' }: { of: Shown[]; draft: Draft; holder?: string }) => (
  <div class="@container">
    <div class="grid @xl:grid-cols-2 grid-cols-1 gap-x-5 gap-y-4">
      {of.map(shown => (
        <Field key={shown.key} shown={shown} draft={draft} holder={holder} />
      ))}
    </div>
  </div>
)

interface Props {
  draft: Draft
  shown: Shown
  holder: string
}

function Field({ draft, shown, holder }: Props) {
  const shows = useDerived(() => draft.shows(shown, holder), [draft, shown, holder])
  if (!shows) return null
  const { look, parts } = shown
  const path = join(holder, shown.key)
  const kind = kindOf(shown)
  if (kind === 'list')
    return (
      <List
        draft={draft}
        shown={shown}
        path={path}
        fields={entry => <Fields of={parts!} draft={draft} holder={entry} />}
      />
    )
  if (kind === 'group')
    return (
      <fieldset class="field col-span-full">
        <legend class="mb-2 font-semibold text-base">{look.label}</legend>
        <Fields of={parts!} draft={draft} holder={path} />
        <TakeOff draft={draft} shown={shown} path={path} />
        <Said draft={draft} path={path} look={look} />
      </fieldset>
    )
  return <Single draft={draft} shown={shown} holder={holder} path={path} kind={kind} />
}

/** What can't be without one of its parts is emptied as a whole, such as a card of the school's site. */
function TakeOff({ draft, shown: { look, parts }, path }: { draft: Draft; shown: Shown; path: string }) {
  const holds = useDerived(() => !!draft.at(path).value, [draft, path])
  if (!holds || look.required || !parts!.some(part => part.look.required)) return null
  return (
    <Button look="soft" class="mt-3" onClick={() => draft.enter(path, undefined)}>
      Take {look.label} off
    </Button>
  )
}

const single: Record<string, ComponentType<InputProps<any>>> = { ...inputs, ...heavyInputs }

/** Which input a field gets: "list", "group" or one of those above. */
function kindOf({ field, look, parts }: Shown): string {
  const isList = !!contentOf(field).item
  const { input = 'text', choices, secret } = look
  if (input in heavyInputs) return input
  if (parts) return isList ? 'list' : 'group'
  if (isList && input !== 'checks') return choices ? 'several' : 'list'
  if (secret) return 'secret'
  // A yes or no comes without choices.
  if (input === 'select' && !choices) return 'radio'
  return input in inputs ? input : 'text'
}

/** Inputs of several controls, which have their label together. */
const grouped = new Set(['radio', 'checks', 'stars'])
const wide = new Set(['lines', 'checks', 'several', 'rich', 'files', 'place'])

/** One input with its label, and what is said about it. */
function Single({ draft, shown: { look }, holder, path, kind }: Props & { path: string; kind: string }) {
  const choices = useDerived(() => choicesOf(look, draft, holder), [draft, look, holder])
  const id = `${draft.id}-${path}`
  const problem = draft.problems.value[path]
  const Input = single[kind]!
  const content = (
    <>
      <Input
        id={id}
        look={{ ...look, choices }}
        value={draft.at(path).value}
        stored={valueAt(draft.stored.value, path)}
        onValue={value => draft.enter(path, value)}
        problem={problem}
        now={() => draft.at(path).peek()}
        files={draft.files.of(path)}
      />
      {!look.free && <NoneYet of={choices} />}
      <Said draft={draft} path={path} look={look} />
    </>
  )
  const layout = `field ${wide.has(kind) ? 'col-span-full' : ''}`
  if (grouped.has(kind))
    return (
      <fieldset class={layout} aria-describedby={problem && `${id}-said`}>
        <legend class="mb-1.5">
          <Label of={look} />
        </legend>
        {content}
      </fieldset>
    )
  return (
    // A box to tick stands in line with the input beside it, which has its label above.
    <div class={`${layout} ${kind === 'yesno' ? 'content-end' : ''}`} onFocusOut={() => draft.left(path)}>
      {kind !== 'yesno' && (
        <label for={id}>
          <Label of={look} />
        </label>
      )}
      {content}
    </div>
  )
}
