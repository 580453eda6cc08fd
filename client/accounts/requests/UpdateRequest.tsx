/*
 * Gives a request two buttons, each opening a form whose result goes to `WrkFlw.update`. They
 * share the schema, submit text and messages in `saving`. One edits what was asked for. The other
 * serves both sides of the conversation, and `isAnswer` decides which fields, labels and stamp it
 * uses and which earlier words stand above the form.
 */
import { Pencil } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { schlReqAccessS } from '../../../contract/accounts/workflow.ts'
import { displayName } from '../../core/person/session.ts'
import { WrkFlw } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Html } from '../../kit/Html.tsx'
import type { OfRequest } from './RequestParts.tsx'

/** What those who ask and those who answer can still say of a request. */

const saving = {
  schema: schlReqAccessS,
  submit: 'Update request',
  done: ['success', 'Request Updated'] as const,
  failed: 'Some problem with Data entered or System. ',
}

/**
 * The form offers neither `rst` nor `rcom`, and its change is passed on as it comes, so correcting
 * the access asked for leaves the status and the answer alone.
 */
export const ChangeAccess = ({ of }: OfRequest) => (
  <FormButton
    {...saving}
    icon={Pencil}
    bare
    label={_('schlReqAccesslistOne_37', 'Update Access Request')}
    title={_('schlReqAccesslistOne_37', 'Update Access Request')}
    fields={['rdesc', 'pchk', 'tchk', 'schk', 'preq', 'treq', 'sreq']}
    record={of}
    save={change => WrkFlw.update(of._id, change)}
    reset={_('schlReqAccesslist_14', 'Reset')}
  >
    {_(
      'schlReqAccesslistOne_38',
      "Please maker sure your user profile is complete, including your photo. This will help us in giving the right access. You can modify your profile by using 'Manage profile'",
    )}
  </FormButton>
)

/** The office answers; whoever asked adds to what was asked. */
export function UpdateRequest({ of, isAnswer }: OfRequest & { isAnswer?: boolean }) {
  // What the school wanted to know is said with this, so the request waits for the school again.
  const shown = useMemo(
    () => (!isAnswer && of.rst === 'Clarification' ? { ...of, rst: 'in Progress' as const } : of),
    [of, isAnswer],
  )
  // `shown` is `of` itself unless the status was replaced, so `shown === of` tells whether `rst`
  // must be written although nobody touched it. Someone who only adds details to a request in
  // 'Clarification' still saves 'in Progress'. `change.set` is spread last, so a status picked in
  // the form wins over that one.
  return (
    <FormButton
      {...saving}
      label={_('schlReqAccesslistOne_19', 'Update request')}
      look="soft"
      title={_('schlReqAccesslistOne_19', 'Update request')}
      fields={isAnswer ? ['rcom', 'rst'] : ['oreq', 'rst']}
      looks={
        isAnswer
          ? {}
          : {
              // Whatever was asked, the school's question can be answered.
              oreq: { label: 'Add details if needed', when: undefined },
              rst: { label: 'Change to InProgress or Close it' },
            }
      }
      record={shown}
      stamp={() => (isAnswer ? { rid: account.value, rby: displayName(), rdt: new Date() } : {})}
      save={change =>
        WrkFlw.update(of._id, shown === of ? change : { ...change, set: { rst: shown.rst, ...change.set } })
      }
    >
      <Details
        sparse
        of={[
          [_('schlReqAccesslistOne_39', 'Title'), of.rdesc],
          [_('schlReqAccesslistOne_35', 'Description'), isAnswer && of.oreq && <Html of={of.oreq} />],
          [_('schlReqAccesslistOne_40', 'Updates'), !isAnswer && of.rcom && <Html of={of.rcom} />],
        ]}
      />
    </FormButton>
  )
}
