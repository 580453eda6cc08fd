/*
 * Renders one MessageForm for a note to the class held in `state.class`. The `msgType` prop goes
 * into `about` and, through `also`, into the message itself together with `msgFor: 'Class'`, so
 * the form asks for neither. The writer is put together at render from the acting role, the
 * signature and the school; `acting` and `state.school` must be set by then.
 */
import { dateOf } from '../../contract/days.ts'
import { acting, signature } from '../core/person/acting.ts'
import { state } from '../core/person/state.ts'
import { formatcls } from '../core/school/helpers.ts'
import { Page } from '../kit/Page.tsx'
import type { Field } from './compose.ts'
import { MessageForm } from './MessageForm.tsx'
import { recipientsFor } from './recipients.ts'

/**
 * One list serves both kinds, so 'TodayInClass' is asked for a `targetDate` here, which
 * `fieldsFor` in compose.ts leaves out for that kind.
 */
const fields: Field[] = ['targetDate', 'msgSubject', 'stdTeachMsg', 'message', 'attachURL', 'msgComment']

interface Props {
  title: string
  msgType: 'HomeWork' | 'TodayInClass'
}

/** A quick note to the class in context: its homework, or what it did today. */
export const MsgFormNotifyOth = ({ title, msgType }: Props) => (
  <Page title={title} about={formatcls(state.class)}>
    <MessageForm
      about={[state.class, msgType]}
      fields={fields}
      recipients={recipientsFor('Class')}
      writer={{ acting: acting.value!, from: signature.value ?? '', school: state.school!, classId: state.class }}
      start={day => ({ targetDate: dateOf(day), msgComment: true })}
      also={() => ({ msgFor: 'Class', msgType })}
      looks={{
        msgSubject: { label: 'Subject', placeholder: 'Type Subject...' },
        message: { label: 'Message', placeholder: 'Please type your note here..', height: 240 },
        attachURL: { label: 'Attach Files' },
        msgComment: { label: 'Comments Allowed', input: 'yesno' },
      }}
    />
  </Page>
)
