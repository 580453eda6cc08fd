import { call } from '../../core/connection.ts'
import { History, withId } from './History.tsx'

interface Props {
  skl: string
  id: string
  studentId?: string
  studentName?: string
}

/** A student's meetings in all classes. */
export default function OneMainViewStd({ studentId, studentName, ...whose }: Props) {
  return <History name={withId(studentName, studentId)} fetch={() => call('oneMainStdsumm', whose)} />
}
