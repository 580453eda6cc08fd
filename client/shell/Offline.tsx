import { WifiOff } from 'lucide-preact'
import { offline } from '../core/service/connection.ts'
import { repeats, slow } from '../core/service/press.ts'

/** Says in words that the school can't be reached, for as long as it is so. */
export const Offline = () => (
  <div role="status" class="shrink-0 print:hidden">
    {offline.value && (
      <p class="offline flex items-center justify-center gap-2 bg-neutral px-3 py-1.5 text-neutral-content text-sm">
        <WifiOff size={18} class="shrink-0" />
        <span>
          <b>No connection.</b>{' '}
          {repeats.value
            ? 'What was on its way goes on by itself as soon as the connection is back.'
            : 'What you enter stays here. Send it when the connection is back.'}
        </span>
      </p>
    )}
    {!offline.value && slow.value.length > 0 && (
      <p class="bg-base-200 px-3 py-1.5 text-center text-sm">Still being sent: {slow.value.join(', ')}</p>
    )}
  </div>
)
