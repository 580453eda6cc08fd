import { linkTo } from '../../core/addresses.ts'
import { WorkList } from './WorkList.tsx'

export default function ClsWorklistStd() {
  return <WorkList pageOf={id => linkTo('/clsWorkonestd/:id', id)} />
}
