/**
 * Ties the key of each attendance screen to a type, for the type checker alone: `typeof
 * import(...)` loads no module at run time. The keys are the `screen` names of routes.ts, so
 * renaming one touches both files.
 */
export interface Screens {
  clsAbsence: typeof import('./clsAbsence.tsx')
  clsApproval: typeof import('./clsApproval.tsx')
  clsLeaveApprovals: typeof import('./clsLeaveApprovals.tsx')
  menuAttend: typeof import('./menuAttend.tsx')
  menuLeav: typeof import('./menuLeav.tsx')
  menuStdLeav: typeof import('./menuStdLeav.tsx')
  stdAttendence: typeof import('./stdAttendence.tsx')
  schlAttendence: 'to come'
  adminAbs: 'to come'
  adminAbsReport: 'to come'
  stdLeaveAppr: 'to come'
  emplAttendanceshort: 'to come'
  emplAttendancelong: 'to come'
  staffAttend: 'to come'
  staffLeaveRequet: 'to come'
  schoolLeave: 'to come'
  schoolLeaveDetail: 'to come'
  leaveApplications: 'to come'
  leaveApplicationsRep: 'to come'
  leaveApplicationsEnt: 'to come'
}
