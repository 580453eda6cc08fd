import { UserRoundSearch } from 'lucide-preact'
import { ownLists } from '../core/person/own.ts'
import { user, usrRole } from '../core/person/session.ts'
import { useAnswer } from '../core/service/answers.ts'
import { call } from '../core/service/connection.ts'
import { asking } from '../core/work/actions.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { Card } from '../kit/Page.tsx'

const isUnsaid = (student: string) => user.value?.contactIds?.[student] === undefined

/** Asks parents once who of the family they are, where the code for their access or the office hasn't told. */
export const WhoAreYou = () =>
  usrRole.value?.parent && ownLists()?.stdlist?.some(each => !each.left && isUnsaid(each.id)) ? <Questions /> : null

function Questions() {
  const asked = useAnswer('whoAmI')
  const children = asked.value?.filter(each => isUnsaid(each.student)) ?? []
  if (!children.length) return null
  return (
    <Card title="Who are you?">
      <p class="mb-3 text-sm">Until you say it, the school reads “Parent of …” under what you write.</p>
      <div class="flex flex-wrap gap-2">
        {children.map(({ student, studentName, contacts }) => (
          <ActionButton
            key={student}
            label={`In ${studentName}’s family`}
            icon={UserRoundSearch}
            look="soft"
            ask={asking.radio<string>(`Who are you, of ${studentName}’s family?`, contacts, {
              missing: 'Please choose.',
            })}
            run={who => call('sayWho', [[student, who]])}
            done="Thank you."
            toast
          />
        ))}
      </div>
    </Card>
  )
}
