/*
 * Shows the request that `state.record` names, read from the cache under a subscription that
 * starts with the inbox's period and reaches further back if the request isn't there. Cards then
 * give its details, what was asked and the answer. The footer offers the actions, which depend on
 * whether the person is an administrator and whether access is asked for.
 */
import { useSignal } from '@preact/signals'
import { FileText } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useEffect } from 'preact/hooks'
import { kindOfRequest, type OfficeRequest, standingOf } from '../../../contract/accounts/workflow.ts'
import { formatDay } from '../../../contract/days.ts'
import { formatAmount } from '../../../contract/money.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { WrkFlw } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { periodOf } from './inbox.ts'
import { looking } from './looking.ts'
import { GiveRoles, OfficeWork } from './OfficeWork.tsx'
import { AccessDetails, Answer, type OfRequest, Status } from './RequestParts.tsx'
import { ChangeAccess, UpdateRequest } from './UpdateRequest.tsx'

/** One request to the office, and what those who ask and those who answer can do with it. */
export default function SchlReqAccesslistOne() {
  const { from, before } = periodOf(looking.value)
  // A link may lead to a request from before the inbox's period.
  const since = useSignal(from)
  // The signal took `from` only as its first value, so later renders keep whatever it holds. For
  // an inbox that begins on 20 April, a link to a request from January finds nothing at first. The
  // effect below then sets the start to 1970, and the new subscription can bring it.
  const asked = useSubscription('wrkflw', since.value, before)
  // Leave requests of students are kept out even when their id is in the address, and count as
  // missing here.
  const request = WrkFlw.findOne({ _id: state.record, type: { $ne: 'studentLeave' } }) as OfficeRequest | undefined
  // Without `ready` the request would count as missing while it is still on its way, and the
  // search would widen to all earlier requests for nothing.
  const missing = asked.ready && !request
  useEffect(() => {
    if (missing) since.value = new Date(0)
  }, [missing])
  // This return has to stay below the hooks, which must run in the same order at each render,
  // whether there is a request or not.
  if (!request)
    return (
      <Missing of={asked}>
        {state.record ? 'This request no longer exists.' : _('schlReqAccesslistOne_42', 'Select a Request')}
      </Missing>
    )

  const isAccess = request.wrkType === 'AccessReq'
  // The key builds the page anew when another request is opened, so nothing typed or opened for
  // one carries over to the next. Administrators get the tool that fits the kind, roles for access
  // and office work for the rest, and the same check makes their update an answer.
  return (
    <Page
      key={request._id}
      title={_('schlReqAccesslistOne_1', 'Request Details')}
      icon={FileText}
      actions={isAccess && <ChangeAccess of={request} />}
    >
      <Card title={kindOfRequest(request)}>
        <Details
          sparse
          of={[
            ['Raised by', request.astr && <Html of={request.astr} />],
            [_('schlReqAccesslistOne_3', 'Creation date'), ldate(request.creationDate)],
            [_('schlReqAccesslistOne_21', 'Status'), <Status key="status" of={request} />],
            [_('schlReqAccesslistOne_34', 'Reference'), request.ref],
            [_('schlReqAccesslistOne_35', 'Description'), request.rdesc],
          ]}
        />
      </Card>
      <Asked of={request} />
      <Card
        title={
          isAccess ? _('schlReqAccesslistOne_14', 'Action on Request') : _('schlReqAccesslistOne_23', 'Request Action')
        }
      >
        <Answer of={request} />
      </Card>
      <footer class="flex flex-wrap gap-2">
        {allowed(['admin']) && (isAccess ? <GiveRoles of={request} /> : <OfficeWork of={request} />)}
        <UpdateRequest of={request} isAnswer={allowed(['admin'])} />
        <DeleteButton
          label={_('schlReqAccesslistOne_20', 'Delete request')}
          run={() => WrkFlw.remove(request._id)}
          done="Request has been deleted."
        />
      </footer>
    </Page>
  )
}

/** What is asked for, as its kind has it, and what was said besides. */
function Asked({ of }: OfRequest) {
  // Requests without `wrkOj` get an empty object, so reading `desc` can't fail.
  const { wrkType, wrkOj = {}, oreq } = of
  // The access card needs at least one of the three checks, or it would stand there empty. The
  // words in `oreq` follow for whichever kind has them.
  return (
    <>
      {wrkType === 'Fee' && <Payment of={of} />}
      {wrkType === 'AccessReq' && (of.pchk || of.tchk || of.schk) && (
        <Card title={_('schlReqAccesslistOne_41', 'Request for Access')}>
          <AccessDetails of={of} />
        </Card>
      )}
      {wrkType === 'Enroll' && <Card title={_('schlReqAccesslistOne_22', 'Request')}>{wrkOj.desc}</Card>}
      {oreq && (
        <Card title={_('schlReqAccesslistOne_35', 'Description')}>
          <Html of={oreq} />
        </Card>
      )}
    </>
  )
}

function Payment({ of }: OfRequest) {
  const { wrkOj = {} } = of
  // Heading and column title are chosen as a pair, so a payment that wasn't received is nowhere
  // called paid.
  const [paid, amount] =
    standingOf(of) === 'Not received'
      ? ['Not received for', 'Amount Reported']
      : [_('schlReqAccesslistOne_25', 'Paid Fee Details for'), _('schlReqAccesslistOne_29', 'Amount Being Paid')]
  // Each column is a heading with a function that draws its cell. The amounts differ:
  // `outstandingToPay` is what was due, `amtToPay` what this payment covers. A missing `paylist`
  // gives a table without rows.
  return (
    <Card title={`${paid} ${studentCalled(wrkOj)}`}>
      <p class="mb-3 text-sm">
        {_('schlReqAccesslistOne_26', 'Student Id')}: {wrkOj.studentKey}
      </p>
      <Table
        rows={wrkOj.paylist ?? []}
        columns={[
          [
            _('schlReqAccesslistOne_27', 'Item'),
            item => (
              <>
                {item.title}
                <small class="block text-base-content/70">
                  {item.classId} (code:{item.paycd})
                  <br />
                  {_('schlReqAccesslistOne_30', 'valid for')} {formatDay(item.paySt)} - {formatDay(item.payEn)}
                  <br />
                  {_('schlReqAccesslistOne_31', 'pay by')} {formatDay(item.validEn)}
                </small>
              </>
            ),
          ],
          [
            <Amount key="due" of={_('schlReqAccesslistOne_28', 'Outstanding Amount')} />,
            item => <Amount of={formatAmount(item.outstandingToPay)} />,
          ],
          [<Amount key="paid" of={amount} />, item => <Amount of={formatAmount(item.amtToPay)} />],
        ]}
      />
    </Card>
  )
}

/**
 * Digits of equal width, set to the right, let the figures line up beneath each other. Headings
 * use it too, so that they stand above their numbers.
 */
const Amount = ({ of }: { of: ComponentChildren }) => <div class="text-right tabular-nums">{of}</div>
