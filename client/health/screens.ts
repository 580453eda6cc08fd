/**
 * Lists the screens by name. The typeof import is for the type checker alone and loads no module.
 */
export interface Screens {
  menuInfirm: typeof import('./menuInfirm.tsx')
  infirmStd: 'to come'
  infirmIns: 'to come'
  infirmOne: 'to come'
  infirmMain: 'to come'
  infirmUpd: 'to come'
  infirmUpdDr: 'to come'
  infirmAdmin: 'to come'
  MedicalShow: 'to come'
  MedicalShow1: 'to come'
  clsMedicallist: 'to come'
  MedicalDetailExt: 'to come'
  smedicalload: 'to come'
}
