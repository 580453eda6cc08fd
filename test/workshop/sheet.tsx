/*
 * Loads one sample row into a sheet and shows the batch it last uploaded as JSON. Nothing is sent
 * to a service: the upload keeps the batch in a signal and answers that each of its rows was
 * loaded.
 */
import { useSignal } from '@preact/signals'
import { LoadSheet } from '../../client/kit/sheet/LoadSheet.tsx'
import { nothing } from '../../client/kit/sheet/sending.ts'
import type { LoadBatch } from '../../contract/sheets/load.ts'

/**
 * The order counts: the sample row and the check for a student ID go by position, where 1 is
 * studentID. Marks is the seventh column, the G in the formula of the last.
 */
const shape = {
  columns: {
    action: ['Check', ['I', 'U', 'D']],
    studentID: 'Student\nID',
    name: 'Name',
    gender: ['Gender', ['Male', 'Female'], { lenient: true }],
    dob: ['DOB\nYYYY-MM-DD', 'day'],
    start: ['Start\nTime', 'time'],
    marks: ['Marks', 'number'],
    share: 'Of 100',
  },
  key: ['studentID'],
  needs: ['studentID'],
} as const

/** A sheet beside what it last sent. */
export default function SheetPage() {
  const sent = useSignal<LoadBatch | undefined>(undefined)
  return (
    <>
      <h1 class="font-semibold text-lg">Load Data for Student</h1>
      <LoadSheet
        of={shape}
        dtype="workshop"
        keep
        load={async () => [['U', '1001', 'Asha', 'Female', '2014-05-31', '09:00', 7, '=G1*10']]}
        refuse={rows => (rows.some(row => !row[1]) ? 'Every row needs a student ID' : undefined)}
        upload={async batch => {
          sent.value = batch
          return { ...nothing, loaded: batch.data.length }
        }}
      />
      <output class="overflow-auto whitespace-pre-wrap text-sm">{JSON.stringify(sent.value)}</output>
    </>
  )
}
