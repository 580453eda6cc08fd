import { staff } from '../../contract/access.ts'
import { leaveOffice, staffOffice, studentOffice } from '../../contract/attendance/roles.ts'
import { page, pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  pair('/clsAbsence', { left: 'clsHome', screen: 'clsAbsence', feature: 'takingAttendance' }),
  pair('/clsLeaveApprovals', { left: 'clsHome', screen: 'clsLeaveApprovals', who: staff }),
  page('/clsapproval', { about: 'class', screen: 'clsApproval', who: staff }),
  pair('/stdAttendence', { perhaps: 'record', left: 'stdHome', screen: 'stdAttendence', feature: 'attendance' }),
  pair('/stdAttendenceMain', { about: 'student', left: 'schlHome', screen: 'stdAttendence', feature: 'attendance' }),

  panel('/mattend', { screen: 'menuAttend', who: studentOffice }),
  panel('/admAttendence', { screen: 'schlAttendence', who: studentOffice }),
  page('/repAdminAbs', { screen: 'adminAbs', who: studentOffice }),
  page('/repAdminAbsReport', { screen: 'adminAbsReport', who: studentOffice }),
  panel('/mStdleav', { screen: 'menuStdLeav', who: studentOffice }),
  panel('/managestdleave', { screen: 'stdLeaveAppr', who: studentOffice }),

  pair('/emplAttendance', { left: 'schlHome', screen: 'emplAttendanceshort', who: staffOffice, otherwise: 'refused' }),
  panel('/staffAttendance', { screen: 'emplAttendancelong', who: staffOffice, otherwise: 'refused' }),
  pair('/staffAttend', { about: 'employee', left: 'schlHome', screen: 'staffAttend', who: staff }),
  pair('/staffLeaveRequet', { left: 'staffHome', screen: 'staffLeaveRequet', feature: 'staffLeave', who: staff }),
  pair('/staffLeaveRequetMain', {
    about: 'employee',
    left: 'schlHome',
    screen: 'staffLeaveRequet',
    feature: 'staffLeave',
    who: staff,
  }),

  panel('/mleav', { screen: 'menuLeav', who: leaveOffice }),
  panel('/manageleave', { screen: 'schoolLeave', who: leaveOffice }),
  panel('/schoolleaveone', { screen: 'schoolLeaveDetail', who: leaveOffice, chosenIn: '/manageleave' }),
  panel('/viewleavesapplications', { screen: 'leaveApplications', who: leaveOffice }),
  panel('/repleavesapplications', { screen: 'leaveApplicationsRep', who: leaveOffice }),
  panel('/entleavesapplications', { screen: 'leaveApplicationsEnt', who: leaveOffice }),
]
