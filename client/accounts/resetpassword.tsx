import { call } from '../core/connection.ts'
import { toast } from '../core/notices.ts'
import { go, place } from '../core/router.ts'
import { AccountForm, newPassword } from './AccountForm.tsx'

/** Sets a new password: with the token of a mailed link, or the signed-in person's own. */
export default function Resetpassword() {
  const { token } = place.value.query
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
    />
  )
}
