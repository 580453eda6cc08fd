import { go } from '../../core/navigation/router.ts'
import { user } from '../../core/person/session.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { Loading } from '../../kit/states.tsx'
import { AccountForm, Note, newPassword } from './AccountForm.tsx'

/** Whoever comes with an id that the school has made also says whose it is: several people may have one for a child. */
export default function Changepassword() {
  const asked = useAnswer('whoAmI')
  if (!asked.value && !asked.error) return <Loading />
  const children = asked.value ?? []
  return (
    <AccountForm
      title="Change Password"
      fields={[
        { name: 'old', label: 'Current Password', type: 'password', autocomplete: 'current-password' },
        ...newPassword('next', 'New Password'),
        ...children.map(({ student, studentName, contacts }) => ({
          name: student,
          label: `Who are you, of ${studentName}’s family?`,
          choices: contacts,
        })),
      ]}
      submit="Set New Password"
      work={async ({ old = '', next = '', ...who }) => {
        const said = children.map(({ student }): [string, string] => [student, who[student]!])
        await call('changePassword', old, next, said)
        await call('resetUserPwdFlg')
        toast.success('Your password is changed.', 'Done!')
        go('/')
      }}
    >
      {user.value?.profile?.resetpwd && <Note>Your school asks you to choose a new password before you go on.</Note>}
      <Note>Contact your school if you face issues</Note>
    </AccountForm>
  )
}
