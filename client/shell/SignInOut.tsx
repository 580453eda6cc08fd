import { account } from '../core/connection.ts'
import { signOut } from '../core/session.ts'

export const SignInOut = () =>
  account.value ? (
    <button type="button" class="bar-link" onClick={signOut}>
      Logout
    </button>
  ) : (
    <a class="bar-link" href="/sign-in">
      Login
    </a>
  )
