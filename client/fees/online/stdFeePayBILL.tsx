import { state } from '../../core/person/state.ts'
import { HandOff } from './HandOff.tsx'

export default function StdFeePayBILL() {
  return <HandOff order={state.billdesk} to="billRequestHandler" />
}
