import type { ComponentChildren } from 'preact'
import { useEffect, useRef } from 'preact/hooks'
import type { Change } from '../../../contract/change.ts'
import type { Doc } from '../../../contract/collections.ts'
import type { Day } from '../../../contract/days.ts'
import type { RecordOf, Schema } from '../../../contract/fields.ts'
import type { Asking } from '../../core/work/actions.ts'
import { type Entry, hasUnsaved, keyOf, useScope } from '../../core/work/entry.ts'
import { type Saying, toast } from '../../core/work/notices.ts'
import { Button } from '../Button.tsx'
import { LostFiles } from '../files/underWay.tsx'
import { NoData } from '../states.tsx'
import { useDerived } from './derived.ts'
import { type Draft, useDraft, type Values } from './draft.ts'
import { Fields } from './Field.tsx'
import { type Keeping, useKeeping } from './keeping.ts'
import type { Stamp } from './ready.ts'
import { forCopying } from './saving.ts'
import { type FormLook, type Shown, shownFields } from './shown.ts'
import { useSend } from './useSend.ts'

/** The fields of a record, and those within its groups and lists: "house", "house.badgeId", "contact.name". */
export type PathOf<T> = { [K in keyof T & string]-?: K | `${K}.${Within<NonNullable<T[K]>>}` }[keyof T & string]
type Within<T> = T extends Date
  ? never
  : T extends readonly (infer Entry)[]
    ? Within<Entry>
    : T extends object
      ? PathOf<T>
      : never

type Start<S extends Schema> = Partial<RecordOf<S>> & { _id?: string }

export interface FormProps<S extends Schema, R extends Doc | undefined> extends Keeping {
  schema: S
  /** In this order, perhaps under titles: `{ Sports: ['sportsTrain'] }`. Without it, all that the schema shows. */
  fields?: readonly PathOf<RecordOf<S>>[] | Record<string, readonly PathOf<RecordOf<S>>[]>
  /** What stands under a title, before its fields. */
  leads?: Record<string, ComponentChildren>
  /** Lays out the titled parts otherwise than one below the other, as on tabs. They are still saved together. */
  arrange?: (part: (title: string) => ComponentChildren) => ComponentChildren
  /** What this form says and offers otherwise than the schema. */
  looks?: { [P in PathOf<RecordOf<S>>]?: FormLook }
  /** The stored record to change. */
  record?: R
  /**
   * What a new record begins with, perhaps by the day. With an id it is stored already, and is saved by a method that replaces
   * it.
   */
  start?: Start<S> | ((day: Day) => Start<S>)
  /** What the form holds, for screens that need it: from useDraft. */
  draft?: Draft
  /** Adds what nobody enters, before the record is checked. */
  stamp?: Stamp
  /** Says by field what is wrong before the schema has its say: it meets what was entered as it is. */
  precheck?: (entered: Values) => Record<string, string> | undefined
  /** Says by field what the schema can't know to be wrong. */
  refuse?: (record: RecordOf<S>) => { [P in PathOf<RecordOf<S>>]?: string } | undefined
  /** The question before it is saved, where it may be a slip. Without an answer it isn't. */
  ask?: (record: RecordOf<S>, before: NoInfer<R>) => Asking<unknown> | false
  /**
   * Gets the new record whole; of a stored one, what the person touched, and the record that it was. A method that replaces
   * something gets the third as its last argument: what of that the person saw.
   */
  save: (
    sent: [R] extends [undefined] ? RecordOf<S> : Change<NonNullable<R>>,
    record: NonNullable<R>,
    was: Values,
  ) => unknown
  /** Stands between the fields and the buttons: what is entered in another way, and joins by `stamp`. */
  below?: ComponentChildren
  /** The entries of what stands there. They are sent with the form's own. */
  along?: readonly Pick<Entry, 'key' | 'sending'>[]
  /** Takes back what is entered there, when what came back in the fields is discarded. */
  onDiscard?: () => void
  /** Stands in place of the buttons for as long as the form can't be sent. */
  notYet?: ComponentChildren
  /** Why the record can't be changed, or no longer. What somebody was typing by then stays, to be read and copied. */
  closed?: string | undefined
  /** Stands at the far end of the buttons. */
  beside?: ComponentChildren
  submit?: string
  /** Names a button that brings back what the form began with. */
  reset?: string
  /** Follows a press on it: a form that has opened within a page closes here. */
  onReset?: () => void
  /** What follows once it is saved, such as going to a page. It doesn't once the person is elsewhere, or has entered more. */
  after?: () => void
  /** Where it changes what families owe, or tells people something, that is shown first. */
  isShownFirst?: boolean
  /** Said when it is saved, and before the reason when it isn't, in place of the usual words. */
  done?: Saying
  failed?: Saying
}

/**
 * A form drawn from a record's schema. Late data never overwrite typing, and nothing typed is lost when a save fails or
 * the page is left. A new record's form begins anew once it is saved.
 */
export function RecordForm<S extends Schema, R extends Doc | undefined = undefined>(props: FormProps<S, R>) {
  const scope = useScope()
  if ('record' in props && !props.record)
    return (
      <div class="late">
        <NoData />
      </div>
    )
  // Another record or subject is another form: what was entered or pressed for one is never saved with the next.
  return <Form key={scope + keyOf([props.record, props.about])} {...(props as unknown as FormProps<Schema, Doc>)} />
}

const cutOff = 'This was being sent when the page closed. Please look whether it has arrived before you send it again.'

const asLastLine = '-mx-5 -mb-5 border-base-300 border-t px-5'

function Form({
  schema,
  fields = [],
  leads,
  arrange,
  looks,
  record,
  start,
  draft: shared,
  below,
  notYet,
  closed,
  beside,
  submit = 'Submit',
  reset,
  onReset,
  onDiscard,
  about,
  passing,
  ...rest
}: FormProps<Schema, Doc>) {
  const element = useRef<HTMLFormElement>(null)
  const own = useDraft()
  const draft = shared ?? own

  const titled = Object.entries(Array.isArray(fields) ? { '': fields } : fields)
  const sections = titled.map(([title, names]) => ({
    title,
    shown: shownFields(schema.entries, names.length ? names : undefined, looks),
  }))
  draft.schema = schema
  draft.shown = sections.flatMap(section => section.shown)
  const on = (day: Day) => (record ?? (typeof start === 'function' ? start(day) : start)) as Values | undefined
  const { entry, cameBack } = useKeeping(draft, on, { about, passing })

  const lost = draft.files.lost.value

  const parts = Object.fromEntries(
    sections.map(each => [each.title, <Section key={each.title} draft={draft} lead={leads?.[each.title]} {...each} />]),
  )

  const send = useSend(draft, element, { record, entry, reads: passing, ...rest })
  const isLeft = () => entry.isUnsaved(entry.content) || (!!record && hasUnsaved([record._id]))
  useEffect(() => {
    // Whoever is in the middle of a long text doesn't see where the buttons were.
    if (closed && isLeft()) toast.warning(closed)
  }, [closed])
  if (closed && entry.content.values.value && !isLeft()) return <p role="status">{closed}</p>
  const discard = (
    <Button
      look="ghost"
      onClick={() => {
        draft.reset()
        onDiscard?.()
      }}
    >
      Discard
    </Button>
  )
  const instead = closed ? (
    <footer class="flex flex-wrap items-center justify-end gap-2 text-sm">
      <p class="grow rounded-field bg-warning/15 p-3" role="status">
        {closed} {forCopying}
      </p>
      {discard}
      {beside}
    </footer>
  ) : (
    notYet
  )
  return (
    <form
      ref={element}
      noValidate
      class="grid gap-5"
      onSubmit={event => {
        event.preventDefault()
        if (!closed) void send()
      }}
    >
      {(cameBack || lost.length > 0) && !closed && (
        <p class="flex items-center justify-between gap-2 rounded-field bg-base-200 py-1.5 pl-3 text-sm">
          {send.busy
            ? 'This is being sent.'
            : entry.sentAt
              ? cutOff
              : `What you entered earlier is still here${lost.length ? `, without ${lost.join(', ')}` : ''}, not yet saved.`}
          {!send.busy && discard}
        </p>
      )}
      {arrange ? arrange(title => parts[title]) : Object.values(parts)}
      {below}
      {!closed && <LostFiles of={draft.files} />}
      {instead || (
        <footer class={`form-buttons flex flex-wrap items-center gap-2 ${beside ? asLastLine : ''}`}>
          <Button type="submit" busy={send.busy}>
            {submit}
          </Button>
          {reset && (
            <Button
              look="ghost"
              disabled={send.busy}
              onClick={() => {
                draft.reset()
                onReset?.()
              }}
            >
              {reset}
            </Button>
          )}
          {beside && <span class="ml-auto">{beside}</span>}
          {send.busy && draft.files.moving.value.length > 0 && <p role="status">Waiting for the files to arrive…</p>}
        </footer>
      )}
    </form>
  )
}

interface SectionProps {
  draft: Draft
  title: string
  lead: ComponentChildren
  shown: Shown[]
}

/** A part of the form under a title, for as long as any of its fields shows. */
function Section({ draft, title, lead, shown }: SectionProps) {
  const shows = useDerived(() => shown.some(each => draft.shows(each)), [draft, shown])
  if (!title || !shows) return shows ? <Fields of={shown} draft={draft} /> : null
  return (
    <fieldset>
      <legend class="mb-3 font-semibold text-lg">{title}</legend>
      {lead && <div class="mb-3">{lead}</div>}
      <Fields of={shown} draft={draft} />
    </fieldset>
  )
}
