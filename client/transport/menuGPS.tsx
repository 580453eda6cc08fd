import { type MenuGroup, menuPage } from '../kit/MenuPage.tsx'

/** Also for the top bar. */
export const groups = (): MenuGroup[] => [
  {
    shownBy: 'busMenu',
    entries: [
      ['menuGPS_1', '/gpsaAdmin', 'Manage Bus'],
      ['menuGPS_2', '/gpsSearchAdmin'],
      ['menuGPS_3', '/maps'],
      ['menuGPS_4', '/manageVehicles'],
      ['menuGPS_5', '/manageGpsDevice'],
      [['Report Bus Route', 'Show Bus Start & Stop Report. With Pick and Drop Report'], '/gpsBusReport1'],
    ],
  },
]

export default menuPage('Routes Management', 'Menu', groups)
