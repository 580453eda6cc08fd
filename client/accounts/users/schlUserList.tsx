/*
 * Shows the school's accounts in two ways: the recently changed ones as cards from a subscription,
 * and the full list as a table fetched with a call. The cards also drive the table: their ids and
 * change times are joined to one string, which `AllIds` passes to `useNews` along with the
 * function that fetches again. Cards and table rows open the same slide panel through `open`. The
 * two dialogs for adding an account and forcing a password change send their answers with `call`
 * and don't touch the lists themselves.
 */
import { KeyRound, RefreshCw, UserPlus, Users } from 'lucide-preact'
import { useRef } from 'preact/hooks'
import type { UserLine } from '../../../contract/accounts/ids.ts'
import { type ListedUser, mailRules, passwordProblem, usernameProblem } from '../../../contract/accounts/user.ts'
import { dayAt, formatDay } from '../../../contract/days.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { useFreshPickLists } from '../../core/school/pickLists.ts'
import { useNews } from '../../core/service/answers.ts'
import { Usrlst } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { oops, toast } from '../../core/work/notices.ts'
import { useOpeningReport } from '../../core/work/reports.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { Cards } from '../../kit/Cards.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'
import { Loading } from '../../kit/states.tsx'
import { OpenOwners } from './OpenOwners.tsx'

/**
 * Shared by the yes-or-no columns; `as const` keeps 'tick' a literal rather than a plain string.
 */
const tick = { as: 'tick' } as const
/**
 * Heading, key of `UserLine`, then optional looks. The heading EmpId stands twice: first as a tick
 * for `eid`, then with the `employeeId` itself.
 */
const columns: Column<UserLine>[] = [
  ['Username', 'username', { width: 150, pinned: true }],
  ['Email', 'email', { width: 220, pinned: true }],
  ['StdId', 'sid', tick],
  ['ParentId', 'pid', tick],
  ['Student Ids', 'studentId'],
  ['Std Names', 'student'],
  ['EmpId', 'eid', tick],
  ['EmpId', 'employeeId'],
  ['Emp Name', 'employee'],
  ['Teacher', 'tid', tick],
  ['Admin', 'aid', tick],
  ['Mgmt', 'mid', tick],
]

/**
 * Cards pass `_id` and table rows pass `rid`; the panel receives either as `id` and looks the
 * account up by it.
 */
const open = (id: string) => slidePanel.showPanel('schlUserOneNew', { id })

/** All user ids of the school. */
export default function SchlUserList() {
  const recent = useSubscription('usrlst')
  useFreshPickLists('stdlist', 'teachlist', 'classlist')
  // Newest change first. No limit is set here, so the number of cards is whatever the cache holds.
  const users = Usrlst.find({}, { sort: { oDate: -1 } })
  return (
    <Page title="User List" icon={Users} wide actions={<AddUser />}>
      <div class="flex flex-wrap gap-2">
        <ForceReset />
      </div>
      {users.length > 0 && <h2 class="font-semibold">20 Most recent changed/modified Ids</h2>}
      <Cards of={users} asked={recent}>
        {user => <Recent user={user} />}
      </Cards>
      <OpenOwners />
      <AllIds changed={recent.ready ? users.map(each => `${each._id} ${+each.oDate}`).join() : undefined} />
    </Page>
  )
}

/**
 * The first item is a flag on `ListedUser`, the others are the dot's name and colour. `as const`
 * is what lets `user[flag]` be type-checked. The order here is the order of the dots.
 */
const marks = [
  ['student', 'Student', '#f78ea0'],
  ['parent', 'Parent', '#e6e669'],
  ['employee', 'Employee', 'orange'],
  ['admin', 'Admin', '#93ea93'],
] as const

/**
 * The roles aren't exclusive: an account that is both parent and employee gets two dots and both
 * lines.
 */
const Recent = ({ user }: { user: ListedUser }) => (
  <article class="card-box flex items-center justify-between gap-2 py-2.5" aria-label={user.username}>
    <div class="wrap-anywhere grid text-base-content/70 text-sm">
      <p class="flex flex-wrap items-center gap-1.5">
        <b class="text-base-content">{user.username}</b>
        {marks.map(([flag, name, colour]) => user[flag] && <Dot key={flag} colour={colour} name={name} />)}
      </p>
      {user.parent && <p>Parent of: {user.parentOf?.join(',')}</p>}
      {user.employee && <p>Employee Id: {user.employeeId}</p>}
      {user.student && <p>Student: {user.studentId}</p>}
      <p>Chg Dt: {formatDay(dayAt(user.oDate))}</p>
    </div>
    <Button look="soft" onClick={() => open(user._id)}>
      Select
    </Button>
  </article>
)

/**
 * `changed` is undefined until the subscription is ready. After that it looks like `a 1000,b
 * 2000`, an id and the milliseconds of `oDate` for each card, so a new card, a dropped one or a
 * later change gives a different string.
 */
function AllIds({ changed }: { changed: string | undefined }) {
  const lines = useOpeningReport(() => call('getuserlistp'))
  // The test is against undefined and not for truth, because a ready subscription without cards
  // gives an empty string, which still counts as ready.
  useNews({ again: lines.run }, changed !== undefined, changed)
  // The closing toast depends on what `run` resolves to: with a falsy result the first toast stays
  // the only one from here.
  async function refresh() {
    toast.info('Working on it')
    if (await lines.run()) toast.success('Refresh completed')
  }
  // The loading state takes the table's place only while there is nothing to show yet. During a
  // later fetch the earlier rows stay visible, and before any result the table gets an empty list.
  return (
    <>
      <div class="flex items-center justify-between gap-2">
        <h2 class="font-semibold">All Ids : </h2>
        <Button look="ghost" onClick={refresh}>
          <RefreshCw size={18} /> Refresh
        </Button>
      </div>
      {lines.busy && !lines.value ? (
        <Loading />
      ) : (
        <ReportTable
          columns={columns}
          rows={lines.value ?? []}
          height={500}
          download="Download"
          onRow={line => open(line.rid)}
        />
      )}
    </>
  )
}

/**
 * `ask` collects the answers and `run` sends them as one array, so the order of the steps (name,
 * email, password) is the order in which the call receives them.
 */
function AddUser() {
  // Somebody else may have the name or the address: the rest isn't typed again for that.
  const typed = useRef<string[]>([])
  return (
    <ActionButton
      label="Add User"
      icon={UserPlus}
      ask={async () => {
        // The name and email steps start with what was typed last time. The password step is given
        // no earlier value and has to be typed again.
        const answers = await asking.inSteps([
          {
            title: 'Create UserId',
            text: 'Enter a unique userId - Let users create the UserID if possible',
            value: typed.current[0],
            refuse: name => usernameProblem(name),
          },
          {
            title: 'Enter Email',
            text: 'Email has to be unique',
            value: typed.current[1],
            // An empty address is accepted, so the email is optional; the pattern is tested only
            // when something was typed. Undefined means no objection, a text is the objection.
            refuse: address => (!address || mailRules.like.test(address) ? undefined : 'Invalid email'),
          },
          { title: 'Enter Password', text: 'Dont make it simple', type: 'password', refuse: passwordProblem },
        ])()
        // Cancelling gives no answers, which also empties what was remembered, so the next opening
        // starts blank.
        typed.current = answers ?? []
        return answers
      }}
      run={async answers => {
        // The order matters: if the call rejects, the line that empties `typed` isn't reached, and
        // the next attempt starts with the same name and address.
        await call('usrInSchool', answers)
        typed.current = []
      }}
      done={[
        'HI...',
        'User created! Now press “Select” at the new id and say whose it is: until then it opens nothing.',
      ]}
      failed={oops}
    />
  )
}

/**
 * The list goes to the call as the one string that was typed; it is neither split at the commas
 * nor checked here.
 */
const ForceReset = () => (
  <ActionButton
    label="Force reset of Password"
    icon={KeyRound}
    look="soft"
    ask={asking.text('Force Users to change the password next time they use the application!', {
      type: 'textarea',
      text: 'Enter list of Usernames separated by comma. This method cannot cannot be used for OAuth Signons using your google or facebook or twitter credentials',
      placeholder: 'List of Usernames',
    })}
    run={names => call('usrForceResetPwd', names)}
    done={['HI...', 'Updated ..Users will be forced to reset password next time!']}
    failed={oops}
  />
)
