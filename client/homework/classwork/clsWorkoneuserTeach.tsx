import { WorkPage } from './WorkPage.tsx'

export default function ClsWorkoneuserTeach() {
  return <WorkPage title="Vazidudez Material Detail" forStaff />
}
