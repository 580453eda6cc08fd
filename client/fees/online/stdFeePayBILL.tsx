/*
 * Offers the order for payment by way of billRequestHandler.
 */
import { HandOff } from './HandOff.tsx'

export default function StdFeePayBILL() {
  return <HandOff to="billRequestHandler" />
}
