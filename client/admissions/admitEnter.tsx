/*
 * Puts together the page on which a family starts an application: the school's own terms, fixed
 * instructions, the submit-by notice and the first stage of the form. It depends on the school,
 * its options and an answer on whether admissions are open. A closed answer wins over everything
 * else; after that both school and options must be there before the form receives them.
 */
import { GraduationCap } from 'lucide-preact'
import { school } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { useAnswer } from '../core/service/answers.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { Html } from '../kit/Html.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Missing } from '../kit/states.tsx'
import { AdmissionStage1 } from './AdmissionStage1.tsx'
import { optionsOf } from './application.ts'
import { Closed, SubmitBy } from './Parts.tsx'

/**
 * Each text also serves as the key of its list item, so no two may be the same.
 */
const instructions = [
  'You need a valid email id and a valid contact number for filling up the form. All the communications will be sent to the email id. The email id will also help in retrieving your saved/submitted application, and to check the status of the application anytime.',
  'Please use easy to remember password but a strong password.',
  'On Saving the form an Application number will be generated keep, note it down as you can use it along with your password to retrieve the application form as well.',
  'You can save the form and comeback to it anytime. Once the form is completed in all respect, you can submit it. Once the form is submitted the details entered cannot be changed. ',
]

/** Where a family applies: the school's terms, how it goes, and the form. */
export default function AdmitEnter() {
  // All hooks come before the first return, because Preact matches them by the order of their
  // calls. The list is passed on to Missing, which stands in while the school or its options are
  // absent.
  const needed = [useSubscription('sklweb', state.school), useSubscription('schoolAdmitOpts', state.school)]
  const admissions = useAnswer('chkAdmOpt', state.school)
  const [appliedTo, options] = [school(), optionsOf(state.school)]
  // Until the answer arrives its value is undefined and the page goes on, so Closed doesn't flash
  // up first. Only an answer that has come and isn't open closes the page.
  if (admissions.value && !admissions.value.open) return <Closed />
  // Past this check both appliedTo and options are known to exist, which the title and
  // AdmissionStage1 rely on.
  if (!state.school || !appliedTo || !options)
    return (
      <Missing of={needed}>
        Please begin at the admission page of your school.{' '}
        <a class="link link-primary" href="/">
          Go to the start
        </a>
      </Missing>
    )
  return (
    <Page title={appliedTo.schoolName} icon={GraduationCap} about="Admission Application">
      <div class="card-box grid gap-4 empty:hidden">
        {[options.admitTerms, options.admitTermsEligibility].map((text, row) => text && <Html key={row} of={text} />)}
      </div>
      <Card title="Admission Application Form">
        <p class="mb-2 text-sm">Please note the following before you start filling up the form</p>
        <ul class="not-last:mb-3 grid list-disc gap-1.5 pl-5 text-base-content/80 text-sm">
          {instructions.map(point => (
            <li key={point}>{point}</li>
          ))}
        </ul>
        <SubmitBy of={options} />
      </Card>
      <Card>
        <AdmissionStage1 school={appliedTo} options={options} />
      </Card>
    </Page>
  )
}
