import type { SheetRows } from '../../kit/sheet/rows.ts'
import { Sheet } from '../../kit/sheet/Sheet.tsx'

export const MarksGrid = ({ of }: { of: SheetRows }) => (
  <section class="min-w-0">
    <h2 class="mb-2 font-semibold">Enter Marks</h2>
    <Sheet of={of} height={560} />
  </section>
)
