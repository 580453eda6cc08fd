/*
 * Shows the same charts and comments as the school pages, narrowed to the class in context by
 * adding `classId` to the school's question.
 */
import { Smile } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { useClass } from '../../core/school/classInContext.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Page } from '../../kit/Page.tsx'
import { Moods, useSchoolNow } from './Moods.tsx'

/** How the students of the class in context have felt. */
export default function GdfReportHappy4() {
  const { heading } = useClass()
  const school = useSchoolNow()
  // Without a class there is no question, but the hooks below still run, as their order must not
  // change between renders.
  const asked = state.class ? { ...school, classId: state.class } : undefined
  return (
    <Page title={`${heading} Happiness Report`} icon={Smile} classMenu>
      <Moods
        charts={useAnswer('gdfClassData1', asked)}
        summary={useAnswer('gdfClassData', asked)}
        comments={useAnswer('gdfClassData2', asked)}
      />
    </Page>
  )
}
