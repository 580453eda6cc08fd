/*
 * Asks for one student's parent-teacher meetings and shows a card for each. An attended meeting
 * goes to Attended for its details and remarks, while the others show only the class and a note.
 */
import type { PtmHistoryEntry } from '../../../contract/meetings/ptm.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Details } from '../../kit/Details.tsx'
import { Card } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'

/** A student's part in the school's parent-teacher meetings. */
export function PtmHistory({ student }: { student: string | undefined }) {
  const history = useAnswer('ptmStdDet', state.school, student)
  // No answer yet and an empty answer both end here; Missing gets the whole history object to tell
  // them apart.
  if (!history.value?.length) return <Missing of={history}>No meetings yet</Missing>
  return history.value.map((entry, index) => (
    <Card key={index} title={`PTM: ${entry.ptm}`}>
      {entry.ptmattend ? (
        <Attended of={entry} />
      ) : (
        <>
          <Details of={[['Class', entry.cls]]} />
          <p class="mt-2 text-base-content/70 text-sm">-- Not Attended --</p>
        </>
      )}
    </Card>
  ))
}

/**
 * The default covers an entry without aremark: the heading then stands alone. A null would not be
 * replaced and would break the map.
 */
const Attended = ({ of: { cls, attendedBy, dt, updby, aremark = [] } }: { of: PtmHistoryEntry }) => (
  <>
    <Details
      of={[
        ['Class', cls],
        ['Attended by', attendedBy],
        ['Meeting time', dt],
        ['Updated By', updby],
      ]}
    />
    <h3 class="mt-3 font-semibold text-sm">Remarks:</h3>
    {aremark.map(({ teacherID, teacherName, remark }, index) => (
      <div key={index} class="mt-2 text-sm">
        <p class="text-base-content/70">
          Entered By: {teacherID} {teacherName}
        </p>
        <p class="wrap-anywhere pl-4">{remark}</p>
      </div>
    ))}
  </>
)
