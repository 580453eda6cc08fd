/*
 * Creates fee templates in a dialog whose total keeps up with the items. `useTotal` makes the
 * draft and offers it the items' sum as `payNet`; the form then adds id, school and creator,
 * refuses repeated item ids and inserts the template.
 */
import { Plus } from 'lucide-preact'
import { useEffect, useRef } from 'preact/hooks'
import { idsRepeated, SchemaFee, templateId } from '../../contract/fees/records.ts'
import { readAmount, total } from '../../contract/money.ts'
import { displayName } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { FeeTemplate } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { useDerived } from '../kit/form/derived.ts'
import { useDraft, type Values } from '../kit/form/draft.ts'
import { FormButton } from '../kit/form/FormDialog.tsx'

/**
 * An amount may still be text while it is typed, so each is read through `readAmount`; a missing
 * one counts as an empty text, and missing items as an empty list.
 */
const sumIn = ({ feeObj }: Values) =>
  total((feeObj ?? []) as { payIn?: unknown }[], item => readAmount(String(item.payIn ?? '')))

/** For a template's form: its total follows the items, until somebody gives it an amount of its own. */
export function useTotal() {
  const draft = useDraft()
  const filledIn = useRef<number>(undefined)
  const follow = () => {
    const { payNet = 0 } = draft.record.peek()
    // Tells a filled-in total from a typed one. Stored items of 300 with a total of 300 become
    // 350: the total still equals the stored sum, so 350 is offered and remembered. If somebody
    // then types 320, it differs from the remembered 350 and is left alone.
    const known = 'payNet' in draft.entered.peek() ? filledIn.current : sumIn(draft.stored.peek())
    const sum = sumIn(draft.record.peek())
    if (payNet !== known || payNet === sum) return
    filledIn.current = sum
    draft.offer('payNet', sum)
  }
  // The sum is what sets this off; `follow` itself only peeks, so it does not subscribe to the
  // draft.
  useEffect(follow, [useDerived(() => sumIn(draft.record.value), [draft])])
  return draft
}

/** Creates a fee template. Its form begins anew for the next one. */
export const AddFeeTemplate = () => (
  <FormButton
    label="Add Fee Template"
    icon={Plus}
    title="Create Fee Template"
    wide
    stays
    schema={SchemaFee}
    draft={useTotal()}
    looks={{ code: { label: 'code' }, feeObj: { label: 'Fee Details' } }}
    stamp={({ code }) => ({
      _id: templateId(state.school!, String(code ?? '')),
      schoolID: state.school,
      creationId: account.value,
      creationBy: displayName(),
      creationDate: new Date(),
    })}
    refuse={template => ({ feeObj: idsRepeated(template) })}
    save={template => FeeTemplate.insert(template)}
    reset={undefined}
    done="Your Fee Template has been inserted"
    failed="Some problem with Data entered or System "
  />
)
