import { admin, management, staff, superAdmin } from '../../contract/access.ts'
import { feeOffice, tailors } from '../../contract/fees/roles.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { fromPath, page, pair, panel, type Route, SmallScreen } from '../core/navigation/route.ts'
import type { PageName } from '../core/navigation/screens.ts'

/** Whoever loads sheets: each kind of sheet belongs to one of these offices. */
const loaders = ['finance', 'inventory', 'tailor', ...management] as const

/** The pages on which a class, group or bus route is set up. */
const classPage = (path: string, screen: PageName) =>
  page(path, { screen, who: staff, otherwise: 'refused', needs: 'class', subscribe: () => [['classes1']] })

export const routes: Route[] = [
  panel('/msadm', { screen: 'menuAdmin', who: superAdmin }),
  page('/adminDash', { screen: 'adminTemplate', who: superAdmin, otherwise: 'home', set: { ssele: undefined } }),

  panel('/minst', { screen: 'menuSchool', who: admin }),
  panel('/mjob', { screen: 'menuJob', who: admin }),
  page('/school1', { screen: 'schoolForm', who: admin, otherwise: 'home' }),
  page('/school11', { screen: 'schoolOptions', who: admin, otherwise: 'home' }),
  page('/school3', { screen: 'schoolAnnoun', who: admin, otherwise: 'home' }),
  page('/schooltime', { screen: 'schooltime', who: admin, otherwise: 'home' }),
  page('/schooldress', { screen: 'schooldress', who: tailors, otherwise: 'home' }),
  panel('/schoolsubject', { screen: 'schoolCourse', who: admin, set: { ssele: undefined } }),
  panel('/schoolsubjectone', { screen: 'schoolCourse', who: admin }),
  panel('/schooldept', { screen: 'schoolDept', who: admin, set: { ssele: undefined } }),
  panel('/schoolloc', { screen: 'schoolLoc', who: admin, set: { ssele: undefined } }),
  panel('/smsParams', { screen: 'smsParams', who: admin }),
  panel('/smsParamsDetail', { screen: 'smsParams', who: admin }),
  panel('/smsParamsAdd', { screen: 'smsParams', who: admin }),
  page('/feetemplate', { screen: 'feeTemplateUpd', who: feeOffice, otherwise: 'home' }),
  page('/repAdminDash', { screen: 'admindash', who: management }),
  pair('/dash', { left: 'schlHome', screen: 'admindash', who: management, otherwise: 'home' }),

  pair('/enrollreq', { left: 'schlHome', screen: 'schlEnroll', feature: 'enrolment', set: { ssele1: undefined } }),
  pair('/enrollreqOne/:_id', {
    left: 'schlEnroll',
    screen: 'schlEnrollOne',
    feature: 'enrolment',
    set: fromPath('ssele1'),
  }),

  panel('/mgroup', { screen: 'menuGroup', who: staff }),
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
    set: { classname: undefined },
    subscribe: () => [['classes1']],
  }),
  {
    path: '/classUpdateDirect/:_id',
    who: transportOffice,
    otherwise: 'refused',
    set: at => ({ ...fromPath('class', 'classname', 'rolec')(at), isGpsMain: true }),
    show: () =>
      SmallScreen.value
        ? { layout: 'basicLayout5', regions: { main: 'classUpdateDirect' } }
        : { layout: 'basicLayout7', regions: { left: 'gpsMenu1', right: 'classUpdateDirect' } },
  },

  page('/inputdata/:_id', { screen: 'inputs', who: loaders, otherwise: 'home', set: fromPath('iselect') }),
  page('/inputdatacls/:_id', { screen: 'inputsCls', who: staff, otherwise: 'home', set: fromPath('iselect') }),
  panel('/gpsinputdata/:_id', {
    screen: 'inputs',
    who: transportOffice,
    otherwise: 'refused',
    set: fromPath('iselect'),
  }),
  page('/inputdatamarks', { screen: 'marks', who: admin, otherwise: 'home' }),
  page('/eventsL', { screen: 'eventsL', who: admin, otherwise: 'home' }),
]
