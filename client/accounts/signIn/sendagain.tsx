/*
 * Asks for an address and passes it, trimmed, to the server. Afterwards the done text replaces the
 * form, worded so that it doesn't tell whether such an account exists.
 */
import { call } from '../../core/service/connection.ts'
import { AccountForm, Note } from './AccountForm.tsx'

export default function Sendagain() {
  return (
    <AccountForm
      title="Send the verification email again"
      fields={[{ name: 'email', label: 'Email', type: 'email', autocomplete: 'email' }]}
      submit="Send email again"
      work={({ email = '' }) => call('sendVerificationEmail', email.trim())}
      done="If this address belongs to an account, a mail with a link is on its way."
    >
      <Note>Contact your school if you face issues</Note>
    </AccountForm>
  )
}
