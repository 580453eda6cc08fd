/*
 * Fetches one student's meetings without naming a class, by a server call, and leaves the display
 * to History.
 */
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { History, type Person } from './History.tsx'

/** A student's meetings in all classes. */
export default function OneMainViewStd({ id, name }: Person) {
  return <History name={name} fetch={() => call('oneMainStdsumm', { skl: state.school!, id })} />
}
