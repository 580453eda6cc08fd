import { dateOf, today } from '../../contract/days.ts'
import { state } from '../core/person/state.ts'
import type { Field } from './compose.ts'
import { MessageForm } from './MessageForm.tsx'
import { recipientsFor } from './recipients.ts'

const kinds: Record<string, string> = { HW: 'HomeWork', CW: 'TodayInClass' }
const fields: Field[] = ['targetDate', 'msgSubject', 'stdTeachMsg', 'message', 'attachURL', 'msgComment']

/** A quick note to the class in context: its homework, or what it did today. */
export function MsgFormNotifyOth() {
  const msgType = kinds[state.typeOfMsg ?? '']
  if (!msgType) return null
  return (
    <MessageForm
      about={[state.class, msgType]}
      fields={fields}
      recipients={recipientsFor('Class')}
      writer={{ acting: state.role!, from: state.rolep ?? '', school: state.school!, classId: state.class }}
      start={{ targetDate: dateOf(today()), msgComment: true }}
      also={() => ({ msgFor: 'Class', msgType })}
      looks={{
        msgSubject: { label: 'Subject', placeholder: 'Type Subject...' },
        message: { label: 'Message', placeholder: 'Please type your note here..', height: 240 },
        attachURL: { label: 'Attach Files' },
        msgComment: { label: 'Comments Allowed', input: 'yesno' },
      }}
    />
  )
}
