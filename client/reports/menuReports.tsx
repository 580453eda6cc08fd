/*
 * Lays out the menu of reports as sections of links, the first of them without a title. An entry
 * gives the key of its text, the path it opens and the English wording, with optional settings
 * last.
 */
import { menuPage } from '../kit/MenuPage.tsx'

/**
 * The paths have to agree with the route table: `/repStudent` here is the same string as in the
 * reports routes, so renaming one means renaming both. The gate register entry has no text key,
 * and the class planner entry has a pair of texts in its place. Class Marks Analytics also names
 * `schoolAnalyticsMenu` as what it is shown by.
 */
export default menuPage('Analytics & Reports', 'Menu', () => [
  {
    entries: [
      ['menuReports_1', '/repAdminDash', 'App Usage Dashboard'],
      ['menuReports_2', '/repAdminAbs', 'Absence Dashboard'],
      [undefined, '/gateRegisterReport', 'Gate Register Report'],
      ['menuReports_3', '/repAdminMsgsRejection', 'Message Rejection Report'],
      ['menuReports_4', '/apprep', 'Application Data Report'],
      ['menuReports_5', '/repSMSDash', 'SMS/VoiceSMS Report'],
      ['menuReports_6', '/classanalytics', 'Class Marks Analytics', { shownBy: 'schoolAnalyticsMenu' }],
    ],
  },
  {
    title: 'Student',
    entries: [
      ['menuReports_7', '/repStudent', 'Student List'],
      ['menuReports_8', '/repStudentAdd', 'Student Address List'],
      ['menuReports_9', '/repStudentLeft', 'Left Student List'],
      ['menuReports_10', '/repStudentSumm', 'Student Summary'],
      ['menuReports_11', '/studentSearch', 'Student Search'],
    ],
  },
  {
    title: 'Class',
    entries: [
      ['menuReports_12', '/repClassStd', 'Class-Student List'],
      ['menuReports_13', '/repClassTeach', 'Class-Teacher List'],
      ['menuReports_14', '/repClassSumm', 'Class Summary'],
      ['menuReports_15', '/repClassReps', 'Class Reports'],
      ['menuReports_16', '/repClassIdRep'],
    ],
  },
  {
    title: 'Teacher',
    entries: [
      ['menuReports_17', '/repTeacher', 'Staff List'],
      ['menuReports_18', '/repTeacherSumm', 'Staff Summary'],
      ['menuReports_19', '/empSearch', 'Employee Search'],
      [['Class Planner Report', 'Report of Class planner and their status'], '/sklclassplanner'],
    ],
  },
])
