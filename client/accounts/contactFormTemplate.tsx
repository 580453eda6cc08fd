/*
 * Shows a contact form and sends what was typed through sendEmailQuery. The four answers travel
 * inside the message text, while the call's own name, address and number fields go out empty. Once
 * the mail is sent, the slide panel closes.
 */
import { Mail } from 'lucide-preact'
import { mailRules } from '../../contract/accounts/user.ts'
import { lines, record, text } from '../../contract/fields.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card, Page } from '../kit/Page.tsx'

const contactForm = record({
  firstName: text('Name', { placeholder: 'First name' }),
  phone: text('Phone number', { placeholder: 'Phone number' }),
  email: text('Email id', { placeholder: 'Your email address', ...mailRules }),
  message: lines('Message', 5),
})

/** How many letters make sense. */
const least = { firstName: 3, email: 4, phone: 6, message: 10 }

/** A question to the school, from anybody. */
export default function ContactFormTemplate() {
  return (
    <Page title="Ask your Query?" icon={Mail}>
      <Card>
        <RecordForm
          schema={contactForm}
          refuse={typed => {
            const short = (Object.keys(least) as (keyof typeof least)[]).find(
              field => (typed[field] ?? '').length < least[field],
            )
            // Puts the message under that one field; when none is short, the undefined from find
            // lets the form go on.
            return short && { [short]: 'All fields are mandatory and are to be filled' }
          }}
          save={({ firstName, email, phone, message }) =>
            call('sendEmailQuery', {
              name: '',
              schoolId: state.school,
              address: '',
              mobileNo: '',
              mailID: '',
              message: `Message from: ${firstName}\rEmail: ${email}\rPhone: ${phone}\rContent:${message}`,
              check: false,
            })
          }
          after={() => slidePanel.closePanel()}
          submit="Send"
          done="Mail sent"
          failed="Some problem with sending Mail. "
        />
      </Card>
    </Page>
  )
}
