/*
 * Puts the choice of a group before the writing; unlike `RoleSelectCls` it passes `buses`, and the
 * address carries both class and student.
 */
import { PencilLine } from 'lucide-preact'
import { linkTo } from '../core/navigation/addresses.ts'
import { Page } from '../kit/Page.tsx'
import { GroupChoice } from './GroupChoice.tsx'

export default function RoleSelectClsMsgWrite() {
  return (
    <Page title="Write Message" icon={PencilLine}>
      <p>First Select a group or class to Write a Message</p>
      <GroupChoice
        buses
        next={({ id, studentId }) => linkTo('/createmsgclsFrmHome', { class: id, student: studentId })}
      />
    </Page>
  )
}
