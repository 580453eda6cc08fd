/*
 * Fetches one employee's meetings in the current school by a server call and leaves the display to
 * History.
 */
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { History, type Person } from './History.tsx'

/** An employee's meetings with the management. */
export default function OneMainStaffView({ id, name }: Person) {
  return <History name={name} fetch={() => call('oneMainStaffsumm', { skl: state.school!, id })} />
}
