/*
 * Gives the office its two ways to handle a request. GiveRoles prepares the asker's id and then
 * opens the role form; OfficeWork looks up in works what a request's wrkType calls for and runs it
 * after a confirmation.
 */
import type { OfficeRequest } from '../../../contract/accounts/workflow.ts'
import { user } from '../../core/person/session.ts'
import { account, call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Dialog } from '../../kit/Dialog.tsx'
import { CloseButton, useOpen } from '../../kit/DialogButton.tsx'
import { RoleForm } from '../users/RoleForm.tsx'
import { AccessDetails, type OfRequest } from './RequestParts.tsx'

/** What the office does with a request: it gives the asker roles, or does what was asked for. */

export function GiveRoles({ of }: OfRequest) {
  // Opened by the button's after and closed by the role form's, so the request's details and the
  // form share one dialog.
  const dialog = useOpen()
  return (
    <>
      <ActionButton
        label={_('schlReqAccesslistOne_18', 'Update user profile')}
        run={() => call('checkIdAdd', of.creationId)}
        failed="Cannot update "
        toast
        after={dialog.open}
      />
      {dialog.shown && (
        <Dialog
          title={_('schlReqAccesslistOne_1', 'Request Details')}
          wide
          light={false}
          onClose={dialog.close}
          actions={<CloseButton />}
        >
          <div class="mb-4 grid gap-3 border-base-300 border-b pb-4">
            <AccessDetails of={of} />
          </div>
          <RoleForm userId={of.creationId} after={dialog.close} />
        </Dialog>
      )}
    </>
  )
}

/** What can be done at once for requests that the service has filed. */
const works: Record<string, { label: () => string; done: string; run: (request: OfficeRequest) => Promise<void> }> = {
  Enroll: {
    // A function, so that the text is looked up when the button is drawn and not once when the
    // module loads.
    label: () => _('schlReqAccesslistOne_24', 'Enroll'),
    done: 'Enrolment success',
    // A request without wrkOj falls back to {}, which gives classId '' and studentId '' but leaves
    // feeId undefined. Defaults stand in for undefined, not for null.
    run: ({ schoolID, wrkOj: { classId = '', feeId, studentId = '' } = {} }) => {
      const username = user.value?.username ?? ''
      return call('addEnrollAuto', schoolID, classId, feeId, studentId, account.value!, username, '', new Date())
    },
  },
  Fee: {
    label: () => _('schlReqAccesslistOne_32', 'Fee update'),
    done: 'Fee Update success',
    run: ({ _id }) => call('addPayUpd', _id, account.value!),
  },
}

export function OfficeWork({ of }: OfRequest) {
  const work = works[of.wrkType]
  // Types without an entry, such as 'AccessReq', get no button; 'Enroll' and 'Fee' do.
  if (!work) return null
  // The question shows the request's own rdesc. Once rst is 'Completed' the button is disabled, so
  // that the work is not started again from here.
  return (
    <ActionButton
      label={work.label()}
      disabled={of.rst === 'Completed'}
      ask={asking.sure(of.rdesc, work.label())}
      run={() => work.run(of)}
      done={work.done}
    />
  )
}
