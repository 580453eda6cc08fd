import { isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { routeFields, routeLists } from '../../contract/transport/routes.ts'
import { rule } from '../core/rights/rules.ts'
import { busOf } from './fleet.ts'
import { withRates } from './stops.ts'

/** Bus routes are classes. The records that only the transport office has stand with their rules in the files about them. */
export const rules = [
  rule(Classes, {
    read: [{ who: 'signedIn', if: ({ opensClass }, { _id }) => opensClass(_id), fields: ['busGpsDeviceImei'] }],
    update: [{ who: transportOffice, if: (_, aClass) => isRoute(aClass), fields: [...routeFields, ...routeLists] }],
    remove: [{ who: transportOffice, if: (_, aClass) => isRoute(aClass) }],
    stamp: ({ everything }, route, before) => ({
      ...(route.busNo !== before?.busNo && busOf(everything, route)),
      ...(route.busStop !== before?.busStop && { busStop: withRates(everything, route) }),
    }),
  }),
]
