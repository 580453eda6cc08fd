/*
 * Fetches one student's meetings, limited to the given class, by a server call and leaves the
 * display to History.
 */
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { History, type Person } from './History.tsx'

/** A student's meetings in one class. */
export default function OneMainView({ id, name, classId }: Person & { classId: string }) {
  return <History name={name} fetch={() => call('oneMainsumm', { skl: state.school!, classId, id })} />
}
