import { WorkPage } from './WorkPage.tsx'

export default function ClsWorkoneuser() {
  return <WorkPage title="Vazidudez Detail" forStaff />
}
