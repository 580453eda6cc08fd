/*
 * Shows the school's two leaderboard options and lets them be changed in the same card. The card
 * holds either the facts or the form: the button opens the form, and a save that succeeds closes
 * it again.
 */
import { Trophy } from 'lucide-preact'
import { LeaderboardOptions } from '../../../contract/diary/requests.ts'
import { yesOrNo } from '../../../contract/words.ts'
import { state } from '../../core/person/state.ts'
import { SchoolOpt } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Button } from '../../kit/Button.tsx'
import { Details } from '../../kit/Details.tsx'
import { useOpen } from '../../kit/DialogButton.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'

/** Whether the school shows who has the most points. */
export default function BadgeOpt() {
  // Arrived gets this subscription, so that the defaults below are not taken for the school's real
  // choice before the record has come.
  const asked = useSubscription('sklwebmini', state.school)
  const form = useOpen()
  // A school without a record, or with an option not yet set, counts as "off" for that option.
  const { optSchoolBadgeEmp: empOpt = false, optSchoolBadgeStd: stdOpt = false } =
    SchoolOpt.findOne({ schoolId: state.school }) ?? {}
  // The save passes on the former values beside the new ones. Closing hangs on the call's success,
  // so a failed save leaves the form open with what was entered.
  return (
    <Page title="Badge Options" icon={Trophy}>
      <Button class="justify-self-start" disabled={form.shown} onClick={form.open}>
        Change Options
      </Button>
      <Card>
        <Arrived of={asked} rows={2}>
          {form.shown ? (
            <RecordForm
              schema={LeaderboardOptions}
              start={{ school: state.school, empOpt, stdOpt }}
              save={(options, _, was) => call('setBdgOpt', options, was).then(form.close)}
              submit="Set"
            />
          ) : (
            <Details
              of={[
                ['Show Staff Leaderboard', yesOrNo(empOpt)],
                ['Show Student Leaderboard', yesOrNo(stdOpt)],
              ]}
            />
          )}
        </Arrived>
      </Card>
    </Page>
  )
}
