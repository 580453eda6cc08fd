/**
 * Gives every screen name in the transport routes a type; being types only, it loads no module.
 */
export interface Screens {
  menuGPS: typeof import('./menuGPS.tsx')
  clsGPSshow: 'to come'
  clsGPS: 'to come'
  pickShow: 'to come'
  pickcls: 'to come'
  gpsAll: 'to come'
  gpsSearch: 'to come'
  gps: 'to come'
  maps: 'to come'
  mapsDetail: 'to come'
  mapsAdd: 'to come'
  vehicle: 'to come'
  gpsDevice: 'to come'
  gpsBusReport1: 'to come'
  inputsBus: 'to come'
}
