/*
 * Shows the check-ups of the class held in the shared `state`, whose formatted name goes to the
 * page as `about`. Neither the add button nor the list is given the class as a prop.
 */
import { HeartPulse } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { AddCheckUp, CheckUpList } from './CheckUpList.tsx'

/** The check-ups of a class, for its staff. */
export default function ClsMedicallist() {
  return (
    <Page
      title={_('clsMedicallist_1', 'Medical List')}
      icon={HeartPulse}
      about={formatcls(state.class)}
      actions={<AddCheckUp />}
    >
      <i class="text-base-content/70 text-sm">
        {_('clsMedicallist_3', 'Medical Report for Students in the Class')} .......
      </i>
      <CheckUpList />
    </Page>
  )
}
