/*
 * Shows a response for reading only. One answer from the service brings both the questions and the
 * student's answers, so the caches are not queried, and Response gets no actions.
 */
import { useAnswer } from '../core/service/answers.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { Shown } from '../kit/states.tsx'
import { Response, responseOf } from './Response.tsx'

/** One student's response to an assessment, to read. */
export default function ClsQuizQuestionDispStdMainDisp(whose: { parentId: string; studentId: string }) {
  // Until its value is there, the heading is a plain title; afterwards it is made from std.
  const response = useAnswer('getStdQuizDets', whose)
  const heading = response.value ? responseOf(response.value.std) : { title: _('clsQuizMainListStd_83', 'Response') }
  return (
    <Page {...heading}>
      <Shown of={response}>{({ det, detStd }) => <Response det={det} detStd={detStd} />}</Shown>
    </Page>
  )
}
