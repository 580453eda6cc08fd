/*
 * Changes the password of the person signed in, who has to give the present one too. Two server
 * calls run one after the other, and if either rejects, its message appears in the form and the
 * person stays here.
 */
import { go } from '../../core/navigation/router.ts'
import { user } from '../../core/person/session.ts'
import { call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { AccountForm, Note, newPassword } from './AccountForm.tsx'

export default function Changepassword() {
  return (
    <AccountForm
      title="Change Password"
      fields={[
        { name: 'old', label: 'Current Password', type: 'password', autocomplete: 'current-password' },
        ...newPassword('next', 'New Password'),
      ]}
      submit="Set New Password"
      work={async ({ old = '', next = '' }) => {
        await call('changePassword', old, next)
        // Comes second so that a refused password never reaches it.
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
