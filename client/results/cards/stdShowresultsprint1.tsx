/*
 * Lays out one result sheet for paper, followed by the student's standing in the class. The card
 * comes from the sheet in context and the shared parts; the standing is a second request, made
 * only once the sheet is there. The marks therefore appear without waiting for the analysis, which
 * is added below them when its answer comes.
 */
import { studentCalled } from '../../../contract/people/names.ts'
import type { StudentResultSheet } from '../../../contract/results/resultSheets.ts'
import { ldate } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Missing } from '../../kit/states.tsx'
import { MarksTable } from '../MarksTable.tsx'
import { useOpenResult, useStanding } from './openResult.ts'
import { Crest, Lines, Signatures, Whose } from './PaperParts.tsx'
import { ResultTables, SubjectRemarks, Verdict } from './ResultParts.tsx'

/** The report card with the promotion and the student's standing in the class. */
export default function StdShowresultsprint1() {
  // Two forms of the same person are used: student for the separate lines at the top, named for
  // the one-line form beside the analysis and the signatures.
  const { sheet, student, named, asked } = useOpenResult()
  // StdShowresultsReportprint1 is mounted only inside the branch that has a sheet, because its
  // hook reads the sheet's fields straight away.
  return (
    <>
      <Crest class="text-2xl" />
      {sheet ? (
        <>
          <div class="my-5 flex flex-wrap justify-between gap-x-4 text-sm">
            <Lines
              class="text-black/70"
              of={[
                ['Name', student && studentCalled(student)],
                [_('stdShowresults_2', 'Student'), student?.studentID],
                ['Admission No', student?.admissionNo],
              ]}
            />
            <Lines
              of={[
                [_('stdShowresults_5', 'Class'), `${sheet.resCls} (${sheet.currYear})`],
                [_('stdShowresults_6', 'Results for'), sheet.resType],
                [_('stdShowresults_3', 'Date Created'), ldate(sheet.creationDate)],
              ]}
            />
          </div>
          <div class="space-y-4 text-sm">
            <ResultTables of={sheet} />
            <Verdict teacherComment={sheet.teacherComment} pComment={sheet.pComment} />
            <SubjectRemarks of={sheet} />
            <StdShowresultsReportprint1 sheet={sheet} student={named} />
          </div>
          <Signatures of={['Class Teacher', 'Principal']} sheet={sheet} student={named} />
        </>
      ) : (
        <Missing of={asked} />
      )}
    </>
  )
}

/** Without an answer the card is printed without a standing: another one would stand beside other marks. */
function StdShowresultsReportprint1({ sheet, student }: { sheet: StudentResultSheet; student: string | undefined }) {
  // Falling back to an empty object gives an empty radar and two absent comments, so nothing is
  // drawn before the answer or without one. The comments taken here belong to the analysis; those
  // of the sheet are printed further up.
  const { radar = [], teacherComment, pComment } = useStanding(sheet).value ?? {}
  // Only the radar charts go on paper; the bar charts of the screen page are not used. The table
  // takes table1 rather than table, and its rows need four cells to fit the fixed headings. Whose
  // is repeated in each section and a section is kept from breaking across pages, so a chart that
  // lands on another sheet of paper still shows whom it belongs to.
  return (
    <>
      {radar.map(({ label, charts, table1 }) => (
        <section key={charts.chartid} class="break-inside-avoid pt-2">
          <h2 class="mb-1 text-center font-bold text-lg underline underline-offset-4">
            {_('stdShowresultsReport_8', 'Analysis for')} - {label}
          </h2>
          <Whose sheet={sheet} student={student} />
          <div class="flex flex-wrap items-center justify-around gap-x-4">
            <div class="w-[380px] max-w-full">
              <Chart of={charts.data} />
            </div>
            <div class="w-[270px] text-[11px]">
              <MarksTable label={label} headings={['Subject', 'Student', 'Max', 'Min']} rows={table1} />
            </div>
          </div>
        </section>
      ))}
      <Verdict teacherComment={teacherComment} pComment={pComment} />
    </>
  )
}
