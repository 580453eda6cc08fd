/*
 * Takes a new admission application from a family and stores it as a first stage. The school's
 * options decide which questions and classes are offered, and the entries live in one draft that
 * the form and the leaving check share. On saving, `apply` sends the application, shows its number
 * and returns its address, which waits in a ref until the form's `after` goes there.
 */
import { useEffect, useRef } from 'preact/hooks'
import { beginning, NewApplication, sections } from '../../contract/admissions/application.ts'
import { today } from '../../contract/days.ts'
import type { School } from '../../contract/setup/school.ts'
import { classesOpenIn, type SchoolOpt } from '../../contract/setup/switches.ts'
import { go } from '../core/navigation/router.ts'
import { call } from '../core/service/connection.ts'
import { ask } from '../core/work/notices.ts'
import { mayDiscard } from '../kit/discarding.ts'
import { type Draft, useDraft, type Values } from '../kit/form/draft.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { addressOf, asked } from './application.ts'

/**
 * A heading leads to its fields, and a switched-off option puts a falsy value in place of the
 * list. Both parents' lists are cut at the same place: items 0 to 3 go under the personal heading,
 * the rest under the professional one. The order in `sections` therefore matters: a field inserted
 * at the front would push the fourth one into the next group.
 */
const fieldsFor = (options: SchoolOpt) =>
  asked<keyof NewApplication>(options, {
    'Application Access details': ['contactEmail', 'formPass', 'contactNumber'],
    'Applying for': ['applicationForClass'],
    'Student Details': [
      'studentFirstName',
      'studentLastName',
      'dateOfBirth',
      'placeOfBirth',
      'gender',
      'nationality',
      'address',
      'pincode',
      'familyMembers',
      'religion',
      'cast',
      'previous',
      'previousSchool',
      'previousClass',
      'previousReason',
      'studDouble',
      'studAccomp',
      'studGroup',
      'studSibling',
      'studSiblingDetails',
    ],
    'Medical Details': options.medicalDetailsOpt && sections.medical,
    'Parent Details': sections.father.slice(0, 4),
    "Father's Professional Details": sections.father.slice(4),
    "Mother's Details": sections.mother.slice(0, 4),
    "Mother's Professional Details": sections.mother.slice(4),
    'Transport Details': options.transportDetailsOpt && sections.transport,
    'Hostel Details': sections.hostel,
    Consent: ['agreetnc'],
  })

/**
 * The keys have to equal the headings in `fieldsFor`, or a lead has no group to belong to.
 */
const leads = {
  'Application Access details': (
    <p class="text-base-content/70 text-sm">
      Please fill this carefully as it will help you to retrieve the application
    </p>
  ),
  'Parent Details': <p class="font-semibold">Father's Details</p>,
}

/**
 * Gives `{ gender: { input: 'radio' }, previous: { input: 'radio' }, … }`. `Object.fromEntries`
 * types the keys as plain strings, so the compiler won't notice a misspelt field here.
 */
const radioButtons = Object.fromEntries(
  [
    'gender',
    'previous',
    'studDouble',
    'studSibling',
    'transportCheck',
    'hostelCheck',
    'healthIssuesCheck',
    'learningDisabilityCheck',
    'allergiesCheck',
  ].map(field => [field, { input: 'radio' } as const]),
)

/** Answers where the application can be found from now on. */
async function apply(application: NewApplication) {
  // If the call rejects, no number is shown and no address returned. The dialog isn't awaited, so
  // the form can lead on while the note is still open.
  const { appid, id, email } = await call('stage1Insert', application)
  void ask({
    title: 'Please keep a note of this',
    text: (
      <>
        Application No: <b>{appid}</b>
        {email && (
          <>
            <br />
            Email: <b>{email}</b>
          </>
        )}
      </>
    ),
    confirm: 'OK',
    firm: true,
  })
  return addressOf(appid, id)
}

/**
 * Applicants sit at other people's computers. Who leaves the form is asked, and then nothing of it waits for the next one.
 */
function useDiscarding(draft: Draft) {
  // The work is in the cleanup, which runs when the form unmounts or gets another draft.
  useEffect(() => {
    // Noted while the form is still on screen: by the time `leave` runs, `location` may already be
    // that of the next page. Whoever declines to discard is sent back here with the draft
    // untouched.
    const form = location.pathname + location.search
    const leave = async () => {
      // Read after the timeout, when a successful save has already emptied the draft, so neither
      // saving nor an untouched form raises the question. `peek` reads without subscribing.
      if (!Object.keys(draft.entered.peek()).length) return
      if (await mayDiscard()) draft.reset()
      else go(form)
    }
    // Saving leads on as well, and empties the form in the same moment.
    return () => void setTimeout(leave)
  }, [draft])
}

/** The application form, with the questions that the school asks. It saves a draft. */
export function AdmissionStage1({ school, options }: { school: School; options: SchoolOpt }) {
  const draft = useDraft()
  // A ref is enough, as nothing on screen depends on it: `save` writes it and `after` reads it.
  const address = useRef('')
  useDiscarding(draft)
  // This comes before the check, which says what is missing.
  const stamp = ({ applicationForClass = '', dateOfBirth }: Values) =>
    beginning(school._id, school.currYear ?? '', {
      applicationForClass: String(applicationForClass),
      dateOfBirth: String(dateOfBirth || today()),
    })
  // `stamp` has to cope with an unfinished form: with nothing entered, `beginning` gets an empty
  // class and today's date. The `||` also replaces an emptied date, which a default value would
  // let through. The note about the terms goes away as soon as `agreetnc` is truthy.
  return (
    <RecordForm
      schema={NewApplication}
      about={[school._id]}
      draft={draft}
      leads={leads}
      stamp={stamp}
      fields={fieldsFor(options)}
      looks={{ ...radioButtons, applicationForClass: { choices: classesOpenIn(options) } }}
      notYet={
        !draft.values.agreetnc && (
          <p class="text-base-content/70 text-sm">
            Note: Please Agree to the terms and conditions and then try submitting Application
          </p>
        )
      }
      reset="Reset"
      save={async application => {
        // Has to be set before `after` runs, which reads the ref at that moment and not at render
        // time.
        address.current = await apply(application)
      }}
      after={() => go(address.current)}
      done="Please make sure you update the status to Final for submission of the application. You can edit now or later."
    />
  )
}
