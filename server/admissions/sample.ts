/*
 * Fills a store with made-up applications that have got to different points of the admission
 * process. Each row of a table gives a child, a class and the steps taken; the row and its
 * position become a full set of answers, which enter through the same draft function as real ones.
 * The steps then run one by one through the shared stage logic, each after the office's entries
 * for it are stored. Positions also set the dates and numbers, so moving a row changes its data.
 */
import type { Application } from '../../contract/admissions/application.ts'
import { Applications } from '../../contract/admissions/kinds.ts'
import { type StepName, stageSteps } from '../../contract/admissions/stages.ts'
import type { Sample } from '../sample/sample.ts'
import { addDraft } from './applications.ts'
import { advance } from './stages.ts'

/**
 * The order matters, since a row's history is cut from the front of this list. Steps that leave
 * the road, such as a rejection, are added by the row.
 */
const road: StepName[] = [
  'submit',
  'select',
  'schedule',
  'beginInterview',
  'endInterview',
  'selectStudent',
  'verify',
  'acceptPayment',
  'admit',
]
/**
 * Includes the named step itself: upTo('submit', 'rejectApplication') gives submit, then
 * rejectApplication. A last step that is not on the road would give index -1 and so an empty
 * start, leaving just the extra steps.
 */
const upTo = (last: StepName, ...then: StepName[]) => [...road.slice(0, road.indexOf(last) + 1), ...then]

/** The child, the parents, the class, the steps taken, and the reason for the last where it needs one. */
type Row = [child: string, gender: Application['gender'], parents: string, cls: number, steps: StepName[], why?: string]

const applicants: Row[] = [
  ['Advika Kulkarni', 'Female', 'Nitin Shruti', 1, upTo('admit')],
  ['Tara Fernandes', 'Female', 'Joel Maria', 1, upTo('acceptPayment')],
  ['Mahika Sethi', 'Female', 'Varun Neha', 2, upTo('selectStudent', 'withdrawUnpaid'), 'We are moving to Chennai.'],
  ['Daksh Bhandari', 'Male', 'Sameer Ritu', 1, upTo('selectStudent')],
  ['Neil Dsouza', 'Male', 'Ryan Anita', 9, upTo('submit', 'rejectApplication'), 'Class 9 has no free seat this year.'],
  ['Kavya Hegde', 'Female', 'Ganesh Suma', 6, upTo('beginInterview')],
  ['Ojas Gokhale', 'Male', 'Amol Gauri', 1, upTo('schedule')],
  ['Atharv Mishra', 'Male', 'Alok Swati', 1, upTo('select')],
  ['Vedant Saxena', 'Male', 'Gaurav Pallavi', 2, upTo('submit')],
  ['Ira Banerjee', 'Female', 'Sourav Mitali', 1, upTo('submit')],
  ['Anvi Shetty', 'Female', 'Prakash Deepa', 1, []],
]

/**
 * Both names in a row must be exactly two words, as further ones are dropped; the parents take the
 * child's family name. The birth date moves with the class and the position: class 1 in the first
 * row gives -365 * 5 - 200 = -2025 days. The area is picked once, so that address and transport
 * agree.
 */
function answersOf({ day, pick }: Sample, [child, gender, parents, cls]: Row, index: number) {
  const [studentFirstName, family] = child.split(' ') as [string, string]
  const [father, mother] = parents.split(' ')
  const area = pick(['Lake Road', 'Market Street', 'Temple Lane', 'Station Road'])
  return {
    schoolId: 'GRN',
    applicationForClass: String(cls),
    studentFirstName,
    studentLastName: family,
    gender,
    dateOfBirth: day(-365 * (cls + 4) - 200 - index * 7),
    placeOfBirth: 'Pune',
    nationality: 'Indian',
    address: `${12 + index * 3} ${area}`,
    pincode: '411001',
    familyMembers: '4',
    agreetnc: true,
    contactEmail: `${family.toLowerCase()}@applicant.example`,
    contactNumber: String(9000071000 + index),
    ...(cls > 1
      ? ({ previous: 'Yes', previousSchool: 'Riverside Public School', previousClass: String(cls - 1) } as const)
      : ({ previous: 'No' } as const)),
    previousReason: pick(['It is close to our home', 'Friends speak well of it', 'Its music and sports']),
    studAccomp: `<p>${pick(['First prize in drawing', 'Swims for the district', 'Plays the keyboard'])}</p>`,
    ...({ studDouble: 'No', studSibling: 'No', healthIssuesCheck: 'No', learningDisabilityCheck: 'No' } as const),
    ...({ allergiesCheck: 'No', hostelCheck: 'No', transportCheck: 'Yes', transportArea: area } as const),
    studentHeight: String(104 + cls * 6),
    studentWeight: String(15 + cls * 3),
    bloodGroup: pick(['A+', 'B+', 'O+']),
    fatherName: `${father} ${family}`,
    fatherPhoneNumber: String(9000071000 + index),
    motherName: `${mother} ${family}`,
    motherPhoneNumber: String(9000072000 + index),
    fatherOccupation: pick(['Engineer', 'Shopkeeper', 'Accountant']),
    motherOccupation: pick(['Doctor', 'Architect', 'Lecturer']),
  }
}

/** What the office has entered by the time of a step. */
function enteredFor(
  { at, day }: Sample,
  steps: StepName[],
  index: number,
): Partial<Record<StepName, Partial<Application>>> {
  // Entries for steps the row never takes are returned too, but go unused. An interview that has
  // begun lies at index - 12 days, after the draft's 2 * index - 28 for any index below 16; one
  // still to come is at 3.
  const interviewer = 'Pooja Malhotra'
  return {
    schedule: {
      interviewDateTime: at(steps.includes('beginInterview') ? index - 12 : 3, '10:30'),
      interviewTeacher: interviewer,
      interviewTeacherName: interviewer,
      interviewDocs: 'Birth certificate\nLast report card',
    },
    endInterview: {
      interviewInternalNotes: '<p>Curious and at ease. Reads well for the age.</p>',
      paymentDetails:
        '<p>Please pay the admission fee at the office or by bank transfer, and bring two photographs.</p>',
      paymentAmount: 25_000,
      paymentDateTime: day(10),
    },
    verify: {
      notesForDocs: '<p>The originals were seen.</p>',
      paymentReceiptNo: `ADM-${101 + index}`,
      paymentReceiptNoParent: `Paid by bank transfer, reference ${48_210 + index}`,
      feePaidDateTime: at(-4, '11:30'),
    },
  }
}

/** An application at each stage. */
export default function applications(sample: Sample) {
  // The update comes before the advance, which gets the updated application and so sees what was
  // entered for that step. Steps without entries get an empty update. Each step is taken as the
  // first party listed for it.
  const { store, at, chance } = sample
  for (const [index, row] of applicants.entries()) {
    const [, , , , steps, why] = row
    const { _id } = addDraft(store, answersOf(sample, row, index), at(2 * index - 28, '18:20'), chance)
    const entered = enteredFor(sample, steps, index)
    for (const name of steps) {
      const application = store.update(Applications, _id, { set: entered[name] ?? {} })
      advance(store, application, name, stageSteps[name].by[0]!, why, 'Pooja Malhotra')
    }
  }
}
