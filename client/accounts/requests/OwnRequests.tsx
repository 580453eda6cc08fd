/*
 * Lists the access requests of the signed-in account, newest first, with their standing, details
 * and the school's answer. The wrkflw subscription goes with the WrkFlw cache, from which the list
 * is read at render. OwnRequest draws one request from the parts in RequestParts and lets its
 * owner update or delete it.
 */
import type { OfficeRequest } from '../../../contract/accounts/workflow.ts'
import { ldate } from '../../core/school/helpers.ts'
import { WrkFlw } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Html } from '../../kit/Html.tsx'
import { AccessDetails, Answer, type OfRequest, Status } from './RequestParts.tsx'
import { UpdateRequest } from './UpdateRequest.tsx'

/** What the person has asked schools for, and what they have answered so far. */
export function OwnRequests({ title }: { title: string }) {
  const { ready } = useSubscription('wrkflw')
  // The filter holds the list to this account and to 'AccessReq', so work of type 'Enroll' or
  // 'Fee' stays out. The -1 sorts by falling creationDate.
  const requests = WrkFlw.find(
    { creationId: account.value, wrkType: 'AccessReq' },
    { sort: { creationDate: -1 } },
  ) as OfficeRequest[]
  // Nothing is drawn while loading or when there are no requests, so the title does not stand
  // alone. The hook above has to stay before this return, to be called on each render.
  if (!ready || !requests.length) return null
  return (
    <section class="grid gap-3">
      <h2 class="font-semibold">{title}</h2>
      {requests.map(request => (
        <OwnRequest key={request._id} of={request} />
      ))}
    </section>
  )
}

function OwnRequest({ of }: OfRequest) {
  // The heading falls back to schoolID when rdesc is null or undefined; an empty rdesc would stay.
  return (
    <article class="card-box grid gap-3">
      <header class="flex flex-wrap items-center justify-between gap-2">
        <b>{of.rdesc ?? of.schoolID}</b>
        <Status of={of} />
      </header>
      <p class="text-base-content/70 text-sm">
        {_('schlReqAccesslistOne_3', 'Creation date')}: {ldate(of.creationDate)}
      </p>
      <AccessDetails of={of} />
      {of.oreq && <Html of={of.oreq} />}
      <section>
        <h3 class="font-semibold">{_('schlReqAccesslistOne_14', 'Action on Request')}</h3>
        <Answer of={of} />
      </section>
      <footer class="flex flex-wrap gap-2">
        <UpdateRequest of={of} />
        <DeleteButton
          label={_('schlReqAccesslistOne_20', 'Delete request')}
          run={() => WrkFlw.remove(of._id)}
          done="Request has been deleted."
          toast
        />
      </footer>
    </article>
  )
}
