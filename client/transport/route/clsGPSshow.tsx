import { state } from '../../core/person/state.ts'
import { headingOf } from '../../core/school/classInContext.ts'
import { _ } from '../../core/texts/index.ts'
import { RoutePage } from './RoutePage.tsx'

/** A route as its families and its staff open it. */
export default function ClsGPSshow() {
  return <RoutePage id={state.class} title={route => `${headingOf(route)} ${_('clsGPSshow_1', 'Track the Vehicle')}`} />
}
