/*
 * Offers the order for payment by way of ccavRequestHandler.
 */
import { HandOff } from './HandOff.tsx'

export default function StdFeePayCC() {
  return <HandOff to="ccavRequestHandler" />
}
