/*
 * Draws one button that fetches two pick lists anew, side by side, with a notice for each that
 * arrives.
 */
import { RefreshCw } from 'lucide-preact'
import { refreshPickList } from '../core/school/pickLists.ts'
import { toast } from '../core/work/notices.ts'
import { useTask } from '../core/work/tasks.ts'
import { FaceButton } from '../kit/ActionButton.tsx'

/** Asks anew for the students and employees from whom the forms choose. */
export function RefreshLists({ label }: { label: string }) {
  // If one list fails, the other still gets its notice, and the task lasts until both have ended.
  const refresh = useTask(() =>
    Promise.allSettled([
      refreshPickList('stdlist').then(() => toast.info('Student list updated')),
      refreshPickList('teachlist').then(() => toast.info('Staff list updated')),
    ]),
  )
  return <FaceButton label={label} icon={RefreshCw} look="soft" busy={refresh.busy} onClick={refresh} />
}
