/*
 * Draws a plain menu of links to the pages for routes, stops, vehicles and GPS devices; each
 * address is also the key of its list item, so it must stay unique.
 */
import { Page } from '../../kit/Page.tsx'

const links = {
  'Manage Routes': '/gpsaAdmin',
  'Search a Route': '/gpsSearchAdmin',
  'Manage Stops': '/maps',
  'Manage Vehicles': '/manageVehicles',
  'Manage GPS Devices': '/manageGpsDevice',
}

/** Stands beside the editor of a bus route. */
export default function GpsMenu1() {
  return (
    <Page title="Bus Route Management">
      <ul class="menu w-full rounded-box bg-base-100 text-base">
        {Object.entries(links).map(([label, address]) => (
          <li key={address}>
            <a class="py-2.5" href={address}>
              {label}
            </a>
          </li>
        ))}
      </ul>
    </Page>
  )
}
