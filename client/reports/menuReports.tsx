import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Analytics & Reports', 'Menu', () => [
  entry(
    [_('menuReports_1', 'App Usage Dash'), _('menuReports_1t', 'Dashboard report for application usage like mails')],
    '/repAdminDash',
  ),
  entry(
    [_('menuReports_2', 'Absence Dashboard'), _('menuReports_2t', 'Take out Absence reports, Analytics on Absence')],
    '/repAdminAbs',
  ),
  entry(
    [
      _('menuReports_3', 'Message Rejections'),
      _('menuReports_3t', 'Reports on Messages that were rejected by approvers'),
    ],
    '/repAdminMsgsRejection',
  ),
  entry(
    [
      _('menuReports_4', 'Audit/Application Report'),
      _(
        'menuReports_4t',
        'Audit of data that is entered against Employee, Student and Classes. Check data that is missing.',
      ),
    ],
    '/apprep',
  ),
  entry(
    [
      _('menuReports_5', 'SMS/Voice Report'),
      _('menuReports_5t', 'Check how Voice and SMS is being used by the institute'),
    ],
    '/repSMSDash',
  ),
  entry(
    [
      _('menuReports_6', 'Marks Analytics'),
      _('menuReports_6t', 'Do Analytics on the class, across classes or subjects'),
    ],
    '/classanalytics',
  ),
  entry(
    [
      _('menuReports_7', 'Student List'),
      _('menuReports_7t', 'List Student Information in table format or download in csv format'),
    ],
    '/repStudent',
  ),
  entry(
    [
      _('menuReports_8', 'Student Address List'),
      _('menuReports_8t', 'List Student Address Information in table format or download in csv format'),
    ],
    '/repStudentAdd',
  ),
  entry(
    [_('menuReports_9', 'Left Student List'), _('menuReports_9t', 'List Students who have left the Institute')],
    '/repStudentLeft',
  ),
  entry(
    [
      _('menuReports_10', 'Student Summary'),
      _('menuReports_10t', 'List needs of Special needs students, List Student Class Allocation'),
    ],
    '/repStudentSumm',
  ),
  entry(
    [
      _('menuReports_11', 'Student Search'),
      _('menuReports_11t', 'Search Student and Student Parents for skills, hobbies and other information'),
    ],
    '/studentSearch',
  ),
  entry(
    [
      _('menuReports_12', 'Class Student List'),
      _('menuReports_12t', 'List Students in a class in table format and download in csv format'),
    ],
    '/repClassStd',
  ),
  entry(
    [
      _('menuReports_13', 'Class Teacher List'),
      _('menuReports_13t', 'List Teachers in a class in table format and download in csv format'),
    ],
    '/repClassTeach',
  ),
  entry(
    [
      _('menuReports_14', 'Group Summary Report'),
      _(
        'menuReports_14t',
        'Check Groups and Classes summary report, number of active classes. Number of student teacher Allocated',
      ),
    ],
    '/repClassSumm',
  ),
  entry(
    [
      _('menuReports_15', 'Class/Group Report'),
      _('menuReports_15t', 'Check Groups and Classes Student and Teacher allocation report'),
    ],
    '/repClassReps',
  ),
  entry(
    [
      _('menuReports_16', 'Report for ID creation'),
      _('menuReports_16t', 'Check Groups and Classes Student Information and generate ID data'),
    ],
    '/repClassIdRep',
  ),
  entry(
    [_('menuReports_17', 'Staff List'), _('menuReports_17t', 'List Staff in Table format, download as CSV')],
    '/repTeacher',
  ),
  entry(
    [
      _('menuReports_18', 'Staff Summary Report'),
      _('menuReports_18t', 'List Staff and check their allocation to Groups and classes'),
    ],
    '/repTeacherSumm',
  ),
  entry(
    [
      _('menuReports_19', 'Staff/Employee Search'),
      _('menuReports_19t', 'Search Employees for Skills, hobbies, interests, qualification'),
    ],
    '/empSearch',
  ),
  entry(['Class Planner Report', 'Report of Class planner and their status'], '/sklclassplanner'),
])
