/*
 * Supplies the bus entries for the menu page and the top bar, shown under the feature 'busMenu'.
 */
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Routes Management', 'Menu', () => ({
  shownBy: 'busMenu',
  entries: [
    ['menuGPS_1', '/gpsaAdmin', 'Manage Bus'],
    ['menuGPS_2', '/gpsSearchAdmin'],
    ['menuGPS_3', '/maps'],
    ['menuGPS_4', '/manageVehicles'],
    ['menuGPS_5', '/manageGpsDevice'],
    [['Report Bus Route', 'Show Bus Start & Stop Report. With Pick and Drop Report'], '/gpsBusReport1'],
  ],
}))
