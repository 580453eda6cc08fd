import { AddWork } from './AddWork.tsx'
import { WorkList } from './WorkList.tsx'

export default function ClsWorklistTeach() {
  return <WorkList teaching addressOf={id => `/clsWorkoneteach/${id}`} actions={<AddWork />} />
}
