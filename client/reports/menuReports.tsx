import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Analytics & Reports', 'Menu', () => [
  ['menuReports_1', '/repAdminDash'],
  ['menuReports_2', '/repAdminAbs'],
  ['menuReports_3', '/repAdminMsgsRejection'],
  ['menuReports_4', '/apprep'],
  ['menuReports_5', '/repSMSDash'],
  ['menuReports_6', '/classanalytics'],
  ['menuReports_7', '/repStudent'],
  ['menuReports_8', '/repStudentAdd'],
  ['menuReports_9', '/repStudentLeft'],
  ['menuReports_10', '/repStudentSumm'],
  ['menuReports_11', '/studentSearch'],
  ['menuReports_12', '/repClassStd'],
  ['menuReports_13', '/repClassTeach'],
  ['menuReports_14', '/repClassSumm'],
  ['menuReports_15', '/repClassReps'],
  ['menuReports_16', '/repClassIdRep'],
  ['menuReports_17', '/repTeacher'],
  ['menuReports_18', '/repTeacherSumm'],
  ['menuReports_19', '/empSearch'],
  [['Class Planner Report', 'Report of Class planner and their status'], '/sklclassplanner'],
])
