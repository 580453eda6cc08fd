import { Award } from 'lucide-preact'
import { StudentOther } from '../../core/caches.ts'
import { lday } from '../../core/helpers.ts'
import { state } from '../../core/state.ts'
import { useSubscription } from '../../core/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Attachments } from '../../messages/index.ts'
import { NoteCard } from './NoteParts.tsx'

export default function StdShowachievements() {
  const asked = useSubscription('studentotherS', state.sselone)
  const note = StudentOther.findOne({ _id: state.sselone, msgType: 'Reco' })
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
