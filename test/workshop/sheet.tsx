import { useSignal } from '@preact/signals'
import { LoadSheet } from '../../client/kit/sheet/LoadSheet.tsx'
import type { LoadBatch } from '../../contract/setup/load.ts'

const columns = [
  ['Check', ['I', 'U', 'D']],
  'Student\nID',
  'Name',
  ['Gender', ['Male', 'Female'], { lenient: true }],
  ['DOB\nYYYY-MM-DD', 'day'],
  ['Start\nTime', 'time'],
  ['Marks', 'number'],
  'Of 100',
] as const

/** A sheet beside what it last sent. */
export default function SheetPage() {
  const sent = useSignal<LoadBatch | undefined>(undefined)
  return (
    <>
      <h1 class="font-semibold text-lg">Load Data for Student</h1>
      <LoadSheet
        columns={columns}
        dtype="workshop"
        keep
        load={async () => [['U', '1001', 'Asha', 'Female', '2014-05-31', '09:00', 7, '=G1*10']]}
        refuse={rows => (rows.some(row => !row[1]) ? 'Every row needs a student ID' : undefined)}
        send={async batch => {
          sent.value = batch
        }}
      />
      <output class="overflow-auto whitespace-pre-wrap text-sm">{JSON.stringify(sent.value)}</output>
    </>
  )
}
