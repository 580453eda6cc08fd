/*
 * Gives a list of masters its three ways to write: a form dialog that inserts, another that
 * updates, and a button that removes. Each works on the cached collection of the master it is
 * handed, and calls `outdatePickLists` only after the write has gone through. Both forms check the
 * code by itself and also ask the master's own `refuse`, which sees the record beside the others
 * of its list.
 */
import { Pencil, Plus } from 'lucide-preact'
import { codeFixed, newCodeProblem } from '../../../contract/codes.ts'
import type { Schema } from '../../../contract/fields.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { asking } from '../../core/work/actions.ts'
import { DeleteButton, type Face } from '../ActionButton.tsx'
import type { Values } from '../form/draft.ts'
import { FormButton } from '../form/FormDialog.tsx'
import type { FormProps } from '../form/RecordForm.tsx'
import { type Coded, cacheOf, type Master, placeOf, recordsOf } from './master.ts'

interface Of<T extends Coded> extends Partial<Face> {
  of: Master<T>
  record: T
}

/** The compiler knows the record by its schema in a form, and by its kind in a master, and can't tell that they are the same. */
type Untyped = Pick<FormProps<Schema, undefined>, 'fields' | 'looks' | 'start' | 'stamp'>

/**
 * A missing code becomes an empty text, and spaces around it don't count: ' 5A ' is judged as
 * '5A', both for a new record and for a changed one.
 */
const typedCode = ({ code }: Values) => String(code ?? '').trim()
/**
 * Puts the message under the field it belongs to. False and undefined both mean no problem, so a
 * caller may pass `condition && message`.
 */
const atCode = (problem: string | false | undefined) => (problem ? { code: problem } : undefined)

/**
 * The record is taken out of the others by its `_id`; otherwise an edit would be compared with its
 * own stored state.
 */
function refusal<T extends Coded>(of: Master<T>, record: unknown) {
  const others = recordsOf(of).filter(other => other._id !== (record as T)._id)
  return of.refuse?.(record as T, others) as Record<string, string> | undefined
}

export function AddMaster<T extends Coded>({ of, ...face }: Face & { of: Master<T> }) {
  // The master's `stamp` is taken out because the one passed below wraps it: there it wins over
  // `placeOf` where both set a field. On saving, `placeOf` is laid over the record once more, and
  // then that wins.
  const { title, stamp } = of.create
  // A function, so that the codes are read from the cache at each check and not once per render.
  const taken = () => recordsOf(of).map(other => other.code)
  return (
    <FormButton
      icon={Plus}
      {...face}
      {...(of.create as Untyped)}
      title={title}
      schema={of.kind.schema!}
      stays
      precheck={entered => atCode(newCodeProblem(typedCode(entered), taken()))}
      stamp={(values, stored) => ({ ...placeOf(of), ...stamp?.(values, stored) })}
      refuse={record => refusal(of, record)}
      save={record =>
        cacheOf(of)
          .insert({ ...record, ...placeOf(of) } as never)
          .then(outdatePickLists)
      }
    />
  )
}

export function EditMaster<T extends Coded>({ of, record, ...face }: Of<T>) {
  if (!of.update) return null
  const { title = 'Update', above, copied, ...form } = of.update
  return (
    <FormButton<Schema, Coded>
      label="Edit"
      icon={Pencil}
      {...face}
      {...(form as Untyped)}
      title={title}
      schema={of.kind.schema!}
      record={record}
      stays
      precheck={entered => atCode(typedCode(entered) !== record.code && codeFixed)}
      refuse={after => refusal(of, after)}
      save={async (change, saw) => {
        // Setting and unsetting both count as writing. A change that sets `name` and unsets
        // `short` gives ['name', 'short'], and the question comes if `copied` lists either of
        // them.
        const written = [...Object.keys(change.set ?? {}), ...(change.unset ?? [])]
        const asks = copied?.fields.some(field => written.includes(field))
        const meant = asks ? await asking.meant('Why does it change?', copied!)() : undefined
        // A question left unanswered stops here, before anything is written. Where nothing had to
        // be asked, `meant` is undefined too, but the update goes on.
        if (asks && !meant) return false
        await cacheOf(of).update(record._id, change as never, saw, meant)
        outdatePickLists()
      }}
    >
      {above?.(record)}
    </FormButton>
  )
}

export const DeleteMaster = <T extends Coded>({ of, record, ...rest }: Of<T> & { after?: () => void }) => (
  <DeleteButton
    warning={of.warning}
    run={() => cacheOf(of).remove(record._id).then(outdatePickLists)}
    done={of.deleted}
    {...rest}
  />
)
