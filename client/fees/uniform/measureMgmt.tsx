/*
 * Lists a chosen class with the measurements taken of its students, and opens the side panel to
 * change them. The class chooser decides which class record is read, and the table is mounted once
 * that record is in the cache. The table then joins two sources: the students present in the class
 * and the measurement records, matched by a key made of school and student id.
 */
import { FileSpreadsheet, Ruler } from 'lucide-preact'
import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { presentIn } from '../../../contract/classes/stays.ts'
import { measures, type StudentBodyMeasure } from '../../../contract/fees/uniform.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { Classyear, StudentExtra } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Button } from '../../kit/Button.tsx'
import { useClassChooser } from '../../kit/ClassChooser.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived, ToChoose } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'

/** The measurements of one class, which the office can correct. */
export default function MeasureMgmt() {
  const { asked, chooser, chosen } = useClassChooser()
  // Undefined while no class is chosen or its record is not in the cache; the page then asks for a
  // choice in place of the table.
  const of = Classyear.findOne(chosen)
  return (
    <Page title="Measurement Management" icon={Ruler} wide>
      <div class="card-box flex flex-wrap items-end gap-3">
        {chooser}
        <a class="btn btn-soft" href="/inputdata/62">
          <FileSpreadsheet size={18} /> Load using Excel
        </a>
      </div>
      <Arrived of={asked}>
        {of ? <Students of={of} /> : <ToChoose>Choose a class to see its students.</ToChoose>}
      </Arrived>
    </Page>
  )
}

/**
 * Puts the measures on one line in the contract's order, with lower-case names and a blank for a
 * value not taken: a neck of 30 and no shoulder give "neck:30; shoulder:". A student without a
 * record gives undefined, so the cell stays empty.
 */
const summary = (taken: StudentBodyMeasure | undefined) =>
  taken && measures.map(measure => `${measure.toLowerCase()}:${taken[measure] ?? ''}`).join('; ')

function Students({ of }: { of: ClassRecord }) {
  // The class is subscribed to by its id and the measurements for the whole school, so another
  // class needs no different measurement subscription.
  const asked = [useSubscription('classesone', of._id), useSubscription('studentmeasure', state.school)]
  // Indexed once so that the date and summary cells need no search per row. Should two records
  // share a studentKey, the later one in the list wins.
  const all = new Map(StudentExtra.find({ type: 'measure' }).map(taken => [taken.studentKey, taken]))
  // Builds the key in the form that the measurement records carry: school "S1" and student 7 give
  // "S1-7". If the two forms differed, the date and summary would stay blank and the panel would
  // open for another key.
  const rows = presentIn(of).map(entry => ({ ...entry, studentKey: `${state.school}-${entry.studentID}` }))
  return (
    <Arrived of={asked}>
      <Card>
        <Table
          rows={rows}
          named={2}
          empty="This class has no students."
          columns={[
            ['Student Id', row => row.studentID],
            ['RollNo', row => row.rollNo],
            ['Name', row => row.studentName],
            [
              'Action',
              ({ studentKey, studentName }) => (
                <Button look="soft" onClick={() => slidePanel.showPanel('measure', { studentKey, studentName })}>
                  Update
                </Button>
              ),
            ],
            ['Date', row => <span class="whitespace-nowrap">{ldate(all.get(row.studentKey)?.createdDt)}</span>],
            ['Measurement', row => summary(all.get(row.studentKey))],
          ]}
        />
      </Card>
    </Arrived>
  )
}
