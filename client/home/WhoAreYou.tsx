/*
 * Lets a parent who is not also an employee prove who they are with a code. One button has the
 * code sent to a chosen contact, the other hands in the code received. Both end in askAccess(),
 * where optionType tells them apart: 'opt2' goes with the contact and 'opt1' with the code.
 */
import { KeyRound, Send } from 'lucide-preact'
import type { AccessRequest } from '../../contract/accounts/workflow.ts'
import { displayName, user, usrRole } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { useAnswer } from '../core/service/answers.ts'
import { account, call } from '../core/service/connection.ts'
import { asking } from '../core/work/actions.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { Card } from '../kit/Page.tsx'

/** Has parents show who of the family they are. Employees sign as such. */
export function WhoAreYou() {
  // With no role known yet both flags are undefined and nothing shows. The key is the text of the
  // contact ids, so a change in them mounts ByCode anew.
  const { parent, employee } = usrRole.value ?? {}
  // Once a code has shown it, there is nothing more to ask.
  return parent && !employee ? <ByCode key={JSON.stringify(user.value?.contactIds)} /> : null
}

/**
 * Adds the fields that both requests share. The request is spread last, so its own fields win. A
 * school and an account must be set by the time this runs.
 */
const askAccess = (request: Partial<AccessRequest>) =>
  call('accessOne', {
    schoolID: state.school!,
    creationId: account.value!,
    creationBy: displayName(),
    creationDate: new Date(),
    ...request,
  } as AccessRequest)

/**
 * Shows no card while the answer is pending or if it lists no contact. A chosen contact containing
 * @ is sent as emailCheck, any other as mobileCheck.
 */
function ByCode() {
  const ways = useAnswer('codeWays').value
  if (!ways?.length) return null
  return (
    <Card title="Who are you?">
      <p class="mb-3 text-sm">
        Until a code shows it, you can’t speak for the parents: the school reads “Parent of …” under what you write,
        leave counts once it is approved, and you can’t say who collects your child. The code goes to a number or an
        address that the school has of you.
      </p>
      <div class="flex flex-wrap gap-2">
        <ActionButton
          label="Send me a code"
          icon={Send}
          look="soft"
          ask={asking.radio<string>('Where do you get it?', ways, {
            text: 'If none of these is yours, please tell the school’s office.',
            missing: 'Please choose one of them.',
          })}
          run={way =>
            askAccess({
              optionType: 'opt2',
              accessType: 'opt1',
              [way.includes('@') ? 'emailCheck' : 'mobileCheck']: way,
            })
          }
          done={said => said}
        />
        <ActionButton
          label="Enter the code"
          icon={KeyRound}
          look="ghost"
          ask={asking.text('Enter the Access Code you have received via SMS/Mail')}
          run={accessCode => askAccess({ optionType: 'opt1', accessCode })}
          done={said => said}
          toast
        />
      </div>
    </Card>
  )
}
