import { KeyRound } from 'lucide-preact'
import { go } from '../../core/navigation/router.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Card, Page } from '../../kit/Page.tsx'
import { AccessForm } from './AccessForm.tsx'
import { OwnRequests } from './OwnRequests.tsx'

/** Access with a code or in words: the first, or more than the person has. */
export default function Inlogin3() {
  return (
    <div class="mx-auto max-w-xl">
      <Page title="Access Request" icon={KeyRound} about={school()?.schoolName ?? state.school}>
        <p>Use this option to ask for additional access request</p>
        <Card>
          <AccessForm withCodes after={() => go('/')} />
        </Card>
        <OwnRequests title="Your request status" />
      </Page>
    </div>
  )
}
