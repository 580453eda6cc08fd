/*
 * Edits the roles of one account in the school. Saving compares the new role with the one in the
 * cache, asks for the reason if a person is dropped from it, asks whose the open accounts of the
 * children are, and then sends everything in a single call. Cancelling either question ends the
 * saving before that call, so the stored role stays as it was.
 */
import { uschema } from '../../../contract/accounts/user.ts'
import type { RecordOf } from '../../../contract/fields.ts'
import { meanings } from '../../../contract/meant.ts'
import { state } from '../../core/person/state.ts'
import { Users, UsrRole } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Missing, NoData } from '../../kit/states.tsx'
import { askOwners } from './owners.ts'

type Role = RecordOf<typeof uschema>

/**
 * The order of the schema matters: the last section takes every name from 'employee' on. A field
 * added behind it shows up by itself, one added before it has to be put into a section by hand, or
 * the form won't show it.
 */
const names = Object.keys(uschema.entries) as (keyof Role)[]
const sections = {
  'Student Role': ['student', 'studentId'],
  'Parent Role': ['parent', 'parentOf'],
  'Employee Role and Additional Roles': names.slice(names.indexOf('employee')),
} as const

/**
 * Children count only while the parent mark is set, so removing the mark loses all of them even if
 * parentOf is still filled.
 */
const childrenOf = ({ parent, parentOf = [] }: Partial<Role>) => (parent ? parentOf : [])
/**
 * All people the role gives access to: a student with studentId 'S1' who is also parent of 'S2'
 * and 'S3' gives ['S1', 'S2', 'S3'].
 */
const peopleOf = ({ student, studentId, employee, employeeId, ...role }: Partial<Role>) => [
  ...(student ? [studentId] : []),
  ...childrenOf(role),
  ...(employee ? [employeeId] : []),
]

/**
 * The server is told the role as it would become, and its answer shapes the choices offered.
 */
async function askWhy(lost: readonly unknown[], role: Role) {
  const change = await call('whatEnds', [Users.findOne(role.userId)!.username!], role)
  return asking.meant(`The access to ${lost.join(', ')}`, { ...meanings.owner, change })()
}

async function save(role: Role, was: Partial<Role> | undefined) {
  // An account without a role yet counts as an empty one, from which nothing can be lost.
  const before = UsrRole.findOne({ userId: role.userId }) ?? {}
  // Going from ['S1', 'S2'] to ['S2', 'S3'] loses 'S1' only. People who are merely added need no
  // reason.
  const lost = peopleOf(before).filter(id => !peopleOf(role).includes(id))
  const why = lost.length ? await askWhy(lost, role) : undefined
  // False tells the form that nothing was saved.
  if (lost.length && !why) return false
  // For the reason 'change' the former children are asked about too: from 'S2' to 'S3' the list is
  // ['S3', 'S2'].
  const children = [...childrenOf(role), ...(why === 'change' ? childrenOf(before) : [])]
  const owners = await askOwners(() =>
    call(
      'openOwnersFor',
      role.userId,
      children.map(id => `${role.schoolId}-${id}`),
    ),
  )
  if (!owners) return false
  await call('users.roleUpdate', role, was, why, owners)
}

interface Props {
  /** Whose roles they are. */
  userId: string | undefined
  after?: () => void
}

/** What one account may do in the school. Before the present roles are here there is no form: it would take them away. */
export function RoleForm({ userId, after }: Props) {
  const asked = useSubscription('singleuserDataID', userId)
  const user = Users.findOne(userId)
  if (asked.busy || asked.error) return <Missing of={asked} />
  if (!user) return <NoData>...Please select an ID...</NoData>
  // Without a role the form starts empty.
  const role = UsrRole.findOne({ userId })
  // The operator appoints administrators who are no employees. What the form doesn't show, it takes away.
  const appointed = role?.admin && !role.employee && { when: { student: { $ne: true } } }
  return (
    <>
      <p class="mb-4">
        Username: <b>{user.username}</b>
      </p>
      <RecordForm
        key={userId}
        about={[userId]}
        schema={uschema}
        fields={sections}
        start={role}
        looks={appointed ? { admin: appointed, superApprover: appointed } : {}}
        stamp={() => ({ userId, schoolId: state.school, oDate: new Date() })}
        save={(role, _record, was) => save(role, was)}
        after={after}
        submit="Update"
        done="Profile has been updated"
        failed="Some problem with Data entered or System "
      />
    </>
  )
}
