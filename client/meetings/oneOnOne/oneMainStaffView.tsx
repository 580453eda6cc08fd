import { call } from '../../core/connection.ts'
import { History, withId } from './History.tsx'

interface Props {
  skl: string
  id: string
  staffId?: string
  staffName?: string
}

/** An employee's meetings with the management. */
export default function OneMainStaffView({ staffId, staffName, ...whose }: Props) {
  return <History name={withId(staffName, staffId)} fetch={() => call('oneMainStaffsumm', whose)} />
}
