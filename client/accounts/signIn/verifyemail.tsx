import { address, go } from '../../core/navigation/router.ts'
import { call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { AccountForm, Note } from './AccountForm.tsx'

/** Confirms an address by the token of a mailed link and the password of the account, so that no stranger makes it his. */
export default function Verifyemail() {
  const { token } = address.value.query
  return (
    <AccountForm
      title="Verify your Email"
      fields={[
        ...(token ? [] : [{ name: 'token', label: 'Code from the mail', autocomplete: 'one-time-code' }]),
        { name: 'password', label: 'Your password', type: 'password', autocomplete: 'current-password' },
      ]}
      submit="Verify"
      work={async ({ token: typed = '', password = '' }) => {
        await call('verifyEmail', token ?? typed.trim(), password)
        toast.success('Your email address is confirmed.', 'Done!')
        go('/')
      }}
    >
      <a class="link link-hover text-center text-sm" href="/send-again">
        Send the mail again
      </a>
      <Note>Contact your school if you face issues</Note>
    </AccountForm>
  )
}
