/*
 * Collects a username, an email that may stay empty and a password typed twice, and sends them as
 * one record, with an empty email as undefined. There is no done text: the form stays, and its
 * button is kept busy once an account is there.
 */
import { account, call } from '../../core/service/connection.ts'
import { AccountForm, Note, newPassword } from './AccountForm.tsx'

export default function Signup() {
  return (
    <AccountForm
      title="Create an Account"
      fields={[
        {
          name: 'username',
          label: 'username(should be unique on our system)',
          autocomplete: 'username',
          // Outer blanks don't count: ' abcd ' has four characters here and is refused.
          check: value => (value.trim().length < 5 ? 'Minimum required length: 5' : undefined),
        },
        {
          name: 'email',
          label: 'Email(should be unique on our system)',
          type: 'email',
          autocomplete: 'email',
          optional: true,
          check: value => (/.+@(.){2,}\.(.){2,}/.test(value) ? undefined : 'Invalid email'),
        },
        ...newPassword(),
      ]}
      leaving={!!account.value}
      submit="Click here to Register Now!"
      work={({ username = '', email, password = '' }) =>
        call('signUp', { username, email: email || undefined, password })
      }
    >
      <Note>
        By registering you accept our{' '}
        <a class="link" href="/privacy">
          Privacy Policy
        </a>{' '}
        and{' '}
        <a class="link" href="/terms-of-use">
          Terms of Use
        </a>
      </Note>
      <a class="link link-hover text-center text-sm" href="/sign-in">
        If you already have an account, sign in
      </a>
      <Note>Contact your school to get information about registration if you face issues</Note>
    </AccountForm>
  )
}
