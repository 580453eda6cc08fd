import { hidden, list, record, required, text, yesNo } from '../fields.ts'
import { activeOrNot } from './fleet.ts'

/** How the forms of a route show the fields that it has in common with classes. */
export const routeLooks = {
  status: { label: 'Bus route Status', ...activeOrNot },
  classDescription: { label: 'Bus route Description' },
  busDriver: { label: 'Bus route Driver', input: 'select', choices: { pick: 'teachlist' }, free: true },
  busNo: { label: 'Bus No', input: 'search', choices: { pick: 'vehicles' }, placeholder: 'Select One', free: true },
} as const

export const NewRoute = record({
  _id: text('', hidden),
  schoolID: required(text('', hidden)),
  typeOfClass: text('', hidden),
  class1: required(text('Bus route Code')),
  status: yesNo('', routeLooks.status),
  year: required(text('Year', { input: 'select', choices: { pick: 'years' } })),
  classDescription: text('', routeLooks.classDescription),
  busDriver: list(text(), '', routeLooks.busDriver),
  busNo: text('', routeLooks.busNo),
  busGpsDevice: yesNo('Bus has GPS Device', { input: 'radio' }),
})

/** What the transport office changes of a route in its form. */
export const routeFields = [
  'status',
  'classDescription',
  'classDescriptionLong',
  'busDriver',
  'busNo',
  'busGpsDevice',
] as const

/** Whom and what a route is made of: that office's too, in the same form as the administrators'. */
export const routeLists = ['busStop', 'studentList', 'classTeacher'] as const

export interface NearStop {
  stopName: string
  /** Its route's description and id, where it lies on one. */
  rdesc?: string
  rid?: string
  /** In metres. */
  distance: number
}

export interface PassengerState {
  id: string
  /** The passenger's own class. */
  class1: string
  /** Attendance not taken, present, absent. */
  present: '0' | '1' | '2'
  /** How the passenger has come to class late or gone home already, and leave from school or from the bus. */
  notes: string[]
}
