/*
 * Opens and draws a report on all that a student was given. `openSummary` announces the wait and
 * passes a SummaryOf to a panel; the Summary inside it sends those same fields as a 'rep2' request
 * and draws one GivenList per section of the answer. Callers choose the scope through `rtype`, and
 * the panel chooses the order of the sections.
 */
import type { AppraisalSummary } from '../../../contract/diary/appraisals.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { toast } from '../../core/work/notices.ts'
import { Page } from '../../kit/Page.tsx'
import { Shown } from '../../kit/states.tsx'
import { GivenList } from './GivenParts.tsx'

/**
 * Doubles as the props of the panel component, so the object given to `openSummary` arrives there
 * unchanged.
 */
export interface SummaryOf {
  /** Of all classes; of the class `cls`; from the student's own page. */
  rtype: '1' | '2' | '3'
  /**
   * The student's `_id`, not the `studentID` that is displayed.
   */
  std: string
  /**
   * Filled by the callers for `rtype` '2' only; for '1' and '3' they pass an empty string.
   */
  cls: string
  role: string
}

/**
 * The two panels take the same request, and the name decides which one opens.
 */
export function openSummary(panel: 'stdApprSumm' | 'stdApprSummRev', of: SummaryOf) {
  // Comes first, so the notice is up before the panel starts asking.
  toast.info('It may take some time to run', 'Info')
  slidePanel.showPanel(panel, of)
}

/**
 * The keys are also the fields of the answer that hold each list. `satisfies` checks them against
 * AppraisalSummary while keeping them literal, so `summary[name]` stays typed.
 */
const sections = {
  bdg: { title: 'Appreciation/Badges Given', empty: 'No Badges given' },
  reco: { title: 'Awards/Certificates Given', empty: 'No Awards/Certificates' },
  appr: { title: 'Review/Feedback Given', empty: 'No Review/Feedback given' },
} satisfies Partial<Record<keyof AppraisalSummary, object>>

/** All that a student was given. */
export function Summary({ of, order }: { of: SummaryOf; order: (keyof typeof sections)[] }) {
  // The arguments go by position, so their order matters: scope, student, class, role.
  const answer = useAnswer('rep2', of.rtype, of.std, of.cls, of.role)
  return (
    <Page title={<span class="wrap-anywhere">Summary of Review/Feedback/Appreciation</span>}>
      <Shown of={answer}>
        {summary => (
          <>
            <b>{`${studentCalled(summary)} - ${summary.studentID}`}</b>
            {order.map(name => (
              <GivenList key={name} of={summary[name]} {...sections[name]} />
            ))}
          </>
        )}
      </Shown>
    </Page>
  )
}
