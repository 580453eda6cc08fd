/*
 * Puts the PTM history of a student inside the student page, passing on just the student's _id.
 */
import { Users } from 'lucide-preact'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { PtmHistory } from './PtmHistory.tsx'

export default function PtmStdRep() {
  return (
    <StudentPage title="PTM Attended Status" icon={Users}>
      {student => <PtmHistory student={student._id} />}
    </StudentPage>
  )
}
