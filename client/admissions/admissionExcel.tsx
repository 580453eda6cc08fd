/*
 * Fetches a school's applications for a chosen year and period and shows them as one wide table.
 * Nothing is loaded on opening: the button asks for the range, the answer goes through the report
 * to the service, and the rows come back together with the range they belong to. The line above
 * the table reads that returned range, so it describes the rows shown and not a dialog that was
 * cancelled. Clicking a row opens that application in the side panel.
 */
import { Sheet } from 'lucide-preact'
import { type Application, admissionYear } from '../../contract/admissions/application.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { ask } from '../core/work/notices.ts'
import { useReport, withReason } from '../core/work/reports.ts'
import { Button } from '../kit/Button.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { ReportButtons } from '../kit/report/ReportButtons.tsx'
import { ReportResult } from '../kit/report/ReportResult.tsx'
import { ReportTable } from '../kit/report/ReportTable.tsx'
import type { Column } from '../kit/report/report.ts'

/**
 * Each entry is a heading, the source of the value and its options. The source is a field name,
 * except for the year, which the function admissionYear works out from the whole record. Field
 * names such as createdAT and cast are spelled as the record has them, so correcting the spelling
 * here alone would break the link to the data. A line break in a heading keeps a narrow column
 * narrow, as in 'For\nClass' at a width of 80.
 */
const columns: Column<Application>[] = [
  ['Application Id', 'applicationID', { width: 150 }],
  ['Year', admissionYear, { width: 80 }],
  ['Created at', 'createdAT', { as: 'moment', width: 150 }],
  ['Status', 'applicationStatus', { width: 190 }],
  ['For\nClass', 'applicationForClass', { width: 80 }],
  ['Student First Name', 'studentFirstName', { width: 150 }],
  ['Student Last Name', 'studentLastName', { width: 150 }],
  ['DOB', 'dateOfBirth', { as: 'day', width: 110 }],
  ['Place of birth', 'placeOfBirth', { width: 150 }],
  ['Gender', 'gender', { width: 100 }],
  ['Age', 'age', { width: 80 }],
  ['Nationality', 'nationality', { width: 100 }],
  ['Address', 'address', { width: 200 }],
  ['Pincode', 'pincode', { width: 80 }],
  ['Contact No', 'contactNumber', { width: 120 }],
  ['Contact Email', 'contactEmail', { width: 200 }],
  ['Religion', 'religion', { width: 100 }],
  ['Caste', 'cast', { width: 100 }],
  ['Prev Schl', 'previous', { width: 100 }],
  ['Prev School', 'previousSchool', { width: 200 }],
  ['Prev\nCls', 'previousClass', { width: 80 }],
  ['Father Name', 'fatherName', { width: 150 }],
  ['Father Phone', 'fatherPhoneNumber', { width: 150 }],
  ['Father Email', 'fatherEmail', { width: 150 }],
  ['Father Designation', 'fatherDesignation', { width: 150 }],
  ['Father Occupation', 'fatherOccupation', { width: 150 }],
  ['Father Org', 'fatherOrgNameAndAddress', { width: 150 }],
  ['Father Annual income', 'fatherAnnualIncome', { width: 150 }],
  ['Mother Name', 'motherName', { width: 150 }],
  ['Mother Phone', 'motherPhoneNumber', { width: 150 }],
  ['Mother Email', 'motherEmail', { width: 150 }],
  ['Mother Designation', 'motherDesignation', { width: 150 }],
  ['Mother Occupation', 'motherOccupation', { width: 150 }],
  ['Mother Org', 'motherOrgNameAndAddress', { width: 150 }],
  ['Mother Annual income', 'motherAnnualIncome', { width: 150 }],
  ['Student Weight', 'studentWeight', { width: 100 }],
  ['Student Height', 'studentHeight', { width: 100 }],
  ['Blood Group', 'bloodGroup', { width: 100 }],
  ['Health Info', 'healthIssues', { width: 200 }],
  ['Special Need', 'learningDisabilityCheck', { width: 100 }],
  ['Special Need Info', 'learningDisability', { width: 200 }],
  ['Allergies', 'allergiesCheck', { width: 100 }],
  ['Allergy Info', 'allergiesDescription', { width: 200 }],
  ['Transport', 'transportCheck', { width: 100 }],
  ['Pickup Area', 'transportArea', { width: 100 }],
  ['Pickup Point', 'transportPickUpPoint', { width: 100 }],
  ['Landmark', 'transportLandMark', { width: 100 }],
  ['Hostel', 'hostelCheck', { width: 100 }],
  ['Apply Reason', 'previousReason', { width: 200 }],
  ['Student Accomplishment', 'studAccomp', { as: 'markup', width: 200 }],
  ['Double Promotion', 'studDouble', { width: 100 }],
  ['Group Participation', 'studGroup', { as: 'markup', width: 200 }],
  ['Sibling', 'studSibling', { width: 100 }],
  ['Sibling Details', 'studSiblingDetails', { width: 100 }],
  ['Interview Date', 'interviewDateTime', { width: 150 }],
  ['Interview Teacher', 'interviewTeacher', { width: 100 }],
  ['Interview Status', 'stageInterview', { width: 100 }],
  ['Admission Fee', 'paymentAmount', { width: 100 }],
]

/**
 * The three answers arrive by position, so this order must match the inputs in askRange. The
 * defaults fill in for entries that are missing: an empty array gives three empty strings.
 */
async function applications([year = '', startDate = '', endDate = '']: string[]) {
  // Used twice, as the limits sent to the service and as part of the result. For ['2024', '', '']
  // the year is 2024 and both dates stay empty.
  const range = { startDate, endDate, year }
  // Needs a school to be chosen already; the exclamation mark quiets the type check and doesn't
  // test anything at run time.
  return { ...range, rows: await call('getAdmissionData', { schoolId: state.school!, ...range }) }
}

/**
 * Gives the answers in the order of the inputs. Adding or moving an input here means changing the
 * destructuring in `applications` too, and the compiler won't notice a swap because all three are
 * strings.
 */
const askRange = () =>
  ask({
    title: 'Select Date Range',
    text: 'The year is the one for which the school was admitting on the day of the application. What is left empty sets no limit.',
    inputs: [{ label: 'Admission Year' }, { label: 'Date From', type: 'date' }, { label: 'Date To', type: 'date' }],
    cancel: 'Cancel',
  })

/**
 * Passes both values that AdmissionOne looks a record up by. Without them it would fall back on
 * the page's address and the current record, which have nothing to do with the clicked row.
 */
const show = ({ applicationID, _id }: Application) =>
  slidePanel.showPanel('admissionOne', { number: applicationID, id: _id })

/** All answers of a year's applications in one table, to filter and to download. */
export default function AdmissionExcel() {
  // Whatever is given to report.run reaches `applications`. `done` comes after the spread, so it
  // replaces any value of that name in withReason.
  const report = useReport(applications, { ...withReason, done: 'Refresh completed' })
  // 'NA' appears before the first result, when there is no value to take apart. After a run a
  // limit left empty shows as blank, because a default applies to undefined and not to an empty
  // string.
  const { year = 'NA', startDate = 'NA', endDate = 'NA' } = report.value ?? {}
  // The dialog comes first and the request second, so a result already on the page stays there
  // while the reader is still choosing.
  const run = async () => {
    const range = await askRange()
    // Leaving the dialog without an answer stops here. Confirming it with all fields empty still
    // runs, since an array of empty strings is truthy, and asks for the applications without
    // limits.
    if (range) await report.run(range)
  }
  return (
    <Page title="Admission Report and Manage" icon={Sheet} wide>
      <ReportButtons>
        <Button onClick={run}>Run Report</Button>
      </ReportButtons>
      <p class="text-sm">
        Year: <b class="mr-3">{year}</b> From: <b class="mr-3">{startDate}</b> To: <b>{endDate}</b>
      </p>
      <ReportResult of={report}>
        {({ rows }) => (
          <Card>
            <ReportTable columns={columns} rows={rows} onRow={show} download="Download" />
          </Card>
        )}
      </ReportResult>
    </Page>
  )
}
