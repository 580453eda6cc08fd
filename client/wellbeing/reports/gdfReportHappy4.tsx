import { Smile } from 'lucide-preact'
import { useAnswer } from '../../core/answers.ts'
import { Classyear } from '../../core/caches.ts'
import { state } from '../../core/state.ts'
import { useSubscription } from '../../core/subscriptions.ts'
import { Page } from '../../kit/Page.tsx'
import { Moods, useSchoolNow } from './Moods.tsx'

/** How the students of the class in context have felt. */
export default function GdfReportHappy4() {
  useSubscription('classesone', state.class)
  const school = useSchoolNow()
  const asked = state.class ? { ...school, classId: state.class } : undefined
  const of = state.class ? Classyear.findOne(state.class) : undefined
  return (
    <Page title={`${[of?.class1, of?.section].filter(Boolean).join(' - ')} Happiness Report`} icon={Smile} classMenu>
      <Moods
        charts={useAnswer('gdfClassData1', asked)}
        summary={useAnswer('gdfClassData', asked)}
        comments={useAnswer('gdfClassData2', asked)}
      />
    </Page>
  )
}
