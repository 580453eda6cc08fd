/*
 * Shows the requests of a period as a paged list, with filters above it and a form for adding one.
 * The period and the search text live in `looking`, the switch for completed ones in `completed`.
 * The filters and the notice about older requests write these signals, and the list derives both
 * its subscription and its cache query from them, so no props pass between the parts.
 */
import { ChevronRight, Inbox, Pencil, Plus, ToggleLeft, ToggleRight } from 'lucide-preact'
import { requestsIn } from '../../../contract/accounts/requests.ts'
import { kindOfRequest, type OfficeRequest, schlReqAccessS } from '../../../contract/accounts/workflow.ts'
import { formatDay } from '../../../contract/days.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { perVisit } from '../../core/navigation/perVisit.ts'
import { allowed, displayName } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { shows } from '../../core/school/features.ts'
import { ldate } from '../../core/school/helpers.ts'
import { AdminDash, WrkFlw } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { ask } from '../../core/work/notices.ts'
import { Paginator } from '../../core/work/pager.ts'
import { Button } from '../../kit/Button.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Page } from '../../kit/Page.tsx'
import { FeedPager } from '../../kit/Pager.tsx'
import { Missing } from '../../kit/states.tsx'
import { SearchForm } from '../SearchForm.tsx'
import { newReference, periodOf } from './inbox.ts'
import { looking } from './looking.ts'
import { type OfRequest, Status } from './RequestParts.tsx'

/** Whether the requests that are done show too. */
const completed = perVisit(false)

/**
 * Made once for the module, so each render of the list works with the same paginator instead of
 * starting a new one.
 */
const pages = new Paginator(WrkFlw)

/** What people have asked the school's office for: all of it for the administrators, else the own requests. */
export default function SchlReqAccesslist() {
  return (
    <Page
      title={_('schlReqAccesslist_1', 'Request List')}
      icon={Inbox}
      actions={shows('requests') && <CreateRequest />}
    >
      <Filters />
      {allowed(['admin']) && <Older />}
      <List />
    </Page>
  )
}

/** The list begins a month ago, and the dashboard counts all that is open. */
function Older() {
  useSubscription('admindsh')
  const since = AdminDash.findOne({ schoolID: state.school, type: 'B' })?.dash?.reqSince
  // Days are strings like 2026-04-20, so comparing them as text also compares them in time. With a
  // period from 2026-04-20, a `since` of 2026-01-10 brings the notice, and 2026-04-20 itself
  // doesn't. The button moves the first day to `since`, which makes the two equal and so removes
  // the notice.
  if (!since || since >= periodOf(looking.value).first) return null
  return (
    <div class="alert alert-info alert-soft">
      <span class="grow">Older requests wait, the first since {formatDay(since)}.</span>
      <Button
        look="soft"
        onClick={() => {
          looking.value = { ...looking.value, first: since }
        }}
      >
        Show them
      </Button>
    </div>
  )
}

function List() {
  const { from, before } = periodOf(looking.value)
  const { text } = looking.value
  // The subscription knows nothing of `completed`: that switch only filters what the cache already
  // holds, so flipping it changes none of these arguments.
  const asked = useSubscription('wrkflw', from, before, text ?? '')
  // The school test sits under `$and` so that it can't overwrite an `$or` among the keys spread
  // from `requestsIn`. Keys written after the spread replace equal ones in it, which matters when
  // that query gains an `$and` or `rst`. The second branch keeps a person's own requests in view
  // even if they went to another school.
  const found = pages.find(
    {
      ...requestsIn(from, before, text),
      // The operator holds those of other schools besides.
      $and: [{ $or: [{ schoolID: state.school }, { creationId: account.value }] }],
      ...(!completed.value && { rst: { $ne: 'Completed' } }),
    },
    { sort: { creationDate: -1 }, itemsPerPage: 20 },
  )
  if (!found.rows.length) return <Missing of={asked} />
  return (
    <>
      <ul class="grid grid-cols-1 gap-2">
        {(found.rows as OfficeRequest[]).map(request => (
          <li key={request._id}>
            <Row of={request} />
          </li>
        ))}
      </ul>
      <FeedPager of={found} />
    </>
  )
}

/**
 * Access requests get a fixed title, others their description or, if that is empty, their kind.
 * `|| undefined` leaves `aria-current` off the rows that aren't open. A plain `false` would be
 * written out as text, and the ring, which asks only whether the attribute is there, would mark
 * each row.
 */
const Row = ({ of: request }: OfRequest) => (
  <a
    class="card-box flex items-center gap-3 py-3 hover:ring-primary/40 aria-[current]:ring-2 aria-[current]:ring-primary"
    href={linkTo('/reqaccessOne/:id', request._id)}
    aria-current={state.record === request._id || undefined}
  >
    <div class="grid min-w-0 grow gap-0.5">
      <b class="truncate">
        {request.wrkType === 'AccessReq'
          ? _('schlReqAccesslist_8', 'New Access Request')
          : request.rdesc || kindOfRequest(request)}
      </b>
      <small class="truncate text-base-content/70">
        {[request.ref, kindOfRequest(request)].filter(Boolean).join(' · ')}
      </small>
      <small class="text-base-content/70">
        {_('schlReqAccesslist_9', 'Created on')} {ldate(request.creationDate)}, {request.creationBy}
      </small>
      <Status of={request} />
    </div>
    <ChevronRight size={18} class="shrink-0 text-base-content/50" />
  </a>
)

const filter = 'whitespace-nowrap px-2.5 font-normal'

/** Which period, which text, and whether those that are done show too. */
function Filters() {
  const period = periodOf(looking.value)
  // Asks for one end of the period and checks it against the other end in force, chosen or
  // default. With 2026-04-20 to 2026-05-20, a first day of 2026-05-25 is refused, while 2026-05-20
  // passes, since a period of one day is allowed. To move the whole period back, the first day
  // therefore has to be changed before the last.
  const change = async (end: 'first' | 'last', title: string) => {
    const [day] =
      (await ask({
        title,
        inputs: [{ type: 'date', value: period[end] }],
        refuse: ([given]) => {
          const next = { ...period, [end]: given }
          if (!given) return 'Please choose a day.'
          return next.first > next.last ? 'The first day comes after the last.' : undefined
        },
      })) ?? []
    // A dismissed dialog leaves `day` undefined and changes nothing. Only the end that was asked
    // for is stored, so the other one, if never chosen, goes on following today's date.
    if (day) looking.value = { ...looking.value, [end]: day }
  }
  // The capital letter makes JSX treat the variable as a component. The icon shows the present
  // state, while the words beside it name what a click will do: 'Excl' while completed requests
  // are visible.
  const Toggle = completed.value ? ToggleRight : ToggleLeft
  return (
    <div class="grid gap-2">
      <div class="flex flex-wrap gap-2">
        <Button look="soft" class={filter} onClick={() => change('first', 'Change Start Date')}>
          St Dt: {period.first} <Pencil size={14} />
        </Button>
        <Button look="soft" class={filter} onClick={() => change('last', 'Change End Date')}>
          En Dt: {period.last} <Pencil size={14} />
        </Button>
        <Button
          look="ghost"
          class={filter}
          onClick={() => {
            completed.value = !completed.value
          }}
        >
          <Toggle size={18} />
          {completed.value ? _('schlReqAccesslist_4', 'Excl') : _('schlReqAccesslist_3', 'Incl')}{' '}
          {_('schlReqAccesslist_5', 'Completed')}
        </Button>
      </div>
      <SearchForm
        label="Search Text..."
        submit="Search"
        text={looking.value.text}
        onSearch={text => {
          looking.value = { ...looking.value, text }
        }}
      />
    </div>
  )
}

/**
 * `stamp` is a function, so the time and the reference are made when it is called and not when the
 * button is drawn. The school falls back to the current one and is put in capitals. The status 'in
 * Progress' keeps a new request in the list while completed ones are hidden.
 */
const CreateRequest = () => (
  <FormButton
    label={_('schlReqAccesslist_2', 'Add')}
    icon={Plus}
    title={_('schlReqAccesslist_10', 'Create Request')}
    schema={schlReqAccessS}
    fields={['rdesc', 'wrkType', 'schoolID', 'pchk', 'tchk', 'schk', 'preq', 'treq', 'sreq', 'oreq']}
    start={{ schoolID: state.school }}
    stamp={({ schoolID }) => ({
      schoolID: String(schoolID ?? state.school).toUpperCase(),
      creationId: account.value,
      creationBy: displayName(),
      creationDate: new Date(),
      ref: newReference(),
      rst: 'in Progress',
    })}
    save={request => WrkFlw.insert(request)}
    submit={_('schlReqAccesslist_13', 'Send Request')}
    reset={_('schlReqAccesslist_14', 'Reset')}
    done={['success', 'Request Posted']}
    failed="Some problem with Data entered or System. "
  >
    <p class="text-base-content/70">
      {_(
        'schlReqAccesslist_12',
        "Please maker sure your user profile is complete and has correct contact address and phone no. This will help us in giving the right access. You can modify your profile by using 'Manage profile'",
      )}
    </p>
  </FormButton>
)
