/*
 * Has the person choose a class or group, then leads to its home with the student, if any, kept in
 * the address.
 */
import { Users } from 'lucide-preact'
import { linkTo } from '../core/navigation/addresses.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { GroupChoice } from './GroupChoice.tsx'

export default function RoleSelectCls() {
  return (
    <Page title={_('schlHomeTile_18', 'Groups/class')} icon={Users}>
      <GroupChoice next={({ id, studentId }) => linkTo('/clsHome/:id', id, { student: studentId })} />
    </Page>
  )
}
