/*
 * Shows the students of a class, each with the sign-in ids of the family, and lets staff create,
 * rename and delete them or reset a password. The students come from the cached class record, the
 * ids from a separate server answer looked up by the student's _id. Creating, renaming and
 * deleting ask for that answer again through the after callback, which is handed down to each
 * card. Passwords of new ids come back from the server and are shown in a dialog, not kept in the
 * list.
 */
import { KeyRound, Pencil, UserPen, UserPlus, UsersRound } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { familyUsername, type Holder, type LoginId } from '../../../contract/accounts/ids.ts'
import { passwordProblem, usernameProblem } from '../../../contract/accounts/user.ts'
import type { RollLine } from '../../../contract/classes/classyear.ts'
import { presentIn } from '../../../contract/classes/stays.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Classyear } from '../../core/service/caches.ts'
import { config } from '../../core/service/config.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { ask } from '../../core/work/notices.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Details } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { renaming, resetting } from './accountActions.ts'
import { DeleteId } from './DeleteId.tsx'
import { askOwners } from './owners.ts'

/** The ids with which the students of a class and their parents sign in. */
export default function Clsaccesslist() {
  const asked = useSubscription('classesone', state.class)
  const ids = useAnswer('getclsuserlist', state.class, state.school)
  const students = presentIn(Classyear.findOne(state.class))
  // Both sources have to be here. The cards read the ids without a further check, and the button
  // to create ids for the whole class is held back until then as well.
  const isShown = !!ids.value && students.length > 0
  return (
    <Page
      title={`${formatcls(state.class)} - Class Student/Parent Access Mgmt`}
      icon={KeyRound}
      actions={isShown && <CreateAll classId={state.class!} after={ids.again} />}
    >
      <p class="text-base-content/70 text-sm italic">
        Review and Manage access to Students and their Parent's in class
      </p>
      {isShown ? (
        students.map(student => (
          <Family key={student._id} student={student} ids={ids.value![student._id!]} after={ids.again} />
        ))
      ) : (
        <Missing of={[asked, ids]}>There are no students in this class</Missing>
      )}
    </Page>
  )
}

const ofOffice =
  'The office looks after the user ids of this family: somebody’s access has ended, or the student’s place in the class isn’t confirmed yet.'

/** Follows every change. */
type After = { after: () => void }

/**
 * No entry for a student differs from an empty one: undefined leaves the family to the office and
 * shows no buttons, while an empty list still offers to create the first id.
 */
function Family({ student, ids, after }: { student: RollLine; ids: LoginId[] | undefined } & After) {
  const title = `${studentCalled(student)} - ${student.studentID}`
  if (!ids) return <Card title={title}>{ofOffice}</Card>
  return (
    <section class="card-box grid gap-2 py-2" aria-label={title}>
      <header class="flex items-center justify-between gap-2">
        <h2 class="font-semibold">{title}</h2>
        <ActionButton
          label="Create ID"
          icon={UserPlus}
          look="ghost"
          class="-mr-2 shrink-0 text-primary"
          ask={() => askForId(student, ids)}
          run={async ({ holder, owner, ...id }) => {
            // The order is that of the call's last arguments. The contact is undefined for a
            // student's own id and where no owner had to be chosen.
            const whose = [student._id!, student.studentID, holder, state.school!, owner?.contact] as const
            // The name and password shown afterwards are the ones the server answers with, not
            // those typed.
            const { username, pass } = await call('addUsrCls', id.username, id.email, id.password, ...whose)
            // Called before the dialog opens, so the list behind it can catch up while the
            // password is being noted.
            after()
            showOnce('Inserted ID. Please make sure you note the username/password!', `${username}/${pass}`)
          }}
          failed="You are not allowed to insert id - "
        />
      </header>
      {ids.map(id => (
        <IdCard key={id.userid} id={id} after={after} />
      ))}
    </section>
  )
}

/**
 * The student flag alone sets the badge and the background; whatever isn't a student's id is shown
 * as a parent's. Resetting gets no after, because none of the details on the card change with it.
 */
const IdCard = ({ id: { username, email, name, lastlogin, student }, after }: { id: LoginId } & After) => (
  <article
    class={`grid gap-1 rounded-field border border-base-300 px-3 pt-1 pb-3 last:mb-2 ${student ? '' : 'bg-base-200'}`}
    aria-label={username}
  >
    <div class="-mr-2 flex items-center">
      <span class="grow">
        <Badge tone={student ? 'info' : 'plain'}>{student ? 'Student' : 'Parent'}</Badge>
      </span>
      <ActionButton label="Rename" icon={UserPen} bare {...renaming(username)} after={after} />
      <ActionButton label="Reset Password" icon={Pencil} bare {...resetting(username)} />
      <DeleteId bare username={username} after={after} />
    </div>
    <Details
      sparse
      of={[
        ['username:', username],
        ['email:', email],
        ['name:', name],
        ['lastlogin:', lastlogin],
      ]}
    />
  </article>
)

/**
 * Shared by both questions for a holder, so the class and the single family offer the same choice.
 */
const holders = (['Student', 'Parent'] as const).map(value => ({ value, label: value }))

/**
 * One press covers the whole class, but for one kind of holder at a time: students and parents
 * take two runs.
 */
const CreateAll = ({ classId, after }: { classId: string } & After) => (
  <ActionButton
    label="Create IDs"
    icon={UsersRound}
    ask={asking.radio<Holder>(`Select IDs to create for ${classId}`, holders, {
      text: 'This will create IDs for each student/parent, if it does not exist',
      confirm: 'Create Ids',
    })}
    run={async holder => {
      // The answer carries its message as markup, which is why it is shown through Html and not as
      // plain text.
      const { msg } = await call('addIdsForCls', classId, state.school!, holder)
      after()
      showOnce('Inserted IDs. Please make sure you copy the username/password!', <Html of={msg} class="text-sm" />)
    }}
    wait="Creating the ids. Please stay here for their passwords."
    failed="Problem creating userids for the class "
    toast
  />
)

/**
 * Not awaited, so the action that calls it ends while the dialog is still open.
 */
const showOnce = (title: string, text: ComponentChildren) => void ask({ title, text, firm: true })

/**
 * The account doesn't exist yet, so the server is asked without a user id, and the name just typed
 * is put on each entry for the question to mention. A student's own id needs no owner and gives an
 * empty list.
 */
const openFor = async (student: string, holder: Holder, username: string) =>
  holder === 'Parent' ? (await call('openOwnersFor', undefined, [student])).map(each => ({ ...each, username })) : []

/**
 * Three questions in a row: for whom, with which name and password, and, for a parent, which
 * contact it is. Nothing is stored by them, and cancelling any one yields an empty result, so no
 * id is created.
 */
async function askForId({ _id = '', studentName }: RollLine, ids: LoginId[]) {
  const holder = await asking.radio(`Select ID to create for ${studentCalled({ studentName })}`, holders, {
    confirm: 'Create Id',
    missing: 'You need to select!',
  })()
  if (!holder) return undefined
  // The callback says which names are taken, but it knows only the ids of this family.
  const offered = familyUsername(_id, holder, name => ids.some(each => each.username === name))
  const typed = await ask({
    title: `Create ${holder} ID`,
    text: 'Change value as needed',
    inputs: [
      { label: 'Username', value: offered },
      { label: 'Email', value: `${offered}@${config.classIdMailDomain}` },
      { label: 'Password', type: 'password' },
      { label: 'Repeat password', type: 'password' },
    ],
    cancel: 'Cancel',
    // The first problem found is the one shown: the name, then whether the passwords match, then
    // the password itself. The email, second in the list, is skipped.
    refuse: ([name = '', , password = '', again]) =>
      usernameProblem(name) ?? (password === again ? passwordProblem(password) : 'Password do not match'),
  })
  // A cancelled dialog leaves empty strings here; the test of typed on the next step keeps them
  // from being used.
  const [username = '', email = '', password = ''] = typed ?? []
  // Where an access has ended, the id opens nothing before the office has said whose it is.
  const owners = typed && (await askOwners(() => openFor(_id, holder, username)))
  // An empty list is still truthy, so a student's id passes with no owner, while a cancelled
  // question doesn't. Only one child was asked about, hence the first entry.
  return owners && { holder, username, email, password, owner: owners[0] }
}
