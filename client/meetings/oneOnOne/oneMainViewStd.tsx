import { withId } from '../../../contract/words.ts'
import { call } from '../../core/service/connection.ts'
import { History } from './History.tsx'

interface Props {
  skl: string
  id: string
  studentId?: string
  studentName?: string
}

/** A student's meetings in all classes. */
export default function OneMainViewStd({ studentId, studentName, ...whose }: Props) {
  return <History name={withId(studentName, studentId, 'Id:')} fetch={() => call('oneMainStdsumm', whose)} />
}
