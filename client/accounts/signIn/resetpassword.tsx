import { address, go } from '../../core/navigation/router.ts'
import { account, call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { AccountForm, newPassword } from './AccountForm.tsx'
import Changepassword from './changepassword.tsx'
import Forgotpassword from './forgotpassword.tsx'

/** Sets a new password by the token of a mailed link. Without one it takes the present password, or a link first. */
export default function Resetpassword() {
  const { token } = address.value.query
  if (!token) return account.value ? <Changepassword /> : <Forgotpassword />
  return (
    <AccountForm
      title="Reset your Password"
      fields={newPassword('password', 'New Password')}
      submit="Set New Password"
      work={async ({ password = '' }) => {
        await call('resetPassword', token, password)
        toast.success('Your password is changed.', 'Done!')
        go('/')
      }}
    >
      <a class="link link-hover text-center text-sm" href="/forgot-password">
        Ask for a new link
      </a>
    </AccountForm>
  )
}
