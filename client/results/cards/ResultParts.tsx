/*
 * Renders the parts of a result sheet that the screen page, both print layouts and the prepared
 * class report share. ResultTables turns the category details and the term grids into mark tables,
 * taking the lines and the total from the sheet rules. Verdict and SubjectRemarks add the words
 * below, and each part leaves itself out when its data is missing, so callers can place them
 * without checking first.
 */
import type { StudentResultSheet } from '../../../contract/results/resultSheets.ts'
import { _ } from '../../core/texts/index.ts'
import { MarksTable } from '../MarksTable.tsx'
import { linesOf, remarksBySubject, totalsOf } from './sheetRules.ts'

/** What a result sheet shows alike on the screen and on paper. */

type Marks = Pick<StudentResultSheet, 'resDetail' | 'loadMarks'>

interface Props {
  of: Marks
  headed?: boolean
  /** Whose they are, where a page has those of several. */
  whose?: string
}

/**
 * Only the first grid gets the total line, since place 0 is the falsy one. Labels are joined from
 * what exists: for whose "Asha (7)" and an unnamed second grid the label is "Asha (7): Marks 2",
 * and without whose just "Marks 2".
 */
export const ResultTables = ({ of, headed, whose }: Props) => (
  <>
    {of.resDetail?.map(({ category, markd }) => (
      <MarksTable
        key={category}
        label={category}
        title={category}
        headings={[
          _('stdShowresults_12', 'Subject'),
          _('stdShowresults_13', 'Range'),
          _('stdShowresults_14', 'Result'),
        ]}
        rows={markd.map(({ subject, markrange, mark }) => [subject, markrange, mark])}
      />
    ))}
    {of.loadMarks?.map((grid, place) => (
      <div key={place}>
        {headed && grid.section && <h2 class="mb-2 font-semibold">{grid.section}</h2>}
        <MarksTable
          label={[whose, grid.section || `Marks ${place + 1}`].filter(Boolean).join(': ')}
          headings={[_('stdShowresults_15', 'Subject'), ...grid.termdesc]}
          rows={[...linesOf(grid), ...(place ? [] : [totalsOf(grid)])]}
          totals={!place}
        />
      </div>
    ))}
  </>
)

/**
 * An empty text renders nothing at all, not an empty paragraph, so a wrapper styled with
 * empty:hidden can vanish with it.
 */
const Said = ({ label, text }: { label: string; text: string | undefined }) =>
  text ? (
    <p class="wrap-anywhere">
      <b>{label}</b>: {text}
    </p>
  ) : null

export const Verdict = ({ teacherComment, pComment }: Pick<StudentResultSheet, 'teacherComment' | 'pComment'>) => (
  <>
    <Said label={_('stdShowresults_16', "Teacher's Remark")} text={teacherComment} />
    <Said label={_('stdShowresults_17', 'Promoted to')} text={pComment} />
  </>
)

export function SubjectRemarks({ of }: { of: Marks }) {
  // Reads the term grids alone; remarks are not looked for in resDetail.
  const groups = remarksBySubject(of.loadMarks)
  if (!groups.length) return null
  return (
    <section>
      <h2 class="font-bold">Remarks/Feedbacks</h2>
      {groups.map(({ subject, lines }, place) => (
        <div key={place} class="wrap-anywhere break-inside-avoid max-sm:mt-1 sm:flex">
          <h3 class="w-40 shrink-0 italic">{subject}</h3>
          <div class="max-sm:pl-4">
            {lines.map((line, row) => (
              <p key={row}>{line}</p>
            ))}
          </div>
        </div>
      ))}
    </section>
  )
}
