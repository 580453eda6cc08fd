import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Routes Management', 'Menu', () => [
  entry('menuGPS_1', '/gpsaAdmin'),
  entry('menuGPS_2', '/gpsSearchAdmin'),
  entry('menuGPS_3', '/maps'),
  entry('menuGPS_4', '/manageVehicles'),
  entry('menuGPS_5', '/manageGpsDevice'),
  entry(['Report Bus Route', 'Show Bus Start & Stop Report. With Pick and Drop Report'], '/gpsBusReport1'),
])
