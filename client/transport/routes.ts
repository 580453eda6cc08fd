/*
 * Binds the addresses of the transport part to their screens and says who may open them. The
 * screen names are the keys of the Screens interface, and several addresses can share one screen.
 */
import { staff } from '../../contract/access.ts'
import { transportOffice as office } from '../../contract/transport/roles.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * Two addresses lead to clsGPSshow on purpose: RouteTabs compares the route's name with
 * clsGPSshowMain to hide its tools, so renaming that one would bring them back. The office's
 * overview, search and route screens are likewise listed twice, once as a pair with something on
 * the left and once as a page.
 */
export const routes: Route[] = [
  pair('/clsGPSshow', { left: 'clsHome', screen: 'clsGPSshow', feature: 'busTracking' }),
  pair('/clsGPSshowMain', { about: 'class', left: 'schlHome', screen: 'clsGPSshow' }),
  pair('/clsGPS', { left: 'schlHome', screen: 'clsGPS', who: ['driver'] }),
  pair('/pickShow', { left: 'stdHome', screen: 'pickShow', feature: 'pickUps' }),
  pair('/pickupcls', { left: 'clsHome', screen: 'pickcls', who: staff }),

  pair('/gpsa', { left: 'schlHome', screen: 'gpsAll', feature: 'busMap', who: office, otherwise: 'refused' }),
  pair('/gpsSearch', { left: 'schlHome', screen: 'gpsSearch', who: office, otherwise: 'refused' }),
  pair('/gps/:class', { left: 'schlHome', screen: 'gps', who: office, otherwise: 'refused' }),

  page('/mmaps', { screen: 'menuGPS', who: office }),
  page('/gpsaAdmin', { screen: 'gpsAll', who: office, otherwise: 'refused' }),
  page('/gpsSearchAdmin', { screen: 'gpsSearch', who: office, otherwise: 'refused' }),
  page('/gpsAdmin/:class', { screen: 'gps', who: office, otherwise: 'refused' }),
  page('/maps', { screen: 'maps', who: office }),
  page('/mapsDetail', { screen: 'mapsDetail', who: office, chosenIn: '/maps' }),
  page('/mapsAdd', { screen: 'mapsAdd', who: office }),
  page('/manageVehicles', { screen: 'vehicle', who: office, otherwise: 'refused' }),
  page('/manageGpsDevice', { screen: 'gpsDevice', who: office, otherwise: 'refused' }),
  page('/gpsBusReport1', { screen: 'gpsBusReport1', who: office }),
  page('/gpsinputdatai/:record', { about: 'class', screen: 'inputsBus', who: office, otherwise: 'refused' }),
]
