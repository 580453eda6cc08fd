/*
 * Shows the class work cards within the class menu, without the further views of WorkList. The
 * cards are always those for teaching, drafts included, whatever the role; only the button to add
 * work depends on isStaff.
 */
import { linkTo } from '../../core/navigation/addresses.ts'
import { isStaff } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { AddWork } from './AddWork.tsx'
import { WorkCards } from './WorkList.tsx'

/** The class work among the pages by which a class is run. */
export default function ClsWorklistExt1() {
  return (
    <Page
      title={_('clsWorklistExt1_1', 'Flip Learn List')}
      about={formatcls(state.class)}
      actions={isStaff() && <AddWork />}
      classMenu
      wide
    >
      <WorkCards teaching pageOf={id => linkTo('/clsWorkoneL/:id', id)} />
    </Page>
  )
}
