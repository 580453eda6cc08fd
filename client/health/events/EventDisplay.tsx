/*
 * Lays out one event from the first report to the release to the parents. The nurse's and the
 * doctor's sections appear only if the event carries `nurseUId` or `drUId`, and the last line
 * needs `relToParentDt`. The button in between opens the summary panel of the same student.
 */
import type { MedicalEvent } from '../../../contract/health/events.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { Button } from '../../kit/Button.tsx'
import { EventLines, visit } from './EventLines.tsx'

/**
 * Stands apart from the component so that the dialog around it can use it as its title.
 */
export const displayTitle = 'Medical Event Display - Details of a Medical Event'

/** One event in full. A dialog around it closes by `onLeave`, since it would cover the summary. */
export const EventDisplay = ({ of, onLeave }: { of: MedicalEvent; onLeave?: () => void }) => (
  <div class="grid gap-3">
    <EventLines of={of} names={['student', 'class', 'modifiedByAnyone', 'description']} />
    <Button
      look="soft"
      class="justify-self-start"
      onClick={() => {
        // Comes before the panel is opened. Without a dialog there is no `onLeave`, and the
        // optional call does nothing.
        onLeave?.()
        slidePanel.showPanel('stdMedSumm', { std: of.studentId })
      }}
    >
      Get More Details....
    </Button>
    <EventLines of={of} title="First Observations" names={['symptoms', 'specialNeeds', 'reportedBy']} />
    {of.nurseUId && <EventLines of={of} title="Nurse Observations" names={[...visit, 'advice', 'nurseReleaseIfAny']} />}
    {of.drUId && (
      <EventLines
        of={of}
        title="Doctor's Observations"
        names={['doctor', 'report', 'modifiedByDoctor', 'doctorRelease']}
      />
    )}
    {of.relToParentDt && <EventLines of={of} names={['parentRelease']} />}
  </div>
)
