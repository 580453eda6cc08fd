/*
 * Signs a person in by name and password, under the name of the school in state, and offers the
 * ways to a new password, to registration and to another school code. Success moves nowhere by
 * itself: the form has no done text, and its button stays busy for as long as an account is there.
 */
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { SklWeb } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { ask, tell } from '../../core/work/notices.ts'
import { Button } from '../../kit/Button.tsx'
import { Html } from '../../kit/Html.tsx'
import { AccountForm, Note } from './AccountForm.tsx'

const register =
  'Getting Access to the App involves two steps. First you will create the userid of your choice or you can use your ' +
  'facebook, google or twitter Id for access. In the second step you will have to request accesscode as part of ' +
  'verification and enter the accesscode to get access into the application. The second step requires that your details ' +
  'given to school, mobile no and email, are correctly loaded by your school. Do not worry if you are not sure, you can ' +
  'send a request for access.'

/**
 * The new code is not written to state here but travels in the link to the sign-in page.
 */
async function enterCode() {
  const code = await ask({
    title: 'Enter the School Code',
    inputs: [{ value: state.school }],
    confirm: 'OK',
    cancel: 'Cancel',
    // A code of blanks only is refused, so the trimmed one below is never empty.
    refuse: ([code]) => (code?.trim() ? undefined : 'You need to enter Code!'),
  })
  // Covers the cancelled question, after which the page stays as it was.
  if (!code) return
  // Typing ' ab1 ' leads to the school 'AB1'.
  go(linkTo('/sign-in', { school: code[0]!.trim().toUpperCase() }))
}

/** Signing in, under the name of the school whose code is known. */
export default function Inlogin() {
  // May find nothing, for example while no code is known; the title then falls back to a plain
  // welcome.
  const web = SklWeb.findOne({ sklID: state.school })
  return (
    <AccountForm
      title={<Html of={web?.sklNameLong ?? 'Welcome!'} />}
      fields={[
        { name: 'name', label: 'Username or email', autocomplete: 'username' },
        { name: 'password', label: 'Password', type: 'password', autocomplete: 'current-password' },
      ]}
      leaving={!!account.value}
      submit="Sign In"
      work={({ name = '', password = '' }) => call('signIn', name.trim(), password)}
    >
      <a class="link link-hover text-center text-sm" href="/forgot-password">
        Forgot your password?
      </a>
      <div class="grid gap-2">
        <Button
          look="soft"
          onClick={() => {
            // The page changes first and the explanation then opens over it; nothing waits for its
            // closing.
            go('/sign-up')
            void tell('Please Note!', register)
          }}
        >
          Register
        </Button>
        <Button look="ghost" onClick={enterCode}>
          {state.school ? `Change School Code (${state.school})` : 'Enter School Code'}
        </Button>
      </div>
      <Note>Contact your school to get information about registration</Note>
    </AccountForm>
  )
}
