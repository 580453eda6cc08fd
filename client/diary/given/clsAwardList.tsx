/*
 * Sets up Roster for the awards and appreciations of the class in context. It supplies the
 * subscription and the texts, while Roster does the reading and drawing.
 */
import { Award } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Roster } from './Roster.tsx'

/**
 * The subscription hook sits inside the props, which is fine because it runs unconditionally on
 * each render. The word 'awards' must match the subscription, since Roster filters the cache by
 * it.
 */
export default function ClsAwardList() {
  return (
    <Roster
      of="awards"
      asked={useSubscription('clsstudentotherAppr', state.class)}
      title={`${_('clsAwardList_1', 'Awards/Appreciation for')} ${formatcls(state.class)}`}
      icon={Award}
      lead={_('clsAwardList_2', 'Awards/Certificates/Appreciation for Students in the Class')}
      none={_('clsAwardList_8', 'No record')}
    />
  )
}
