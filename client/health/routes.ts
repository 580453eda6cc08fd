import { management, staff } from '../../contract/access.ts'
import { infirmaryOffice } from '../../contract/health/roles.ts'
import { studentOfRecord } from '../core/navigation/addresses.ts'
import { fromPath, page, pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  pair('/infirmStd', { left: 'stdHome', screen: 'infirmStd', feature: 'health' }),
  pair('/infirmClsList', { left: 'clsHome', screen: 'infirmIns', who: staff }),
  pair('/infirmonecls', { left: 'infirmIns', screen: 'infirmOne', who: staff, chosenIn: ['ssele', '/infirmClsList'] }),
  pair('/infirmmain', { left: 'schlHome', screen: 'infirmMain', who: infirmaryOffice }),
  pair('/infirmone', {
    left: 'infirmMain',
    screen: 'infirmOne',
    who: infirmaryOffice,
    chosenIn: ['ssele', '/infirmmain'],
  }),
  pair('/infirmupd', {
    left: 'infirmMain',
    screen: 'infirmUpd',
    who: infirmaryOffice,
    chosenIn: ['ssele', '/infirmmain'],
  }),
  pair('/infirmupddr', {
    left: 'infirmMain',
    screen: 'infirmUpdDr',
    who: infirmaryOffice,
    chosenIn: ['ssele', '/infirmmain'],
  }),
  panel('/menuinfirm', { screen: 'menuInfirm', who: management }),
  page('/infirmadmin', { screen: 'infirmAdmin', who: management }),

  pair('/MedicalShow', { left: 'stdHome', screen: 'MedicalShow', feature: 'health', set: { sselone: undefined } }),
  pair('/MedicalShow1/:_id', {
    left: 'MedicalShow',
    screen: 'MedicalShow1',
    feature: 'health',
    set: fromPath('sselone'),
    ownerOf: studentOfRecord,
  }),
  pair('/classMed', { left: 'clsHome', screen: 'clsMedicallist', feature: 'checkUps', who: staff }),
  page('/medicaldetail', { screen: 'MedicalDetailExt', who: staff, otherwise: 'refused' }),
  page('/smedicalload', { screen: 'smedicalload', who: staff, otherwise: 'refused' }),
]
