import { ChevronsLeft } from 'lucide-preact'
import { state } from '../core/person/state.ts'
import { formatcls } from '../core/school/helpers.ts'

/** Names the class in context and leads back to its menu and home. */
export default function Clstop() {
  return (
    <div class="flex flex-wrap items-center gap-2 border-base-300 border-b bg-base-100 px-4 py-1">
      <b>{formatcls(state.class)}</b>
      <a class="btn btn-ghost px-2" href="/mgroup">
        <ChevronsLeft size={16} />
        Class Menu
      </a>
      <a class="btn btn-ghost px-2" href="/clsHome">
        <ChevronsLeft size={16} />
        Class Home
      </a>
    </div>
  )
}
