import { withId } from '../../../contract/words.ts'
import { call } from '../../core/service/connection.ts'
import { History } from './History.tsx'

interface Props {
  skl: string
  classId: string
  id: string
  studentId?: string
  studentName?: string
}

/** A student's meetings in one class. */
export default function OneMainView({ studentId, studentName, ...whose }: Props) {
  return <History name={withId(studentName, studentId, 'Id:')} fetch={() => call('oneMainsumm', whose)} />
}
