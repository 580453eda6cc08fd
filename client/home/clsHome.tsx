import { ClipboardCheck } from 'lucide-preact'
import { formatcls } from '../core/helpers.ts'
import { state } from '../core/state.ts'
import { _ } from '../core/texts/index.ts'

export default function ClsHome() {
  return (
    <section class="grid gap-4 p-4">
      <h1 class="font-semibold text-xl">{formatcls(state.class)}</h1>
      <div class="grid grid-cols-3 gap-3">
        <a class="tile" href="/clsAbsence">
          <span class="tile-icon">
            <ClipboardCheck size={20} />
          </span>
          <b>{_('clsHomeTile_15')}</b>
        </a>
      </div>
    </section>
  )
}
