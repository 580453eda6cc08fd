/*
 * Puts a message together from a form and stores it in MessagesTemp. The caller chooses the fields
 * and the audience and adds fixed values through `also`. On saving, `stamp` builds the full record
 * and `missing` names what is still lacking. Meanwhile useApproval works out who has to approve
 * it, and that sentence appears both below the form and in the notice after sending.
 */
import type { ComponentProps } from 'preact'
import { mayApprove } from '../../contract/messages/approval.ts'
import { approvalKey, recipientsIn } from '../../contract/messages/audiences.ts'
import { type Message, Schemasmsgform } from '../../contract/messages/message.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { displayName, user, usrRole } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'
import { useAnswer } from '../core/service/answers.ts'
import { MessagesTemp } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { addressed, type Field, type Recipient, type Writer } from './compose.ts'

interface Props
  extends Pick<ComponentProps<typeof RecordForm<typeof Schemasmsgform>>, 'looks' | 'start' | 'draft' | 'about'> {
  fields: Field[]
  writer: Writer
  recipients: readonly Recipient[]
  /** What the message holds beside what the form asks for. */
  also: (entered: Partial<Message>) => Partial<Message>
}

/** Writes a message, which then waits for approval. What the form doesn't show takes no part. */
export function MessageForm({ fields, writer, recipients, also, ...form }: Props) {
  // Fields can be paths, while values are keyed by their first part: 'badge.badgeId' makes `badge`
  // count as shown.
  const shown = new Set(fields.map(name => name.split('.')[0]))
  // Later parts win over earlier ones. Every name in the values is first set to undefined, which
  // clears what a draft or start value left in a hidden field. Then come the entries, the
  // addressing, the caller's additions and at last the writer, whom nothing before can override.
  const stamp = (values: Partial<Message>) => {
    const entered: Partial<Message> = Object.fromEntries(Object.entries(values).filter(([name]) => shown.has(name)))
    // Computed from the shown entries alone, and used twice: for addressing and in the record
    // itself.
    const more = also(entered)
    return {
      ...Object.fromEntries(Object.keys(values).map(name => [name, undefined])),
      ...entered,
      ...addressed({ ...entered, ...more }, writer, recipients),
      ...more,
      creationId: account.value,
      creationDate: new Date(),
      creationBy: displayName(),
      creationUrl: user.value?.profile?.picture,
    }
  }
  // `also` is called here with nothing entered, so it must cope with an empty object. An audience
  // fixed by the caller goes before the one chosen in the draft.
  const msgFor = also({}).msgFor ?? (form.draft?.values.msgFor as string | undefined)
  // Before an audience is known the key is '', for which useApproval gives no sentence.
  const approval = useApproval(msgFor ? approvalKey(msgFor, writer.school, writer.classId) : '')
  return (
    <RecordForm
      {...form}
      below={approval && <p class="text-base-content/70 text-sm">{approval}</p>}
      schema={Schemasmsgform}
      fields={fields}
      stamp={stamp}
      refuse={missing}
      save={message => MessagesTemp.insert(message)}
      after={() => slidePanel.closePanel()}
      submit="Send"
      done={['success', ['Message has been posted', approval].filter(Boolean).join('. ')]}
      failed="Some problem with Data entered or System. "
    />
  )
}

/** For whom it waits first. Who asks for something today has to know whether the teacher reads it in time. */
function useApproval(appr: string) {
  // Stands before the early returns because hooks must run in the same order on every render. An
  // empty key is passed as undefined.
  const approvers = useAnswer('approversOf', appr || undefined).value
  if (!appr || !shows('approvalFirst')) return ''
  // Someone who may approve it is told so, instead of reading their own name among others.
  if (mayApprove(usrRole.value, { appr })) return 'It goes out once you have approved it, under “Messages to Approve”.'
  // Two approvers read as "A or B". Until the answer is there, or when it is empty, "the school"
  // stands in.
  const names = approvers?.length ? new Intl.ListFormat('en', { type: 'disjunction' }).format(approvers) : 'the school'
  return `It goes out once ${names} has approved it.`
}

const nobody = 'Choose whom the message is for.'
const noBadge = 'Badge needs to be selected. If you do not find  badge in dropdown, contact Admin to create one!'

/** A message for nobody, or one that says nothing beyond its subject. For praise that is enough: it names the award. */
function missing({ msgFor = '', msgSubject, message, sms, attachURL, ...whom }: Partial<Message>) {
  if (!msgFor) return { msgFor: nobody }
  // An audience without an entry in recipientsIn needs no names, so the next check passes it by.
  const field = recipientsIn[msgFor]
  if (field && !whom[field]?.length) return { [field]: nobody }
  // The key is the path of the field in the form, not just `badge`.
  if (whom.msgType === 'Badge' && !whom.badge) return { 'badge.badgeId': noBadge }
  const isPraise = whom.msgType === 'Reco' || whom.msgType === 'Badge'
  // Any one of text, SMS or attachment is enough. A subject alone passes for Reco and Badge, but a
  // Mail with only a subject is refused.
  if (message || sms || attachURL?.length || (isPraise && msgSubject)) return undefined
  // A Notification is written in sms and the other kinds in message, so the hint goes to the
  // matching field.
  return { [whom.msgType === 'Notification' ? 'sms' : 'message']: 'You need to write something' }
}
