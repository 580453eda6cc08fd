/*
 * Shows one student's response to a class assessment and lets a teacher give marks for its open
 * ended answers. The page waits for one subscription and reads the questions and the student's
 * answers from the caches by parentId and studentId. Response calls back with an entry and its
 * answer, and GiveMarks appears only for open ended entries and for those allowed to teach. Its
 * button first runs askMarks, and the text from that dialog becomes the marks in the service call.
 */
import { teaching } from '../../contract/access.ts'
import { marksProblem, openEnded, type QuizEntry } from '../../contract/quizzes/quiz.ts'
import { allowed } from '../core/person/session.ts'
import { ClassQuizMainDet, ClassQuizMainDetStd } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { ask } from '../core/work/notices.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { Page } from '../kit/Page.tsx'
import { Arrived } from '../kit/states.tsx'
import { Response, responseOf } from './Response.tsx'

interface Props {
  classId: string
  /** The assessment. */
  parentId: string
  /** The student: the id of the record, the name, and the number in the school. */
  studentId: string
  studentName?: string
  /**
   * Serves only the heading, where it is passed on as studentId. The queries and the marks call
   * use the record id above.
   */
  stdId?: string
}

/** One student's response for the teacher, who marks its open answers. */
export default function ClsQuizQuestionDispStdMain({ classId, parentId, studentId, studentName, stdId }: Props) {
  // The two cache queries below run on each render, also before this has arrived; Arrived decides
  // what is shown meanwhile.
  const asked = useSubscription('classQuizMainOneStd', classId, parentId, studentId)
  return (
    <Page {...responseOf({ studentName, studentId: stdId })}>
      <Arrived of={asked}>
        <Response
          det={ClassQuizMainDet.find({ parentId })}
          detStd={ClassQuizMainDetStd.find({ parentId, studentId, docType: 'Ans' })}
          actions={(entry, answer) =>
            entry.answerType === openEnded &&
            allowed(teaching) && (
              <GiveMarks to={entry} studentId={studentId} seen={{ emark: answer?.emark, ans: answer?.ans }} />
            )
          }
        />
      </Arrived>
    </Page>
  )
}

/**
 * Resolves to the marks as text, or to undefined when there is no answer or the field is left
 * empty. Earlier marks fill the field: 0 shows as "0", since only a missing value is skipped.
 */
async function askMarks(question: QuizEntry, given: number | undefined) {
  const answers = await ask({
    title: 'You are marking marks for open ended questions',
    inputs: [{ label: 'Marks', placeholder: 'Marks', value: given?.toString() }],
    cancel: 'Cancel',
    // An empty field is not refused, as the empty string ends the check before marksProblem. The
    // text "0" is not empty, so it is checked against the question like other marks.
    refuse: ([marks]) => marks && marksProblem(marks, question),
  })
  // Makes an empty field the same as a cancelled dialog, while "0" stays, because a string with a
  // character in it is truthy.
  return answers?.[0] || undefined
}

interface GiveProps {
  to: QuizEntry
  studentId: string
  /** The answer that the marks are for, and those that it has. */
  seen: { ans?: string; emark?: number }
}

/**
 * The marks go out together with the answer and the earlier marks that this render had on display,
 * so the call carries what the teacher was looking at.
 */
const GiveMarks = ({ to, studentId, seen }: GiveProps) => (
  <ActionButton
    label={_('clsQuizMainListStd_46', 'Evaluate and give Marks')}
    class="justify-self-start"
    ask={() => askMarks(to, seen.emark)}
    run={marks =>
      call('clsUpdMarksOpenEnded', marks, new Date(), { questionId: to._id, parentId: to.parentId, studentId }, seen)
    }
    toast
    done={['Success', 'Answer Recorded..']}
    failed="error recording "
  />
)
