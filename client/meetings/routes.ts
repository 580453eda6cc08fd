/*
 * Maps the addresses of the meeting screens to screen names, together with the conditions for
 * opening them. The screen names are the same as the keys of Screens in screens.ts, so a screen
 * that is added or renamed has to change in both places.
 */
import { admin, management, staff } from '../../contract/access.ts'
import { leaders } from '../../contract/meetings/roles.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * Entries without `who` name no group here, as for /ptmlaunch and /ptmStdRep. A path with :record
 * needs a record in its address.
 */
export const routes: Route[] = [
  page('/clsptm', { about: 'class', screen: 'clsPtm', who: staff }),
  page('/clsptmdetail', { about: 'class', screen: 'clsPtmDetail', who: staff, chosenIn: '/clsptm' }),
  pair('/ptmlaunch/:record', { left: 'schlHome', screen: 'ptmlaunch', otherwise: 'home' }),

  page('/ptmschool', { screen: 'ptmSchool', who: management, otherwise: 'home' }),
  page('/ptmschoolrep/:record', { screen: 'ptmSchoolRep', who: management, otherwise: 'home' }),
  page('/ptmstd', { screen: 'ptmStd', who: admin, otherwise: 'home' }),
  pair('/ptmStdRep', { left: 'stdHome', screen: 'ptmStdRep' }),
  pair('/ptmlink', {
    left: 'schlHome',
    screen: 'ptmSchoolList',
    feature: 'parentMeetings',
    who: staff,
    otherwise: 'home',
  }),
  pair('/ptmSchoolListOne/:record', {
    left: 'schlHome',
    screen: 'ptmSchoolListOne',
    feature: 'parentMeetings',
    who: staff,
    otherwise: 'home',
  }),

  pair('/onemain', { left: 'clsHome', screen: 'oneMain', who: staff }),
  pair('/onemainstaff', { left: 'schlHome', screen: 'oneMainStaff', who: leaders }),
  pair('/onemainstafftile', { about: 'employee', left: 'schlHome', screen: 'oneMainStaffTile', who: staff }),
]
