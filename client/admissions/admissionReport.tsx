/*
 * Shows the office how many of a school's applications stand at each status and lists them under
 * tabs. One array of panes drives both halves: the summary counts the rows of each pane, and the
 * tabs list those same rows with the pane's own columns. The rows come from a single cached query
 * in AdmissionReport and are filtered by status as needed. The scheduling button in a row only
 * hands an id up through context; the page keeps that id and renders the dialog outside the tabs.
 */
import { useSignal } from '@preact/signals'
import dayjs from 'dayjs'
import { CalendarPlus, ClipboardList, Pencil } from 'lucide-preact'
import { createContext } from 'preact'
import { useContext } from 'preact/hooks'
import { type Application, type Status, studentNameIn } from '../../contract/admissions/application.ts'
import { formatAtSchool, formatDay } from '../../contract/days.ts'
import { state } from '../core/person/state.ts'
import { Admissions } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { IconButton } from '../kit/Button.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Arrived } from '../kit/states.tsx'
import { type Column, Table } from '../kit/Table.tsx'
import { type Tab, Tabs } from '../kit/Tabs.tsx'
import { ApplicationForm } from './ApplicationForms.tsx'
import { ViewLink } from './Parts.tsx'

/**
 * Column sets are plain arrays, so that a longer table can spread a shorter one into itself.
 */
type Columns = Column<Application>[]

const named: Columns = [
  ['Application ID', of => of.applicationID],
  ['Student Name', studentNameIn],
  ['Application For class', of => of.applicationForClass],
]
const child: Columns = [
  ...named,
  ['Date of Birth', of => <span class="whitespace-nowrap">{formatDay(of.dateOfBirth, 'DD-MM-YYYY')}</span>],
  ['Age', of => of.age],
]
const parents: Columns = [
  ["Father's Name", of => of.fatherName],
  ["Father's Contact", of => of.fatherPhoneNumber],
  ["Mother's Name", of => of.motherName],
  ["Mother's Contact", of => of.motherPhoneNumber],
]
/**
 * The previous school counts only when the answer was 'Yes'. Any other answer gives false, so a
 * school name left in the record stays out of the cell.
 */
const usual: Columns = [...child, ['Previous School', of => of.previous === 'Yes' && of.previousSchool], ...parents]
const view: Column<Application> = ['View Detail', of => <ViewLink applicationID={of.applicationID} _id={of._id} />]

/**
 * This list mixes applications of every status, so it puts the stage fields side by side where the
 * other lists show personal details.
 */
const overall: Columns = [
  ...named,
  ['Status', of => <b class="font-semibold">{of.applicationStatus}</b>],
  ['Creating Application', of => of.stageCreateApplication],
  ['Completed Application', of => of.stageCompletedApplication],
  ['Interview', of => of.stageScheduleInterview],
  ['Interview Result', of => of.stageInterview],
  ['Document Verification', of => of.stageDocumentVerification],
  ['Payment', of => of.stagePayment],
  ['Admission', of => of.stageAdmission],
  view,
]

/** A status and its list; then its names in the summary, on its tab and over the list. One that isn't given is the same as the one before. */
type Pane = [status: Status, columns: Columns, counted?: string, tab?: string, heading?: string]

/**
 * Summary rows and tabs both follow this order. Names that are left out fall back in a chain:
 * 'Admitted Successfully' gives one name, so summary, tab and heading all read 'Admission
 * Successful', while 'Interview to be Scheduled' gives none and uses the status for all three. The
 * status selects the rows, so it must equal applicationStatus exactly; an application whose status
 * has no pane would show up under Overall alone.
 */
const panes: Pane[] = [
  [
    'Draft',
    [...usual, ['Contact Email', of => of.contactEmail]],
    'Yet to be submitted (Draft)',
    'Draft',
    'Applications in draft mode which are yet to be submitted by the applicants',
  ],
  ['Submitted', [...usual, view], 'Submitted', 'Submitted', 'Application those are submitted and need to be viewed'],
  ['Interview to be Scheduled', [...usual, ['Schedule Interview', of => <Schedule of={of} />], view]],
  [
    'Scheduled Interview',
    [...usual, ['Scheduled Interview on', of => formatAtSchool(of.interviewDateTime)], view],
    'Interview',
    'Interview Scheduled',
  ],
  [
    'Documents Verification',
    [...usual, ['payment due Date', of => formatDay(of.paymentDateTime)], view],
    'Documents Verification and Payment due',
    'Documents Verification And Payment Due',
    'Documents Verification And Payments Due',
  ],
  [
    'Payments Successful',
    [
      ...child,
      ['Payment Receipt', of => of.paymentReceiptNo],
      ['Paid On', of => of.feePaidDateTime && dayjs(of.feePaidDateTime).format('DD-MMM-YYYY')],
      ...parents,
      view,
    ],
  ],
  ['Admitted Successfully', [...usual, view], 'Admission Successful'],
  [
    'Rejected',
    [...usual, ['Rejection Note', of => of.rejectNote], ['Rejected By', of => of.rejectedBy], view],
    'Applications Rejected',
    'Rejected',
    'Rejected Applications',
  ],
  [
    'Withdrawn',
    [...usual, ['Reason for withdrawing', of => of.withdrawNote], view],
    'Applications Withdrawn',
    'Withdrawn',
    'Applications Withdrawn',
  ],
]

/** Opens the dialog for an application's date. It outlasts the row, which moves to the next tab when it is saved. */
const Scheduling = createContext((_id: string) => {})

/**
 * The icon tells whether a date exists already: a pencil to change it, a calendar to set the first
 * one. Only the id goes through the context, because the dialog is rendered above this row.
 */
function Schedule({ of }: { of: Application }) {
  const schedule = useContext(Scheduling)
  return (
    <div class="flex items-center gap-1">
      <IconButton
        icon={of.interviewDateTime ? Pencil : CalendarPlus}
        label={`Schedule Interview for ${studentNameIn(of)}`}
        class="text-primary"
        onClick={() => schedule(of._id)}
      />
      {formatAtSchool(of.interviewDateTime, 'DD-MMM-YYYY hh:mm:a')}
    </div>
  )
}

/**
 * Rows are keyed by _id and not by position, so a row keeps its identity when others leave the
 * list.
 */
const list = (heading: string, columns: Columns, rows: Application[]) => (
  <Card title={heading}>
    <Table columns={columns} rows={rows} keyOf={of => of._id} empty="No Data" />
  </Card>
)

/** How many applications stand where, and which. */
export default function AdmissionReport() {
  const subscription = useSubscription('admissionStuentRecord', state.school)
  // Sorting by status first groups the Overall list. Filtering keeps the order, so within a pane
  // the rows run by applicationID.
  const all = Admissions.find({ schoolId: state.school }, { sort: { applicationStatus: 1, applicationID: 1 } })
  // A status that nobody has gives an empty array, so its count in the summary is 0.
  const having = (status: Status) => all.filter(each => each.applicationStatus === status)
  // Holds the _id and not the application itself, so that the dialog gets the current record after
  // the data changes.
  const chosen = useSignal<string | undefined>(undefined)
  // Called without an id it clears the choice, which is how the dialog closes.
  const choose = (id?: string) => {
    chosen.value = id
  }
  // Looks through the rows of every status, so a changed status doesn't lose the application.
  // While nothing is chosen no _id matches, and no dialog is rendered.
  const scheduled = all.find(each => each._id === chosen.value)
  return (
    <Page title="Admission Application Information" icon={ClipboardList} wide>
      <Arrived of={subscription} rows={9}>
        <div class="card-box max-w-xl">
          <Table
            rows={panes}
            columns={[
              ['Application Status', ([status, , counted = status]) => counted],
              ['Number of application', ([status]) => having(status).length],
            ]}
          />
        </div>
        <Scheduling value={choose}>
          <Tabs
            first="Overall"
            tabs={[
              ['Overall', () => all.length > 0 && list('Application Status Report', overall, all)],
              ...panes.map(
                ([status, columns, counted = status, tab = counted, heading = tab]): Tab => [
                  tab,
                  () => list(heading, columns, having(status)),
                  status === 'Rejected' ? having(status).length : undefined,
                ],
              ),
            ]}
          />
        </Scheduling>
      </Arrived>
      {scheduled && <ApplicationForm name="scheduleDate" of={scheduled} onClose={() => choose()} />}
    </Page>
  )
}
