import { MessageCircleQuestionMark } from 'lucide-preact'
import { record, required, text } from '../../contract/fields.ts'
import { Query } from '../../contract/website/query.ts'
import { call } from '../core/service/connection.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card, Page } from '../kit/Page.tsx'

/** Here the sender has to say who is to get the answer. */
const query = record({
  ...Query.entries,
  name: required(text('Name')),
  mobileNo: required(text('Mobile No', { input: 'tel' })),
  mailID: required(text('Email Id', { input: 'email' })),
})

const ticked = { check: true }

interface Props {
  /** The school that it is about: its office gets a copy. */
  schoolId?: string
  /** Of the box for the message. */
  rows: number
}

/** A question to the support team, from anybody. */
export function QueryPanel({ schoolId, rows }: Props) {
  return (
    <Page title="Query - Contact Us" icon={MessageCircleQuestionMark}>
      <Card>
        <RecordForm
          schema={query}
          fields={['name', 'address', 'mobileNo', 'mailID', 'message', 'check']}
          start={ticked}
          looks={{ message: { rows } }}
          stamp={{ schoolId }}
          save={sent => call('sendEmailQuery', sent)}
          submit="Send"
          done={['Sent.', 'Thank you for contacting us. We will get back to you as soon as possible!']}
          failed="Some problem with Data entered or System "
        />
      </Card>
    </Page>
  )
}
