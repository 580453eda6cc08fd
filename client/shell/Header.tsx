import { House } from 'lucide-preact'
import { account } from '../core/connection.ts'
import { allowed, signOut } from '../core/session.ts'

/** The plain top bar of pages that belong to no school. */
export default function Header() {
  return (
    <header class="top-bar">
      <a class="bar-button" aria-label="Home" href="/">
        <House size={20} />
      </a>
      <span class="grow px-2 font-semibold">Orbilane</span>
      {allowed([]) && (
        <a class="bar-link" href="/adminDash">
          Admin
        </a>
      )}
      {account.value ? (
        <button type="button" class="bar-link" onClick={signOut}>
          Logout
        </button>
      ) : (
        <a class="bar-link" href="/sign-in">
          Login
        </a>
      )}
    </header>
  )
}
