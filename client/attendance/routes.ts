import { staff } from '../../contract/access.ts'
import { leaveOffice, staffOffice, studentOffice } from '../../contract/attendance/roles.ts'
import { page, pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  pair('/clsAbsence', { left: 'clsHome', screen: 'clsAbsence', feature: 'takingAttendance', set: { msgrange: 20 } }),
  pair('/clsLeaveApprovals', { left: 'clsHome', screen: 'clsLeaveApprovals', who: staff }),
  page('/clsapproval', {
    screen: 'clsApproval',
    who: staff,
    set: { ssele1: undefined, filter1: 'ALL', filter2: 'ALL', filter3: 'ALL', filter4: 'ALL' },
  }),
  pair('/stdAttendence', { left: 'stdHome', screen: 'stdAttendence', feature: 'attendance' }),
  pair('/stdAttendenceMain', { left: 'schlHome', screen: 'stdAttendence', feature: 'attendance', needs: 'student' }),

  panel('/mattend', { screen: 'menuAttend', who: studentOffice }),
  panel('/admAttendence', { screen: 'schlAttendence', who: studentOffice, set: { ssele: undefined } }),
  page('/repAdminAbs', { screen: 'adminAbs', who: studentOffice }),
  page('/repAdminAbsReport', { screen: 'adminAbsReport', who: studentOffice }),
  panel('/mStdleav', { screen: 'menuStdLeav', who: studentOffice }),
  panel('/managestdleave', { screen: 'stdLeaveAppr', who: studentOffice }),

  pair('/emplAttendance', {
    left: 'schlHome',
    screen: 'emplAttendanceshort',
    who: staffOffice,
    otherwise: 'refused',
  }),
  panel('/staffAttendance', { screen: 'emplAttendancelong', who: staffOffice, otherwise: 'refused' }),
  pair('/staffAttend', { left: 'schlHome', screen: 'staffAttend', who: staff, needs: 'employee' }),
  pair('/staffLeaveRequet', { left: 'staffHome', screen: 'staffLeaveRequet', feature: 'staffLeave', who: staff }),
  pair('/staffLeaveRequetMain', {
    left: 'schlHome',
    screen: 'staffLeaveRequet',
    feature: 'staffLeave',
    who: staff,
    needs: 'employee',
  }),

  panel('/mleav', { screen: 'menuLeav', who: leaveOffice }),
  panel('/manageleave', { screen: 'schoolLeave', who: leaveOffice }),
  panel('/schoolleaveone', { screen: 'schoolLeaveDetail', who: leaveOffice }),
  panel('/viewleavesapplications', { screen: 'leaveApplications', who: leaveOffice }),
  panel('/repleavesapplications', { screen: 'leaveApplicationsRep', who: leaveOffice }),
  panel('/entleavesapplications', { screen: 'leaveApplicationsEnt', who: leaveOffice }),
]
