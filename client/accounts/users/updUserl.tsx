/*
 * Sends one bulk job on accounts to the server and shows the answer. The `BulkIds` schema defines
 * the form, and a second card explains how a line is written for each kind of job.
 */
import { UserCog } from 'lucide-preact'
import { BulkIds } from '../../../contract/accounts/ids.ts'
import { call } from '../../core/service/connection.ts'
import { tell } from '../../core/work/notices.ts'
import { Texts } from '../../kit/Details.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'

/** The operator makes many accounts at once, or sets their passwords. */
export default function UpdUserl() {
  // `save` waits for the call, so a rejection reaches the form and `tell` isn't run. `void` drops
  // the result of `tell`, so saving doesn't wait for the message.
  return (
    <Page title="User ID Update" icon={UserCog}>
      <Card>
        <RecordForm
          schema={BulkIds}
          save={async run => void tell('Success!', await call('addUsr', run))}
          submit="Send"
          done=""
        />
      </Card>
      <Card title="One line for each user">
        <Texts
          of={[
            [
              'C - Create user ids',
              'user name, email, school code, full name\nOnly the user name is needed. With a school code, the id is an administrator of that school.',
            ],
            ['S - Set passwords', 'user name\nWhoever is signed in with the old password is signed out.'],
          ]}
        />
      </Card>
    </Page>
  )
}
