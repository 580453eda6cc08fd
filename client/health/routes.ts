/*
 * Ties the addresses of the medical pages to their screens and to the conditions for opening them.
 * A pair names a second screen for the left side, a page has just its own. The conditions are a
 * group of people in who, a feature of the school, or both.
 */
import { management, staff } from '../../contract/access.ts'
import { infirmaryOffice } from '../../contract/health/roles.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * Where chosenIn stands, it is the address whose own screen is this route's left one: /infirmone
 * has infirmMain at its left and /infirmmain shows it. Change the two together. infirmOne serves
 * two addresses, one for staff and one for the infirmary office.
 */
export const routes: Route[] = [
  pair('/infirmStd', { left: 'stdHome', screen: 'infirmStd', feature: 'health' }),
  pair('/infirmClsList', { left: 'clsHome', screen: 'infirmIns', who: staff }),
  pair('/infirmonecls', {
    about: 'class',
    left: 'infirmIns',
    screen: 'infirmOne',
    who: staff,
    chosenIn: '/infirmClsList',
  }),
  pair('/infirmmain', { left: 'schlHome', screen: 'infirmMain', who: infirmaryOffice }),
  pair('/infirmone', { left: 'infirmMain', screen: 'infirmOne', who: infirmaryOffice, chosenIn: '/infirmmain' }),
  pair('/infirmupd', { left: 'infirmMain', screen: 'infirmUpd', who: infirmaryOffice, chosenIn: '/infirmmain' }),
  pair('/infirmupddr', { left: 'infirmMain', screen: 'infirmUpdDr', who: infirmaryOffice, chosenIn: '/infirmmain' }),
  pair('/infirmTests', { left: 'infirmMain', screen: 'infirmTests', who: infirmaryOffice, perhaps: 'class' }),
  page('/menuinfirm', { screen: 'menuInfirm', who: management }),
  page('/infirmadmin', { screen: 'infirmAdmin', who: management }),

  pair('/MedicalShow', { left: 'stdHome', screen: 'MedicalShow', feature: 'health' }),
  pair('/MedicalShow1/:record', { about: 'student', left: 'MedicalShow', screen: 'MedicalShow1', feature: 'health' }),
  pair('/classMed', { left: 'clsHome', screen: 'clsMedicallist', feature: 'checkUps', who: staff }),
  page('/medicaldetail', { about: 'class', screen: 'MedicalDetailExt', who: staff, otherwise: 'refused' }),
  page('/smedicalload', { perhaps: 'class', screen: 'smedicalload', who: staff, otherwise: 'refused' }),
]
