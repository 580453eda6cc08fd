import { withId } from '../../../contract/words.ts'
import { call } from '../../core/service/connection.ts'
import { History } from './History.tsx'

interface Props {
  skl: string
  id: string
  staffId?: string
  staffName?: string
}

/** An employee's meetings with the management. */
export default function OneMainStaffView({ staffId, staffName, ...whose }: Props) {
  return <History name={withId(staffName, staffId, 'Id:')} fetch={() => call('oneMainStaffsumm', whose)} />
}
