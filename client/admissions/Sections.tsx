/*
 * Lays out an application for reading, in sections that depend on the school's options. `Sections`
 * decides what is shown and which form a section's button opens; the functions below turn the
 * application into label and value lines for `Details`. Editing isn't done here: a button passes a
 * form's name to `open`, which comes from the surrounding screen.
 */
import { Pencil } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Application } from '../../contract/admissions/application.ts'
import { isDraft } from '../../contract/admissions/stages.ts'
import { formatDay } from '../../contract/days.ts'
import { formatAmount } from '../../contract/money.ts'
import { Button } from '../kit/Button.tsx'
import { Details, type Line, Texts } from '../kit/Details.tsx'
import { Html } from '../kit/Html.tsx'
import type { FormName } from './ApplicationForms.tsx'
import { optionsOf } from './application.ts'
import type { Reading } from './StagePanel.tsx'

/**
 * What the family has answered, as far as the school asks it. While it is a draft, each section leads to its form; later the
 * office can still correct where the school's mails go.
 */
export function Sections({ of, party, open }: Reading) {
  // May be missing: the optional sections then stay hidden, and `!!` turns the missing switches
  // for religion and income into false.
  const options = optionsOf(of.schoolId)
  // Gives a click handler for a draft and undefined otherwise; `Section` draws its button only
  // when it gets a handler.
  const edit = (form: FormName) => (isDraft(of) ? () => open(form) : undefined)
  // The student section falls back in two steps: a draft opens the `student` form, a later
  // application opens `contact` for the office, and anybody else gets no button. The hostel
  // section has no button of its own, because its fields belong to the `transport` form.
  return (
    <>
      <Section
        title="Student Details"
        edit={edit('student') ?? (party === 'office' ? () => open('contact') : undefined)}
      >
        <Details of={schooling(of)} />
        <Texts
          of={[
            [
              'Student Accomplishment - Prizes, Awards in Academics, Sports, etc',
              of.studAccomp && <Html of={of.studAccomp} />,
            ],
            ['Groups/Interests/Clubs/Society Student was part of', of.studGroup && <Html of={of.studGroup} />],
          ]}
        />
        <Details of={background(of, !!options?.religionDetailsOpt)} />
      </Section>
      {options?.medicalDetailsOpt && (
        <Section title="Medical's Details" edit={edit('medical')}>
          <Details of={health(of)} />
        </Section>
      )}
      {options?.transportDetailsOpt && (
        <Section title="Transport Details" edit={edit('transport')}>
          <Details of={transport(of)} />
        </Section>
      )}
      {options?.hostelDetailsOpt && (
        <Section title="Hostel">
          <Details of={[['Hostel service required :', of.hostelCheck]]} />
        </Section>
      )}
      <Section title="Parent/Guardian Details" edit={edit('parents')}>
        <div class="grid @xl:grid-cols-2 gap-5">
          <Parent of={of} who="father" income={!!options?.salaryDetailsOpt} />
          <Parent of={of} who="mother" income={!!options?.salaryDetailsOpt} />
        </div>
      </Section>
    </>
  )
}

const Section = ({ title, edit, children }: { title: string; edit?: () => void; children: ComponentChildren }) => (
  <section class="card-box @container grid gap-3">
    <header class="flex items-center justify-between gap-2">
      <h2 class="font-semibold">{title}</h2>
      {edit && (
        <Button look="soft" aria-label={`Edit ${title}`} onClick={edit}>
          <Pencil size={16} /> Edit
        </Button>
      )}
    </header>
    {children}
  </section>
)

/**
 * Returns a list to be spread into the lines. Only the exact answer 'Yes' passes the lines on;
 * 'No' or no answer gives an empty list, which leaves no gap behind.
 */
const ifYes = (answer: string | undefined, ...lines: Line[]) => (answer === 'Yes' ? lines : [])

/**
 * With `previous` at 'Yes' the school and class lines appear and the next entry is false; with
 * 'No' or no answer it is the other way round, and 'Not entered' is shown. The result can thus
 * contain false, as its type says.
 */
const schooling = (of: Application): (Line | false)[] => [
  ['Application ID :', of.applicationID],
  ["Student's First Name :", of.studentFirstName],
  ["Student's Last Name :", of.studentLastName],
  ['Application for Class :', of.applicationForClass],
  ['Date of Birth :', formatDay(of.dateOfBirth)],
  ['Age :', of.age],
  ['Gender :', of.gender],
  ['Nationality :', of.nationality],
  ['Number of Members in family :', of.familyMembers],
  ...ifYes(of.previous, ['Previous School :', of.previousSchool], ['Previous Class :', of.previousClass]),
  of.previous !== 'Yes' && ['Previous School Details:', 'Not entered'],
  ['Reason for applying here:', of.previousReason],
  ['Has your child ever received a double promotion(skipped a class):', of.studDouble],
  ['Any sibling studying in school:', of.studSibling],
  ...ifYes(of.studSibling, ['Sibling details:', of.studSiblingDetails]),
]

/**
 * One switch covers both religion and caste. When it is off, two entries are false and the other
 * lines keep their order.
 */
const background = (of: Application, religion: boolean): (Line | false)[] => [
  ['Address :', of.address],
  ['PINcode :', of.pincode],
  ['Contact Number :', of.contactNumber],
  ['Contact Email :', of.contactEmail],
  religion && ['Religion :', of.religion],
  religion && ['Caste :', of.cast],
  ['Place of Birth :', of.placeOfBirth],
]

/**
 * The question itself is listed whatever the answer, its details only after a 'Yes'. A description
 * that is still stored beside a 'No' therefore isn't shown. Nothing here yields false, so the type
 * is plain `Line[]`.
 */
const health = (of: Application): Line[] => [
  ["Student's Height :", of.studentHeight],
  ["Student's Weight :", of.studentWeight],
  ['Blood Group :', of.bloodGroup],
  ['Is the ward suffering from any Health Issues? :', of.healthIssuesCheck],
  ...ifYes(of.healthIssuesCheck, ['Health issue Info :', of.healthIssues]),
  ['Does the child has special needs :', of.learningDisabilityCheck],
  ...ifYes(of.learningDisabilityCheck, ['Special Needs Info :', of.learningDisability]),
  ['Is the ward allergic to something? :', of.allergiesCheck],
  ...ifYes(of.allergiesCheck, ['Allergy/Allergies Description :', of.allergiesDescription]),
]

/**
 * One line for 'No' or no answer, four lines for 'Yes'.
 */
const transport = (of: Application): Line[] => [
  ['Transport service required :', of.transportCheck],
  ...ifYes(
    of.transportCheck,
    ['Transport Area :', of.transportArea],
    ['Transport PickUp Point :', of.transportPickUpPoint],
    ['Transport LandMark :', of.transportLandMark],
  ),
]

/**
 * Field names are put together from `who`: 'father' reads `fatherName`, `fatherPhoneNumber` and so
 * on. As `who` is one of two literals, the compiler can check the built keys, so both parents need
 * the same set of fields, down to the unusual capital in `OfficeTelephoneNumBer`. The income is
 * formatted only when `income` is true.
 */
function Parent({ of, who, income }: { of: Application; who: 'father' | 'mother'; income: boolean }) {
  const whose = who === 'father' ? "Father's" : "Mother's"
  return (
    <div>
      <h3 class="mb-2 font-semibold text-sm">{whose} Details</h3>
      <Details
        of={[
          [`${whose} Name :`, of[`${who}Name`]],
          [`${whose} Phone Number :`, of[`${who}PhoneNumber`]],
          [`${whose} Email :`, of[`${who}Email`]],
          [`${whose} Occupation :`, of[`${who}Occupation`]],
          income && [`${whose} Annual Income :`, formatAmount(of[`${who}AnnualIncome`])],
          [`${whose} Qualification :`, of[`${who}Qualification`]],
          [`${whose} Designation :`, of[`${who}Designation`]],
          [`${whose} Organisation and address :`, of[`${who}OrgNameAndAddress`]],
          [`${whose} Office Phone number :`, of[`${who}OfficeTelephoneNumBer`]],
        ]}
      />
    </div>
  )
}
