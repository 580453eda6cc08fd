/*
 * Maps addresses to screens and says who may open them. Most setup pages share `classPage`, which
 * asks for staff and refuses others. The pages refer to these paths by plain strings, as
 * `/class1main` links to `/class1` and that form leads back, so a renamed path has to change there
 * too.
 */
import { admin, staff } from '../../contract/access.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { page, pair, type Route, SmallScreen } from '../core/navigation/route.ts'

/** The pages on which a class, group or bus route is set up. */
const classPage = (path: string, screen: string) =>
  page(path, { screen, about: 'class', who: staff, otherwise: 'refused' })

export const routes: Route[] = [
  pair('/enrollreq', { left: 'schlHome', screen: 'schlEnroll', feature: 'enrolment' }),
  pair('/enrollreqOne/:record', { left: 'schlEnroll', screen: 'schlEnrollOne', feature: 'enrolment' }),

  page('/mgroup', { about: 'class', screen: 'menuGroup', who: staff }),
  classPage('/classBasic', 'classBasic'),
  classPage('/classOptions', 'classOptionsInfo'),
  classPage('/class1', 'classInfo'),
  classPage('/class1main', 'classInfoMain'),
  classPage('/classT', 'classTeacherInfoFormToUpdate'),
  classPage('/class2', 'classTeacherInfo'),
  classPage('/class3', 'Timetable'),
  classPage('/class4', 'classAnnounce'),
  classPage('/class5', 'classRes'),
  classPage('/class6', 'classSubject'),
  classPage('/class7', 'classTerm'),
  classPage('/asmntAreaFD', 'assmentFTD'),
  classPage('/termFTD', 'termFTD'),
  page('/classupdate', { screen: 'classTeacherUpdate', who: admin, otherwise: 'home', perhaps: 'class' }),
  {
    path: '/classUpdateDirect/:class',
    who: transportOffice,
    otherwise: 'refused',
    // Decided when called, by the screen's size at that moment: a small one gets the page alone, a
    // larger one has `gpsMenu1` to its left.
    show: () =>
      SmallScreen.value
        ? { layout: 'basicLayout5', regions: { main: 'classUpdateDirect' } }
        : { layout: 'basicLayout7', regions: { left: 'gpsMenu1', right: 'classUpdateDirect' } },
  },
]
