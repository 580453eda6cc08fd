/*
 * Lets approvers decide on waiting messages and lets writers follow, delete or resend their own.
 * ApproveMsg subscribes to the messages, builds selectors from the person's role and opens a tab
 * for each part that applies. Every tab draws one or more Sections, which page through
 * MessagesTemp and hand each message to either Decide or Own for its buttons. Editing goes up
 * through `onEdit` to a single dialog held by the page. Approval goes through a server call, while
 * refusing, deleting, editing and resending write to MessagesTemp.
 */
import { useSignal } from '@preact/signals'
import { ListChecks } from 'lucide-preact'
import type { ComponentProps, ComponentType } from 'preact'
import { useRef } from 'preact/hooks'
import { correctable, type Message, Schemasmsgform } from '../../contract/messages/message.ts'
import { refusal } from '../../contract/messages/refusal.ts'
import type { Selector } from '../../contract/query.ts'
import { user, usrRole } from '../core/person/session.ts'
import { MessagesTemp } from '../core/service/caches.ts'
import { account, call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { asking } from '../core/work/actions.ts'
import { textOf, toast } from '../core/work/notices.ts'
import { Paginator } from '../core/work/pager.ts'
import { useTask } from '../core/work/tasks.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { CloseButton } from '../kit/DialogButton.tsx'
import { FormDialog } from '../kit/form/FormDialog.tsx'
import { Page } from '../kit/Page.tsx'
import { FeedPager } from '../kit/Pager.tsx'
import { Arrived, NoData } from '../kit/states.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { Named } from '../kit/whose.tsx'
import { PendingMessage } from './PendingMessage.tsx'

/**
 * Shared by all Sections, which tell their lists apart by the selector they pass to `find`.
 */
const myMessagesTemp = new Paginator(MessagesTemp)

/**
 * `$ne` also matches records that have no status at all, which is the state SendAgain puts a
 * message back into.
 */
const waiting = { status: { $ne: 'Rejected' } }
/**
 * Somebody without approval keys gets an empty `$in`, which matches nothing, so the counts below
 * come to 0 instead of covering every message.
 */
const waitingFor = (keys: string[] = []): Selector<Message> => ({ ...waiting, appr: { $in: keys } })

interface Words {
  heading: string
  status: string
  /** The status of a message that still waits. */
  sent: string
  /** The two buttons under a message. */
  yes: string
  no: string
  /** Where nothing waits. Else the list is left out then. */
  none?: string
}

/**
 * Functions rather than plain objects, so that `_` looks the texts up at each render and not once
 * when the module loads.
 */
const wordsFor = {
  writer: () => ({
    heading: _('approveMsg_1', 'My own messages pending for approval'),
    status: _('approveMsg_2', 'Status'),
    sent: _('approveMsg_3', 'Sent for Approval'),
    yes: _('approveMsg_4', 'Delete'),
    no: _('approveMsg_5', 'Send for reapproval'),
    none: 'No Messages Pending Approval',
  }),
  superApprover: () => ({
    heading: _('approveMsg_6', 'Messages to approve as Super Approver'),
    status: _('approveMsg_7', 'Status'),
    sent: _('approveMsg_8', 'Sent for Approval'),
    yes: _('approveMsg_9', 'Approve as Super Approver'),
    no: _('approveMsg_10', 'Not Approve'),
  }),
  primary: () => ({
    heading: _('approveMsg_11', 'Messages to approve as Primary Approver'),
    status: _('approveMsg_12', 'Status'),
    sent: _('approveMsg_13', 'Sent for Approval'),
    yes: _('approveMsg_14', 'Approve as Primary Approver'),
    no: _('approveMsg_15', 'Not Approve'),
    none: 'No Messages Pending for Primary Approver',
  }),
  backup: () => ({
    heading: _('approveMsg_16', 'Messages to approve as Backup Approver'),
    status: _('approveMsg_17', 'Status'),
    sent: _('approveMsg_18', 'Sent for Approval'),
    yes: _('approveMsg_19', 'Approve as Backup Approver'),
    no: _('approveMsg_20', 'Not Approve'),
    none: 'No Messages Pending for Backup Approver',
  }),
}

export default function ApproveMsg() {
  const asked = useSubscription('messagesApproveNew')
  const role = usrRole.value
  const primary = waitingFor(role?.primaryApproverOf)
  const backup = waitingFor(role?.backupApproverOf)
  // With `$or` a message whose key is in both lists counts once, so the number on the tab can be
  // smaller than the two lists together.
  const approves = MessagesTemp.count({ $or: [primary, backup] })
  const allWaiting = MessagesTemp.count(waiting)
  // Its dialog outlives the message's place in the list, which goes when another approver decides.
  const edited = useSignal<Message | undefined>(undefined)
  const onEdit = (message: Message) => {
    edited.value = message
  }

  // Tabs are put in front one after another, so the order for somebody who has all three is
  // Approve, Super Approver, My Message. Only the last is there for everybody, even when its count
  // is 0.
  const tabs: ComponentProps<typeof Tabs>['tabs'] = [
    [
      'My Message',
      () => (
        <Section
          of={{ creationId: account.value }}
          order={-1}
          words={wordsFor.writer()}
          Actions={Own}
          onEdit={onEdit}
        />
      ),
      MessagesTemp.count({ creationId: account.value }),
    ],
  ]
  if (role?.superApprover && allWaiting)
    tabs.unshift([
      'Super Approver',
      () => <Section of={waiting} words={wordsFor.superApprover()} Actions={Decide} onEdit={onEdit} />,
      allWaiting,
    ])
  if (approves)
    tabs.unshift([
      'Approve',
      () => (
        <>
          {role?.primaryApprover && (
            <Section of={primary} words={wordsFor.primary()} Actions={Decide} onEdit={onEdit} />
          )}
          {role?.backupApprover && <Section of={backup} words={wordsFor.backup()} Actions={Decide} onEdit={onEdit} />}
        </>
      ),
      approves,
    ])
  return (
    <Page title={_('approveMsg_0', 'Messages to Approve')} icon={ListChecks}>
      <Arrived of={asked}>
        <Tabs tabs={tabs} />
      </Arrived>
      {edited.value && <Edit of={edited.value} onClose={() => (edited.value = undefined)} />}
    </Page>
  )
}

interface ActionsProps {
  of: Message
  /** The two texts of the buttons. */
  yes: string
  /**
   * Own does not use this one: its second button, SendAgain, takes the text from
   * `wordsFor.writer()` itself.
   */
  no: string
  /** Whether it has stood in its place for long enough to be what was aimed at. */
  isSettled: () => boolean
}

interface SectionProps {
  of: Selector<Message>
  /** The oldest first, for those who work through them, or the newest (-1). */
  order?: 1 | -1
  words: Words
  Actions: ComponentType<ActionsProps>
  onEdit: (message: Message) => void
}

/** Another approver may take a message off the list while somebody is about to press the button below it. */
function useSettled(rows: readonly Message[]) {
  // Only the ids and their order count as a change. A corrected subject or a new status of a
  // message that stays in place does not start the wait again.
  const ids = rows.map(each => each._id).join()
  const shown = useRef({ ids, since: 0 })
  // Set during render, so the clock starts with the render that brings the new rows and not after
  // some later effect.
  if (shown.current.ids !== ids) shown.current = { ids, since: performance.now() }
  // Reads the ref at the moment of the click. If the rows changed at 5000 ms, a click at 5600 is
  // too early and one at 5900 counts.
  return () => performance.now() - shown.current.since > 800
}

function Section({ of, order = 1, words, Actions, onEdit }: SectionProps) {
  const { heading, status, sent, yes, no, none } = words
  const page = myMessagesTemp.find(of, { itemsPerPage: 20, sort: { creationDate: order } })
  // Has to come before the return for an empty list, since hooks must run in the same order on
  // every render.
  const isSettled = useSettled(page.rows)
  if (!page.rows.length) return <NoData>{none}</NoData>
  return (
    <section class="grid grid-cols-1 gap-3" aria-label={heading}>
      <h2 class="font-semibold">{heading}</h2>
      {page.rows.map(message => (
        <Named
          key={message._id}
          name={message.comment || message.msgSubject || message.sms}
          class="card-box grid grid-cols-1 gap-3"
        >
          <header class="wrap-anywhere text-sm">
            {status}: <b>{message.status || sent}</b>
            {message.approvers && ` (${message.approvers.join(', ') || 'nobody yet'})`}
            {message.statusDesc && <p class="text-error">{message.statusDesc}</p>}
          </header>
          <PendingMessage of={message} />
          <footer class="flex flex-wrap justify-end gap-2 border-base-300 border-t pt-3">
            <Button look="ghost" onClick={() => onEdit(message)}>
              Edit
            </Button>
            <Actions of={message} yes={yes} no={no} isSettled={isSettled} />
          </footer>
        </Named>
      ))}
      <FeedPager of={page} />
    </section>
  )
}

/** What an approver does with a message. */
function Decide({ of, yes, no, isSettled }: ActionsProps) {
  const { _id } = of
  const approve = useTask(
    () => {
      // Asked when the button is pressed, not when it was drawn. Too early a click ends here with
      // a notice, and `addMessages` is not called.
      if (!isSettled()) {
        toast.info('The list has just changed, so nothing was approved. Please look again.')
        return false
      }
      toast.info('Please wait processing may take time. Do not click again.', 'Info!')
      // Takes the correctable fields from the message as this row displayed it, so the call
      // carries what the approver had on screen beside the id and the time.
      const shown = Object.fromEntries(correctable.map(name => [name, of[name]]))
      return call('addMessages', _id, new Date(), shown)
    },
    { done: 'Message approved', failed: 'Error Approving: ' },
  )
  return (
    <>
      <ActionButton
        label={no}
        look="error"
        class="btn-outline"
        disabled={approve.busy}
        ask={asking.text('Reason for rejection!', {
          text: 'Please input reason:',
          label: 'The writer reads it',
          placeholder: 'Write reason',
        })}
        run={reason => refuse(of, reason)}
        done={(_, reason) => ['Rejected!', `You gave reason: ${reason}`]}
        failed="Wrong Data: "
      />
      <Button busy={approve.busy} onClick={approve}>
        {yes}
      </Button>
    </>
  )
}

/**
 * The update comes first and is awaited: if it fails, the error goes to the caller and the writer
 * is not notified of a refusal that did not happen. The error text begins with the reason, so what
 * the approver typed is still readable in it.
 */
async function refuse(of: Message, reason: string) {
  const statusDesc = refusal(reason, user.value?.username, new Date())
  await MessagesTemp.update(of._id, { set: { status: 'Rejected', statusDesc } }, of).catch(error => {
    throw new Error(`${reason} - ${textOf(error)}`)
  })
  // The message is refused, whether or not its writer hears of it now.
  call('rMsgNotify', of._id, reason).catch(() => {})
}

/** What writers do with their own messages. */
const Own = ({ of: { _id, status }, yes }: ActionsProps) => (
  <>
    <ActionButton label={yes} look="ghost" ask={asking.toDelete('', 'Yes')} run={() => MessagesTemp.remove(_id)} />
    {status === 'Rejected' && <SendAgain of={_id} />}
  </>
)

/**
 * Removes `status` and `statusDesc` together. Without the first the message matches `waiting`
 * again, and without the second the old reason no longer stands in its header. `after` lets the
 * edit dialog close itself.
 */
const SendAgain = ({ of, after }: { of: string; after?: () => void }) => (
  <ActionButton
    label={wordsFor.writer().no}
    sends={[of]}
    run={() => MessagesTemp.update(of, { unset: ['status', 'statusDesc'] })}
    after={after}
  />
)

/** What a comment, a notification or a letter consists of. */
function contentOf({ comment, sms }: Message) {
  // Tested first because a comment's record also carries the subject and text of its parent
  // message, which must not be offered for change here.
  if (comment) return ['comment'] as const
  return sms ? (['sms'] as const) : (['targetDate', 'msgSubject', 'message'] as const)
}

function Edit({ of, onClose }: { of: Message; onClose: () => void }) {
  // Looked up at each render, so the dialog follows the cached record. Once the record is gone,
  // the message as it was when Edit was pressed fills the form and `closed` explains why. A
  // rejected one is still found, and then the button to send it again appears.
  const waits = MessagesTemp.findOne(of._id)
  const isRejected = waits?.status === 'Rejected'
  return (
    <FormDialog
      onClose={onClose}
      title="Edit Message"
      wide
      stays
      schema={Schemasmsgform}
      fields={contentOf(of)}
      looks={{
        msgSubject: { label: 'Subject' },
        sms: { label: 'Text' },
        comment: { label: 'Comment', input: 'lines' },
      }}
      record={waits ?? of}
      closed={waits ? undefined : 'Somebody else has approved, refused or deleted this message.'}
      save={(change, { _id }) => MessagesTemp.update(_id, change)}
      done={['success', 'Message updated']}
      beside={
        <>
          {isRejected && <SendAgain of={of._id} after={onClose} />}
          <CloseButton />
        </>
      }
      failed="Some problem with Data entered or System "
    >
      <p class="text-base-content/70">
        You can only edit/modify Subject and Content. For changing attachments you will need to recreate the message.
      </p>
      {isRejected && <p>It is rejected: once it is changed, send it for reapproval.</p>}
    </FormDialog>
  )
}
