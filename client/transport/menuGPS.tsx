import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Routes Management', 'Menu', () => [
  entry(
    [_('menuGPS_1', 'Bus Routes'), _('menuGPS_1t', 'Define and Manage Routes of the Buses, Students, etc')],
    '/gpsaAdmin',
  ),
  entry(
    [_('menuGPS_2', 'Route Search'), _('menuGPS_2t', 'Search route closest to a coordinate or a place')],
    '/gpsSearchAdmin',
  ),
  entry([_('menuGPS_3', 'Manage Stops'), _('menuGPS_3t', 'Define Stops served by the routes')], '/maps'),
  entry([_('menuGPS_4', 'Manage Vehicles'), _('menuGPS_4t', 'Manage Vehicles in the Institute')], '/manageVehicles'),
  entry([_('menuGPS_5', 'Manage GPS'), _('menuGPS_5t', 'Define GPS devices installed on Vehicle')], '/manageGpsDevice'),
  entry(['Report Bus Route', 'Show Bus Start & Stop Report. With Pick and Drop Report'], '/gpsBusReport1'),
])
