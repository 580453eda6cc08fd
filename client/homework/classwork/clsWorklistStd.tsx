import { WorkList } from './WorkList.tsx'

export default function ClsWorklistStd() {
  return <WorkList addressOf={id => `/clsWorkonestd/${id}`} />
}
