import { House } from 'lucide-preact'
import { allowed } from '../core/person/session.ts'
import { SignInOut } from './SignInOut.tsx'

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
      <SignInOut />
    </header>
  )
}
