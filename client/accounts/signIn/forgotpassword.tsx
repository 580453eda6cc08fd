/*
 * Sends the typed address, without outer spaces, to the server and then shows the done text in
 * place of the form. The answer of the call isn't looked at, so the text stays the same; only a
 * rejection keeps the form open.
 */
import { call } from '../../core/service/connection.ts'
import { AccountForm, Note } from './AccountForm.tsx'

export default function Forgotpassword() {
  return (
    <AccountForm
      title="Recover Your Password"
      fields={[{ name: 'email', label: 'Email', type: 'email', autocomplete: 'email' }]}
      submit="Email Reset Link"
      work={({ email = '' }) => call('forgotPassword', email.trim())}
      done="If this address is confirmed as an account’s, a mail with a link to set a new password is on its way. If it isn’t, please ask the school’s office."
    >
      <a class="link link-hover text-center text-sm" href="/sign-in">
        Sign In
      </a>
      <Note>Contact your school if you face issues</Note>
    </AccountForm>
  )
}
