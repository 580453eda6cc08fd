import { state } from '../../core/person/state.ts'
import { HandOff } from './HandOff.tsx'

export default function StdFeePayCC() {
  return <HandOff order={state.ccavenue} to="ccavRequestHandler" />
}
