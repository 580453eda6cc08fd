import { state } from '../../core/person/state.ts'
import { _ } from '../../core/texts/index.ts'
import { RoutePage } from './RoutePage.tsx'

/** A route as the transport office opens it. */
export default function Gps() {
  return <RoutePage id={state.class} title={() => _('gps_1', 'Bus Information and Route')} />
}
