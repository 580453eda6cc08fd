/**
 * Holds the names of the meeting screens that routes.ts uses, with one placeholder type for each.
 */
export interface Screens {
  clsPtm: 'to come'
  clsPtmDetail: 'to come'
  ptmlaunch: 'to come'
  ptmSchool: 'to come'
  ptmSchoolRep: 'to come'
  ptmStd: 'to come'
  ptmStdRep: 'to come'
  ptmSchoolList: 'to come'
  ptmSchoolListOne: 'to come'
  oneMain: 'to come'
  oneMainStaff: 'to come'
  oneMainStaffTile: 'to come'
}
