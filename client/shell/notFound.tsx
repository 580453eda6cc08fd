/*
 * Says that the address has no page, shows the path as the router has it, and offers the way home.
 * Long paths may break anywhere.
 */
import { Compass } from 'lucide-preact'
import { address } from '../core/navigation/router.ts'

export default function NotFound() {
  return (
    <section class="grid justify-items-center gap-3 px-5 py-16 text-center">
      <Compass size={36} class="text-primary" />
      <h1 class="font-semibold text-lg">There is no page at this address</h1>
      <p class="break-all text-base-content/70">{address.value.path}</p>
      <a class="btn btn-primary" href="/">
        Home
      </a>
    </section>
  )
}
