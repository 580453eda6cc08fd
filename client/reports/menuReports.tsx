import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Analytics & Reports', 'Menu', () => [
  entry('menuReports_1', '/repAdminDash'),
  entry('menuReports_2', '/repAdminAbs'),
  entry('menuReports_3', '/repAdminMsgsRejection'),
  entry('menuReports_4', '/apprep'),
  entry('menuReports_5', '/repSMSDash'),
  entry('menuReports_6', '/classanalytics'),
  entry('menuReports_7', '/repStudent'),
  entry('menuReports_8', '/repStudentAdd'),
  entry('menuReports_9', '/repStudentLeft'),
  entry('menuReports_10', '/repStudentSumm'),
  entry('menuReports_11', '/studentSearch'),
  entry('menuReports_12', '/repClassStd'),
  entry('menuReports_13', '/repClassTeach'),
  entry('menuReports_14', '/repClassSumm'),
  entry('menuReports_15', '/repClassReps'),
  entry('menuReports_16', '/repClassIdRep'),
  entry('menuReports_17', '/repTeacher'),
  entry('menuReports_18', '/repTeacherSumm'),
  entry('menuReports_19', '/empSearch'),
  entry(['Class Planner Report', 'Report of Class planner and their status'], '/sklclassplanner'),
])
