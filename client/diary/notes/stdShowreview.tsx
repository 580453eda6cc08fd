import { MessageSquareText } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Attachments } from '../../messages/index.ts'
import { AttachedFiles, NoteCard } from './NoteParts.tsx'

export default function StdShowreview({ record = state.record }) {
  const asked = useSubscription('studentotherS', record)
  const note = StudentOther.findOne({ _id: record, msgType: 'Review' })
  return (
    <Page title={note?.msgSubject ?? 'Review'} icon={MessageSquareText}>
      {note ? (
        <NoteCard of={note}>
          <Attachments of={{ attachURL: note.attachl }} />
          <AttachedFiles of={note.attachFiles} />
        </NoteCard>
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}
