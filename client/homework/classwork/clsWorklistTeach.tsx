/*
 * The staff's list: drafts included, with a button to add work.
 */
import { linkTo } from '../../core/navigation/addresses.ts'
import { AddWork } from './AddWork.tsx'
import { WorkList } from './WorkList.tsx'

export default function ClsWorklistTeach() {
  return <WorkList teaching pageOf={id => linkTo('/clsWorkoneteach/:id', id)} actions={<AddWork />} />
}
