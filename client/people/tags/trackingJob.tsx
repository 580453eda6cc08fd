/*
 * Offers one card each for students and employees, whose button has the service push their data to
 * the tag provider. The lines that come back open in the slide panel `trackingJobInfo`.
 */
import { CloudUpload } from 'lucide-preact'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card, Page } from '../../kit/Page.tsx'

/**
 * `as const` keeps the method names literal, so `call` can check them; a plain array would widen
 * them to string.
 */
const pushes = [
  ['Student', 'tagStdUpd'],
  ['Employee', 'tagEmpUpd'],
] as const

export default function TrackingJob() {
  // The result `res` becomes the props of the panel, so it must have the shape `TrackingJobInfo`
  // takes.
  return (
    <Page title="Update Data to Tag Id Provider" icon={CloudUpload}>
      {pushes.map(([who, method]) => (
        <Card key={who}>
          <p class="mb-3">Click button to load {who} and their related record to Tag Id Provider</p>
          <ActionButton
            label={`Push ${who} Data`}
            run={() => call(method, state.school!)}
            wait="Please wait till you get the message..It will take time."
            failed="Some error "
            after={({ res }) => slidePanel.showPanel('trackingJobInfo', res)}
            toast
          />
        </Card>
      ))}
    </Page>
  )
}
