/*
 * The student's list: no teaching flag, so drafts stay out.
 */
import { linkTo } from '../../core/navigation/addresses.ts'
import { WorkList } from './WorkList.tsx'

export default function ClsWorklistStd() {
  return <WorkList pageOf={id => linkTo('/clsWorkonestd/:id', id)} />
}
