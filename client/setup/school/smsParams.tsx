/*
 * Shows how the school's normal and voice messages go out through a provider, and lets the office
 * change that. One getSMS answer feeds both Gateway cards, and each save in them asks for the
 * answer again through onSaved. Template ids take another way: Templates opens a subscription of
 * its own and reads its rows from the SchoolInt cache.
 */
import { MessageSquareText, Plus } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { type GatewayTold, maskedRequest, SchlSmsGateway, SchlSmsTemplate } from '../../../contract/setup/sms.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { SchoolInt } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived, Shown } from '../../kit/states.tsx'
import { Named } from '../../kit/whose.tsx'

const explanation = [
  "API's offered by SMS/VoiceSMS providers come in two formats. Type 1 - where the phone numbers come before the message text. Type 2 - where the phone numbers come after the message text.",
  'In doubt, please call the support the desk to input the parameters correctly. And please test.',
  'The data entered here has the SenderId for the school along with their credentials to access the SMS gateway API to send SMS messages.',
  'You can setup APIs for Normal and Voice SMS using this panel.',
]

/**
 * Stands in both for a gateway without a request and for an empty list of templates.
 */
const nothing = <p class="text-base-content/70">Nothing defined yet</p>

/** How the school's providers of short and voice messages are called. */
export default function SmsParams() {
  // Both gateways come in this one answer, so a save in either card renews the two together.
  const setUp = useAnswer('getSMS', state.school)
  return (
    <Page title="SMS API Setup" icon={MessageSquareText}>
      <div class="grid gap-2 text-base-content/70 text-sm">
        {explanation.map(text => (
          <p key={text}>{text}</p>
        ))}
      </div>
      <Shown of={{ ...setUp, error: setUp.error && `Error fetching data: ${setUp.error}` }}>
        {({ sms, voiceSMS }) => (
          <>
            <Gateway title="SMS Configuration" code="SMS" of={sms} onSaved={setUp.again} />
            <Gateway title="Voice SMS Configuration" code="VoiceSMS" of={voiceSMS} onSaved={setUp.again} />
            <p class="text-base-content/70 text-sm italic">Note: content in bold is substituted by the program</p>
          </>
        )}
      </Shown>
      <Templates />
    </Page>
  )
}

interface GatewayProps {
  title: string
  /**
   * Goes into the dialog's words and into the start values, which ties what is saved to its kind
   * of message.
   */
  code: SchlSmsGateway['code']
  of: GatewayTold
  /**
   * Runs after a save whether it succeeded or failed, since it hangs on finally.
   */
  onSaved: () => void
}

/**
 * The button's label follows of.found: "Change SMS configuration" if there is one, "Add SMS
 * configuration" if not. The line above it goes by the request instead.
 */
function Gateway({ title, code, of, onSaved }: GatewayProps) {
  // The code and schoolId come after the spread, so they replace whatever the answer holds there.
  // The memo keeps the same object until `of` changes, so a mere redraw doesn't hand the form a
  // new start.
  const start = useMemo(() => ({ ...of, code, schoolId: state.school }), [of])
  // The bold samples stand for the numbers and the text that the program puts in when it sends. If
  // no request comes back, the card says that nothing is defined.
  const request = maskedRequest(of, <b>99999;9999;</b>, <b>message</b>)
  return (
    <Card title={title}>
      <div class="grid justify-items-start gap-3">
        {request ? <p class="wrap-anywhere font-mono text-sm">{request}</p> : nothing}
        <FormButton
          label={`${of.found ? 'Change' : 'Add'} ${code} configuration`}
          look="soft"
          title={`Update Configuration for ${code}`}
          schema={SchlSmsGateway}
          start={start}
          submit="Update"
          stays
          save={(gateway, _, was) => call('setSMSConfig', gateway, was).finally(onSaved)}
        />
      </div>
    </Card>
  )
}

function Templates() {
  // Handed to Arrived, which wraps the list. The button for adding stands outside it and is there
  // in any case.
  const asked = useSubscription('getsmstemplate')
  // Only rows of this school with the code "SMSTemplate" count; whatever else the cache holds for
  // the school is passed over.
  const templates = SchoolInt.find({ schoolId: state.school }).filter(each => each.code === 'SMSTemplate')
  // Finds the id now listed for a template code, or undefined if there is none. The save sends it
  // along as the former value, so entering a known code with a new id tells the server which id
  // was there before.
  const idOf = (code: string) => templates.find(each => each.templateCode === code)?.templateId
  return (
    <Card title="SMS Template ID Definition">
      <Arrived of={asked}>
        {!templates.length && nothing}
        <ul class="divide-y divide-base-300 text-sm empty:hidden">
          {templates.map(({ _id, templateCode, templateId }) => (
            <Named as="li" key={_id} name={templateCode} class="flex items-center gap-2 py-1">
              <p class="wrap-anywhere grid grow sm:grid-cols-2">
                <span>
                  Template Code: <b>{templateCode}</b>
                </span>
                <span>Template Id: {templateId}</span>
              </p>
              <DeleteButton run={() => call('setSMSTemplateDel', _id)} done="Template has been deleted." />
            </Named>
          ))}
        </ul>
      </Arrived>
      <FormButton
        label="Add SMS Template Id"
        icon={Plus}
        look="soft"
        class="mt-3"
        title="Define SMS Template Ids "
        schema={SchlSmsTemplate}
        stamp={{ schoolId: state.school }}
        stays
        save={template => call('setSMSTemplate', template, { templateId: idOf(template.templateCode) })}
      >
        Note only certain templates are defined, if more are needed contact support
      </FormButton>
    </Card>
  )
}
