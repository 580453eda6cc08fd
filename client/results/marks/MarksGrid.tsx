/*
 * Puts the heading and the rules for grades and remarks above an editable sheet; the rows are
 * built and kept by the caller.
 */
import type { SheetRows } from '../../kit/sheet/rows.ts'
import { Sheet } from '../../kit/sheet/Sheet.tsx'

export const MarksGrid = ({ of }: { of: SheetRows }) => (
  <section class="min-w-0">
    <h2 class="font-semibold">Enter Marks</h2>
    <p class="mb-2 text-base-content/70 text-sm">
      The family can read the remarks. A grade typed beside a mark is reported if all tests of the subject in that term
      bear it. Otherwise the term's grade follows from the marks.
    </p>
    <Sheet of={of} height={560} />
  </section>
)
