import { group, hidden, place, record, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'
import { StopPoint } from '../setup/classyear.ts'

export const SchlBusStop = record({
  schoolID: text('', hidden),
  code: text('Bus Stop Code'),
  stopName: text('Stop Name'),
  rates: text('Bus Fee/Charges per month'),
  loc: group(StopPoint, 'JSON Location', hidden),
  locationOveride: yesNo('Overide Location with manual Entry'),
  locationS: text('Type your Location Coordinates'),
  location: place('Select your Location'),
})
export const BusStops = kind('SchoolOther', { type: 'map' }, 'schoolID', SchlBusStop)
export type SchlBusStop = RecordOfKind<typeof BusStops>
