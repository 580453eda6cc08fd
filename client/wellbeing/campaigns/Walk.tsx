/*
 * Leads through a campaign's questions one at a time, with position 0 for the welcome and 1 up to
 * the total for the questions. It knows nothing of answers: the parent draws each question through
 * children, says what is unsent and supplies the words for the end. The buttons and the list of
 * unsubmitted answers all move by setting the same signal.
 */
import { useSignal } from '@preact/signals'
import { ChevronLeft, ChevronRight, X } from 'lucide-preact'
import { type ComponentChildren, Fragment } from 'preact'
import type { CampaignMain } from '../../../contract/wellbeing/campaign.ts'
import type { CampaignQuestion } from '../../../contract/wellbeing/question.ts'
import { Campaign } from '../../core/service/caches.ts'
import { toast } from '../../core/work/notices.ts'
import { Button, IconButton } from '../../kit/Button.tsx'
import { UnsubmittedAnswers } from '../../kit/UnsubmittedAnswers.tsx'

interface Props {
  of: CampaignMain
  /** Stands before the position. */
  title?: string
  /** Stands within the welcome. */
  advice?: string
  /** The question with which it opens. The welcome asks for answers. */
  first?: number
  /** Said to whoever wants to go on from the last question. */
  atEnd: () => string
  /** Whether something was chosen for a question, and isn't recorded. */
  isUnsent?: (question: string) => boolean
  /**
   * Without it there is no Close button.
   */
  onClose?: () => void
  children: (question: CampaignQuestion) => ComponentChildren
}

/** A campaign's questions one by one, after a page of welcome. */
export function Walk({
  of: { campaignDesc, surveyQ = [] },
  title,
  advice,
  first = 0,
  atEnd,
  isUnsent,
  onClose,
  children,
}: Props) {
  // The prop gives only the starting point; a later change of it doesn't move the reader.
  const reached = useSignal(first)
  const total = surveyQ.length
  // Keeps the position valid when there are fewer questions than expected: 5 reached of 3 gives 3,
  // and without questions the welcome shows even if first is 1.
  const position = Math.min(reached.value, total)
  // False on the welcome page, and undefined while the question isn't in the cache. Either way no
  // question is drawn.
  const question = position > 0 && Campaign.findOne({ doctype: 'Question', _id: surveyQ[position - 1]?.id })

  const prev = () => {
    // The first question is the lower end, so there is no way back to the welcome. On the welcome
    // itself Prev does nothing.
    if (position === 1) toast.error('Already at the beginning', 'error')
    else if (position) reached.value = position - 1
  }
  const next = () => {
    // Reaching the end leaves the position as it is. A campaign without questions gets this
    // message straight from the welcome.
    if (position === total) toast.info(atEnd())
    else reached.value = position + 1
  }
  // The question is keyed by its id, so moving on starts its input afresh instead of reusing the
  // former one's state. The current question is left out of the reminder: at 2, with 1, 2 and 4
  // unsent, it names 1 and 4.
  return (
    <div class="card-box grid grid-cols-1 gap-4">
      <header class="flex items-center gap-3">
        <b class="empty:-mr-3" aria-live="polite">
          {position > 0 && [title, `${position}/${total}`].filter(Boolean).join(' ')}
        </b>
        <progress
          class="progress progress-primary w-auto min-w-12 grow"
          aria-hidden
          value={position}
          max={total || 1}
        />
        {onClose && <IconButton icon={X} label="Close" class="-my-2 -mr-2" onClick={onClose} />}
      </header>
      {position === 0 && (
        <div class="grid gap-3">
          <p>
            Welcome to the Survey - {campaignDesc}. There are in total {total} questions. Each one will be presented one
            by one. Please answer each one of them.
          </p>
          {advice && <p>{advice}</p>}
          <p>Please click on Next button below to start the survey. Thank you.</p>
        </div>
      )}
      {question && <Fragment key={question._id}>{children(question)}</Fragment>}
      {position > 0 && (
        <UnsubmittedAnswers
          questions={surveyQ.flatMap(({ id }, index) => (index + 1 !== position && isUnsent?.(id) ? [index + 1] : []))}
          onGo={index => {
            // A position counted from 1, as in the list above, not an array index.
            reached.value = index
          }}
        />
      )}
      <footer class="flex justify-between gap-2 border-base-300 border-t pt-3">
        <Button look="soft" onClick={prev}>
          <ChevronLeft size={18} /> Prev
        </Button>
        <Button look={position ? 'soft' : 'primary'} onClick={next}>
          Next <ChevronRight size={18} />
        </Button>
      </footer>
    </div>
  )
}
