import { staff } from '../../contract/access.ts'
import { transportOffice as office } from '../../contract/transport/roles.ts'
import { fromPath, type Place, pair, panel, type Route } from '../core/navigation/route.ts'

const onBus = (at: Place) => ({ ...fromPath('class')(at), isGpsMain: false })

export const routes: Route[] = [
  pair('/clsGPSshow', { left: 'clsHome', screen: 'clsGPSshow', feature: 'busTracking', set: { isGpsMain: false } }),
  pair('/clsGPSshowMain', { left: 'schlHome', screen: 'clsGPSshow', needs: 'class', set: { isGpsMain: true } }),
  pair('/clsGPS', { left: 'schlHome', screen: 'clsGPS', who: ['driver'] }),
  pair('/pickShow', { left: 'stdHome', screen: 'pickShow', feature: 'pickUps' }),
  pair('/pickupcls', { left: 'clsHome', screen: 'pickcls', who: staff }),

  pair('/gpsa', {
    left: 'schlHome',
    screen: 'gpsAll',
    feature: 'busMap',
    who: office,
    otherwise: 'refused',
    set: { isGpsMain: false, toggleStatus: false },
  }),
  pair('/gpsSearch', {
    left: 'schlHome',
    screen: 'gpsSearch',
    who: office,
    otherwise: 'refused',
    set: { isGpsMain: false },
  }),
  pair('/gps/:_id', { left: 'schlHome', screen: 'gps', who: office, otherwise: 'refused', set: onBus }),

  panel('/mmaps', { screen: 'menuGPS', who: office }),
  panel('/gpsaAdmin', {
    screen: 'gpsAll',
    who: office,
    otherwise: 'refused',
    set: { isGpsMain: true, toggleStatus: false },
  }),
  panel('/gpsSearchAdmin', { screen: 'gpsSearch', who: office, otherwise: 'refused', set: { isGpsMain: true } }),
  panel('/gpsAdmin/:_id', { screen: 'gps', who: office, otherwise: 'refused', set: onBus }),
  panel('/maps', { screen: 'maps', who: office }),
  panel('/mapsDetail', { screen: 'mapsDetail', who: office }),
  panel('/mapsAdd', { screen: 'mapsAdd', who: office }),
  panel('/manageVehicles', { screen: 'vehicle', who: office, otherwise: 'refused', set: { isGpsMain: true } }),
  panel('/manageGpsDevice', { screen: 'gpsDevice', who: office, otherwise: 'refused', set: { isGpsMain: true } }),
  panel('/gpsBusReport1', { screen: 'gpsBusReport1', who: office }),
  panel('/gpsinputdatai/:_id', {
    screen: 'inputsBus',
    needs: 'class',
    who: office,
    otherwise: 'refused',
    set: fromPath('iselect'),
  }),
]
