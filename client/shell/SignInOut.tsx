import { account } from '../core/connection.ts'
import { place } from '../core/router.ts'
import { signOut } from '../core/session.ts'

export function SignInOut() {
  if (account.value)
    return (
      <button type="button" class="bar-link" onClick={signOut}>
        Logout
      </button>
    )
  if (place.value.path.startsWith('/sign-in')) return null
  return (
    <a class="bar-link" href="/sign-in">
      Login
    </a>
  )
}
