/*
 * Offers two library jobs that the service carries out for the whole school, each with its own
 * button. Both go through the same component, which differs only in the method called and the
 * words shown.
 */
import { LibraryBig } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { dismiss, toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'

export default function LibBookJobs() {
  return (
    <Page title="Library Notify Jobs" icon={LibraryBig}>
      <Job method="notifyDefaulterLibBookSkl" does="Notify Defaulters to return the book" />
      <Job method="cleanReserveLibBookSkl" does="Clean Reserved Books that are not picked by due date" />
    </Page>
  )
}

function Job({ method, does }: { method: 'notifyDefaulterLibBookSkl' | 'cleanReserveLibBookSkl'; does: string }) {
  const run = useTask(
    async () => {
      // The notice is kept so that `finally` can take it down whether the call succeeds or fails.
      // Only a success goes on to show the service's answer; a failure passes through to
      // `useTask`.
      const waiting = toast.info('This may take some time be patient')
      toast.info(await call(method, state.school!, new Date()).finally(() => dismiss(waiting)))
    },
    { name: method },
  )
  return (
    <section class="card-box flex items-center justify-between gap-3" aria-label={does}>
      {does}
      <Button busy={run.busy} onClick={run}>
        Run Job
      </Button>
    </section>
  )
}
