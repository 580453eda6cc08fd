/*
 * Offers Logout while an account is set and a link to the sign-in page otherwise, except on the
 * sign-in pages themselves.
 */
import { address } from '../core/navigation/router.ts'
import { signOut } from '../core/person/session.ts'
import { account } from '../core/service/connection.ts'

export function SignInOut() {
  if (account.value)
    return (
      <button type="button" class="bar-link" onClick={signOut}>
        Logout
      </button>
    )
  if (address.value.path.startsWith('/sign-in')) return null
  return (
    <a class="bar-link" href="/sign-in">
      Login
    </a>
  )
}
