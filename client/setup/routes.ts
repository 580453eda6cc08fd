/*
 * Maps the addresses of the school set-up to their screens and to the roles that may open them.
 */
import { admin, management, superAdmin } from '../../contract/access.ts'
import { tailors } from '../../contract/fees/roles.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * Address and screen names do not always match: '/adminDash' opens adminTemplate, while admindash
 * is reached by '/repAdminDash' and '/dash'. Several addresses may share a screen, as the three
 * beginning with '/smsParams' do, so a change to such a screen touches them all. Most entries ask
 * for admin, but '/schooldress' is for tailors. The '/dash' entry is a pair that names schlHome as
 * its left side.
 */
export const routes: Route[] = [
  page('/msadm', { screen: 'menuAdmin', who: superAdmin }),
  page('/adminDash', { screen: 'adminTemplate', who: superAdmin, otherwise: 'home' }),

  page('/minst', { screen: 'menuSchool', who: admin }),
  page('/mjob', { screen: 'menuJob', who: admin }),
  page('/school1', { screen: 'schoolForm', who: admin, otherwise: 'home' }),
  page('/school11', { screen: 'schoolOptions', who: admin, otherwise: 'home' }),
  page('/school3', { screen: 'schoolAnnoun', who: admin, otherwise: 'home' }),
  page('/schooltime', { screen: 'schooltime', who: admin, otherwise: 'home' }),
  page('/schooldress', { screen: 'schooldress', who: tailors, otherwise: 'home' }),
  page('/schoolsubject', { screen: 'schoolCourse', who: admin }),
  page('/schoolsubjectone', { screen: 'schoolCourse', who: admin }),
  page('/schooldept', { screen: 'schoolDept', who: admin }),
  page('/schoolloc', { screen: 'schoolLoc', who: admin }),
  page('/smsParams', { screen: 'smsParams', who: admin }),
  page('/smsParamsDetail', { screen: 'smsParams', who: admin }),
  page('/smsParamsAdd', { screen: 'smsParams', who: admin }),
  page('/repAdminDash', { screen: 'admindash', who: management }),
  pair('/dash', { left: 'schlHome', screen: 'admindash', who: management, otherwise: 'home' }),
]
