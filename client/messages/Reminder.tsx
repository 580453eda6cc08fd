/*
 * Offers a dialog that turns a message into a personal reminder, sent with `addNoti`. `startOf`
 * derives the first values from the message, the form adds the school, the device and the message
 * id, and `reminderProblem` can refuse the result. Below the fields, Earlier lists the reminders
 * already in the Notifications cache and lets each be dismissed.
 */
import { useSignal } from '@preact/signals'
import { momentOn } from '../../contract/days.ts'
import { plainText } from '../../contract/markup.ts'
import { type Message, NotifySchema, reminderProblem } from '../../contract/messages/message.ts'
import { inPhone } from '../core/device/index.ts'
import { state } from '../core/person/state.ts'
import { ldatet } from '../core/school/helpers.ts'
import { Notifications } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { DeleteButton } from '../kit/ActionButton.tsx'
import { FormDialog } from '../kit/form/FormDialog.tsx'

const hint =
  'Upcoming events will show this reminder, system will start sending reminder 2 days before this date, mobile will show the notification at the date and time mentioned'
/**
 * Chosen once, when the module loads, from whether the app runs in the phone.
 */
const done = inPhone
  ? 'Reminder added as a notification on mobile phone.'
  : 'Reminder added as a notification on system. It will be added as a notification for mobile when you next use your mobile'

/** What a reminder of a message begins with. Without a day that is still to come, its maker says when. */
function startOf({ msgType = '', msgSubject, sms, message = '', targetDate }: Message) {
  // These two kinds keep their text in `sms`, so it serves as title and message alike, and no date
  // is proposed.
  if (['SMS', 'Notification'].includes(msgType)) return { title: sms, message: sms }
  // Eight in the morning of the target day. For a message dated today and opened at 09:00 that
  // moment has passed, so `dt` stays undefined; one dated tomorrow starts with tomorrow at 08:00.
  const dt = targetDate && momentOn(targetDate, '08:00')
  return { title: msgSubject, message: plainText(message), dt: dt && dt > new Date() ? dt : undefined }
}

/** Makes a message into a reminder of one's own. */
export default function Reminder({ of: message, onClose }: { of: Message; onClose: () => void }) {
  // The signal keeps the values of the first render, so a later render does not hand the form a
  // new start object while somebody is typing.
  const start = useSignal(startOf(message)).value
  return (
    <FormDialog
      title="Set Notification"
      onClose={onClose}
      schema={NotifySchema}
      start={start}
      looks={{ dt: { label: 'Reminder Date', hint } }}
      stamp={{ schoolId: state.school, mobile: inPhone, msgid: message._id }}
      refuse={reminderProblem}
      save={reminder => call('addNoti', reminder)}
      submit="Set Reminder"
      done={['success', done]}
    >
      <Earlier />
    </FormDialog>
  )
}

/** Those that somebody has set and that are still to come: one that was set for the wrong day can go. */
function Earlier() {
  const own = Notifications.find({ courier: 'inAppMsgR', read: false, 'data.post.from': 'You' })
  // A post without a `tdate` gives NaN, which is never greater than now, so it is left out.
  // Deleting below only sets `read`, and that is enough to drop the entry from the query above.
  const toCome = own.filter(({ data }) => Number(data.post?.tdate) > Date.now())
  if (!toCome.length) return null
  return (
    <section class="text-sm">
      <h3 class="font-medium">Your reminders</h3>
      <ul>
        {toCome.map(({ _id, data: { post } }) => (
          <li key={_id} class="flex items-center gap-2">
            <span class="wrap-anywhere grow">{`${ldatet(post!.tdate)}: ${post!.sub}`}</span>
            <DeleteButton
              bare
              label={`Delete reminder ${post!.sub}`}
              warning="You will not be reminded."
              run={() => Notifications.update(_id, { set: { read: true } })}
              done="The reminder is gone."
              toast
            />
          </li>
        ))}
      </ul>
    </section>
  )
}
