import { UserRoundSearch } from 'lucide-preact'
import { ownLists } from '../core/person/own.ts'
import { user, usrRole } from '../core/person/session.ts'
import { useAnswer } from '../core/service/answers.ts'
import { call } from '../core/service/connection.ts'
import { ask } from '../core/work/notices.ts'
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
      <ActionButton
        label="Say who you are"
        icon={UserRoundSearch}
        look="soft"
        ask={() =>
          ask({
            title: 'Who are you?',
            inputs: children.map(({ studentName, contacts }) => ({
              type: 'radio',
              label: `In ${studentName}’s family`,
              choices: contacts,
            })),
            refuse: answers => (answers.every(Boolean) ? undefined : 'Please choose for each child.'),
            cancel: 'Cancel',
          })
        }
        run={answers =>
          call(
            'sayWho',
            children.map(({ student }, at): [string, string] => [student, answers[at]!]),
          )
        }
        done="Thank you."
        toast
      />
    </Card>
  )
}
