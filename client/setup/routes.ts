import { admin, management, staff, superAdmin } from '../../contract/access.ts'
import { feeOffice, tailors } from '../../contract/fees/roles.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { page, pair, panel, type Route, SmallScreen } from '../core/navigation/route.ts'
import type { PageName } from '../core/navigation/screens.ts'

/** Whoever loads sheets: each kind of sheet belongs to one of these offices. */
const loaders = ['finance', 'inventory', 'tailor', ...management] as const

/** The pages on which a class, group or bus route is set up. */
const classPage = (path: string, screen: PageName) =>
  page(path, { screen, about: 'class', who: staff, otherwise: 'refused', subscribe: () => [['classes1']] })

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
  page('/feetemplate', { perhaps: 'record', screen: 'feeTemplateUpd', who: feeOffice, otherwise: 'home' }),
  page('/repAdminDash', { screen: 'admindash', who: management }),
  pair('/dash', { left: 'schlHome', screen: 'admindash', who: management, otherwise: 'home' }),

  pair('/enrollreq', { left: 'schlHome', screen: 'schlEnroll', feature: 'enrolment' }),
  pair('/enrollreqOne/:record', { about: 'record', left: 'schlEnroll', screen: 'schlEnrollOne', feature: 'enrolment' }),

  panel('/mgroup', { about: 'class', screen: 'menuGroup', who: staff }),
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
  page('/classupdate', {
    screen: 'classTeacherUpdate',
    who: admin,
    otherwise: 'home',
    perhaps: 'class',
    subscribe: () => [['classes1']],
  }),
  {
    path: '/classUpdateDirect/:class',
    about: 'class',
    who: transportOffice,
    otherwise: 'refused',
    show: () =>
      SmallScreen.value
        ? { layout: 'basicLayout5', regions: { main: 'classUpdateDirect' } }
        : { layout: 'basicLayout7', regions: { left: 'gpsMenu1', right: 'classUpdateDirect' } },
  },

  page('/inputdata/:record', { about: 'record', screen: 'inputs', who: loaders, otherwise: 'home' }),
  page('/inputdatacls/:record', { about: ['class', 'record'], screen: 'inputsCls', who: staff, otherwise: 'home' }),
  panel('/gpsinputdata/:record', { about: 'record', screen: 'inputs', who: transportOffice, otherwise: 'refused' }),
  page('/inputdatamarks', { screen: 'marks', who: admin, otherwise: 'home' }),
  page('/eventsL', { screen: 'eventsL', who: admin, otherwise: 'home' }),
]
