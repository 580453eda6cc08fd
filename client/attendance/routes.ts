/*
 * Lists the addresses of the attendance screens and who may open them. Each entry names its screen
 * by a key of `Screens` in screens.ts, and a `pair` also names the screen at its left. Access is
 * narrowed by `who`, by `feature` or by both.
 */
import { staff } from '../../contract/access.ts'
import { leaveOffice, staffOffice, studentOffice } from '../../contract/attendance/roles.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * One screen can serve two addresses: `stdAttendence` and `staffLeaveRequet` each stand here
 * twice, once beside a home of their own and once beside `schlHome` with an `about`, so a change
 * to such a screen shows at both. Some addresses are also written out in the screens, such as
 * `/repAdminAbsReport` and `/repleavesapplications` in links, and have to change together with the
 * entry here.
 */
export const routes: Route[] = [
  pair('/clsAbsence', { left: 'clsHome', screen: 'clsAbsence', feature: 'takingAttendance' }),
  pair('/clsLeaveApprovals', { left: 'clsHome', screen: 'clsLeaveApprovals', who: staff }),
  page('/clsapproval', { about: 'class', screen: 'clsApproval', who: staff }),
  pair('/stdAttendence', { perhaps: 'record', left: 'stdHome', screen: 'stdAttendence', feature: 'attendance' }),
  pair('/stdAttendenceMain', { about: 'student', left: 'schlHome', screen: 'stdAttendence', feature: 'attendance' }),

  page('/mattend', { screen: 'menuAttend', who: studentOffice }),
  page('/admAttendence', { screen: 'schlAttendence', who: studentOffice }),
  page('/repAdminAbs', { screen: 'adminAbs', who: studentOffice }),
  page('/repAdminAbsReport', { screen: 'adminAbsReport', who: studentOffice }),
  page('/mStdleav', { screen: 'menuStdLeav', who: studentOffice }),
  page('/managestdleave', { screen: 'stdLeaveAppr', who: studentOffice }),

  pair('/emplAttendance', { left: 'schlHome', screen: 'emplAttendanceshort', who: staffOffice, otherwise: 'refused' }),
  page('/staffAttendance', { screen: 'emplAttendancelong', who: staffOffice, otherwise: 'refused' }),
  pair('/staffAttend', { about: 'employee', left: 'schlHome', screen: 'staffAttend', who: staff }),
  pair('/staffLeaveRequet', { left: 'staffHome', screen: 'staffLeaveRequet', feature: 'staffLeave', who: staff }),
  pair('/staffLeaveRequetMain', {
    about: 'employee',
    left: 'schlHome',
    screen: 'staffLeaveRequet',
    feature: 'staffLeave',
    who: staff,
  }),

  page('/mleav', { screen: 'menuLeav', who: leaveOffice }),
  page('/manageleave', { screen: 'schoolLeave', who: leaveOffice }),
  page('/schoolleaveone', { screen: 'schoolLeaveDetail', who: leaveOffice, chosenIn: '/manageleave' }),
  page('/viewleavesapplications', { screen: 'leaveApplications', who: leaveOffice }),
  page('/repleavesapplications', { screen: 'leaveApplicationsRep', who: leaveOffice }),
  page('/entleavesapplications', { screen: 'leaveApplicationsEnt', who: leaveOffice }),
]
