import { useSignal } from '@preact/signals'
import { KeyRound } from 'lucide-preact'
import { go } from '../../core/navigation/router.ts'
import { ownLists } from '../../core/person/own.ts'
import { school, usrRole } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Card, Page } from '../../kit/Page.tsx'
import { AccessForm } from './AccessForm.tsx'
import { ChooseSchool } from './ChooseSchool.tsx'
import { OwnRequests } from './OwnRequests.tsx'

/** Access with a code or in words: the first, or more than the person has. */
export default function Inlogin3() {
  const next = useSignal('')
  // The account of a family whose children have all left can go on at their next school.
  const mayMove = ownLists()?.stdlist?.every(each => each.left) && !usrRole.value?.employee
  return (
    <div class="mx-auto max-w-xl">
      <Page title="Access Request" icon={KeyRound} about={next.value || (school()?.schoolName ?? state.school)}>
        <p>Use this option to ask for additional access request</p>
        {mayMove && !next.value && (
          <ChooseSchool
            onChosen={code => {
              next.value = code
            }}
          >
            Is your child at another school now? Please select it.
          </ChooseSchool>
        )}
        <Card>
          <AccessForm key={next.value} school={next.value || undefined} withCodes after={() => go('/')} />
        </Card>
        <OwnRequests title="Your request status" />
      </Page>
    </div>
  )
}
