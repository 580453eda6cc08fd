import { admin, management, staff } from '../../contract/access.ts'
import { leaders } from '../../contract/meetings/roles.ts'
import { fromPath, page, pair, type Route } from '../core/navigation/route.ts'

const all = { ssele1: undefined, filter1: 'ALL', filter2: 'ALL', filter3: 'ALL', filter4: 'ALL' }

export const routes: Route[] = [
  page('/clsptm', { screen: 'clsPtm', who: staff, needs: 'class', set: all }),
  page('/clsptmdetail', { screen: 'clsPtmDetail', who: staff, set: all }),
  pair('/ptmlaunch/:id', { left: 'schlHome', screen: 'ptmlaunch', otherwise: 'home', set: fromPath('ssele') }),

  page('/ptmschool', { screen: 'ptmSchool', who: management, otherwise: 'home' }),
  page('/ptmschoolrep/:id', { screen: 'ptmSchoolRep', who: management, otherwise: 'home', set: fromPath('ssele') }),
  page('/ptmstd', { screen: 'ptmStd', who: admin, otherwise: 'home' }),
  pair('/ptmStdRep', { left: 'stdHome', screen: 'ptmStdRep' }),
  pair('/ptmlink', {
    left: 'schlHome',
    screen: 'ptmSchoolList',
    feature: 'parentMeetings',
    who: staff,
    otherwise: 'home',
  }),
  pair('/ptmSchoolListOne/:id', {
    left: 'schlHome',
    screen: 'ptmSchoolListOne',
    feature: 'parentMeetings',
    who: staff,
    otherwise: 'home',
    set: fromPath('ssele'),
  }),

  pair('/onemain', { left: 'clsHome', screen: 'oneMain', who: staff }),
  pair('/onemainstaff', { left: 'schlHome', screen: 'oneMainStaff', who: leaders }),
  pair('/onemainstafftile', { left: 'schlHome', screen: 'oneMainStaffTile', who: staff, needs: 'employee' }),
]
