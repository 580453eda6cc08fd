import { Award } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { lday } from '../../core/school/helpers.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Attachments } from '../../messages/index.ts'
import { NoteCard } from './NoteParts.tsx'

export default function StdShowachievements() {
  const asked = useSubscription('studentotherS', state.record)
  const note = StudentOther.findOne({ _id: state.record, msgType: 'Reco' })
  return (
    <Page title={note?.msgSubject ?? 'Award'} icon={Award}>
      {note ? (
        <NoteCard
          of={note}
          more={[
            [_('stdAchievements_6', 'Awarded on'), lday(note.targetDate)],
            [_('stdAchievements_7', 'Category'), note.apprType],
          ]}
        >
          <Attachments of={note} />
        </NoteCard>
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}
