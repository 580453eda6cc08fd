import { LogIn } from 'lucide-preact'

/** Stands at addresses that a visitor may open only after signing in. */
export default function PleaseSignIn() {
  return (
    <section class="grid justify-items-center gap-3 px-5 py-16 text-center">
      <LogIn size={36} class="text-primary" />
      <h1 class="font-semibold text-lg">Please sign in to see this page</h1>
      <a class="btn btn-primary" href="/sign-in">
        Login
      </a>
    </section>
  )
}
