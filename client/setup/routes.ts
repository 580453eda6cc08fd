import { admin, management, superAdmin } from '../../contract/access.ts'
import { tailors } from '../../contract/fees/roles.ts'
import { page, pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  panel('/msadm', { screen: 'menuAdmin', who: superAdmin }),
  page('/adminDash', { screen: 'adminTemplate', who: superAdmin, otherwise: 'home' }),

  panel('/minst', { screen: 'menuSchool', who: admin }),
  panel('/mjob', { screen: 'menuJob', who: admin }),
  page('/school1', { screen: 'schoolForm', who: admin, otherwise: 'home' }),
  page('/school11', { screen: 'schoolOptions', who: admin, otherwise: 'home' }),
  page('/school3', { screen: 'schoolAnnoun', who: admin, otherwise: 'home' }),
  page('/schooltime', { screen: 'schooltime', who: admin, otherwise: 'home' }),
  page('/schooldress', { screen: 'schooldress', who: tailors, otherwise: 'home' }),
  panel('/schoolsubject', { screen: 'schoolCourse', who: admin }),
  panel('/schoolsubjectone', { screen: 'schoolCourse', who: admin }),
  panel('/schooldept', { screen: 'schoolDept', who: admin }),
  panel('/schoolloc', { screen: 'schoolLoc', who: admin }),
  panel('/smsParams', { screen: 'smsParams', who: admin }),
  panel('/smsParamsDetail', { screen: 'smsParams', who: admin }),
  panel('/smsParamsAdd', { screen: 'smsParams', who: admin }),
  page('/repAdminDash', { screen: 'admindash', who: management }),
  pair('/dash', { left: 'schlHome', screen: 'admindash', who: management, otherwise: 'home' }),
]
