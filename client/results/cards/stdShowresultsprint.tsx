/*
 * Lays out one result sheet for paper in large type, from the same shared parts as the screen
 * page. The crest is drawn even while the sheet is missing; the rest waits for it.
 */
import { studentCalled } from '../../../contract/people/names.ts'
import { ldate } from '../../core/school/helpers.ts'
import { Missing } from '../../kit/states.tsx'
import { useOpenResult } from './openResult.ts'
import { Crest, Lines, Signatures } from './PaperParts.tsx'
import { ResultTables, SubjectRemarks, Verdict } from './ResultParts.tsx'

/** The report card in large type, for three to sign. */
export default function StdShowresultsprint() {
  // The student may arrive after the sheet, so the name is built only once there is a student, and
  // the other two lines tolerate its absence.
  const { sheet, student, named, asked } = useOpenResult()
  // Without headed the grids print no section titles, though their labels still carry them.
  // Verdict gets no pComment here, so this layout leaves out the promotion.
  return (
    <>
      <Crest class="text-[30px] leading-tight" />
      {sheet ? (
        <>
          <div class="my-4 flex flex-wrap justify-between gap-x-4 text-[20px] leading-snug">
            <Lines
              of={[
                ['NAME', student && studentCalled(student)],
                ['STUDENT ID', student?.studentID],
                ['ADMISSION NO', student?.admissionNo],
              ]}
            />
            <Lines
              of={[
                ['CLASS', `${sheet.resCls} (${sheet.currYear})`],
                ['RESULTS FOR', sheet.resType],
                ['DATE CREATED', ldate(sheet.creationDate)],
              ]}
            />
          </div>
          <div class="mb-3 space-y-3 text-[17px] leading-tight [&_tr>*]:py-1!">
            <ResultTables of={sheet} />
          </div>
          <div class="space-y-2 text-sm">
            <Verdict teacherComment={sheet.teacherComment} />
            <SubjectRemarks of={sheet} />
          </div>
          <Signatures of={['Class Teacher', 'Principal', 'Parent']} sheet={sheet} student={named} />
        </>
      ) : (
        <Missing of={asked} />
      )}
    </>
  )
}
