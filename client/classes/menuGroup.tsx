import { teaching } from '../../contract/access.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { shows } from '../core/school/features.ts'
import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

/** All that can be done for the class in context. */
export default menuPage(
  'Manage Class',
  () => state.class ?? '',
  () => [
    entry(
      [_('menuGroup_1', 'Group Details'), _('menuGroup_1t', 'Modify, update and change Group/Class details')],
      '/classBasic',
      allowed(teaching),
    ),
    entry(
      [_('menuGroup_2', 'Group Options'), _('menuGroup_2t', 'Change Group options and permissions')],
      '/classOptions',
      allowed(teaching),
    ),
    entry(
      [
        _('menuGroup_4', 'Resources'),
        _('menuGroup_4t', 'Share Attachments or information that will be applicable for the academic year'),
      ],
      '/resupd5cls',
    ),
    entry(
      [_('menuGroup_5', 'Titbits/News'), _('menuGroup_5t', 'Post News and happenings in a Group/Class')],
      '/class4',
      allowed(teaching),
    ),
    entry(
      [_('menuGroup_6', 'Timetable'), _('menuGroup_6t', 'Manage Time table that updates the class calendar')],
      '/timetablemgmt',
    ),
    entry(
      [_('menuGroup_7', 'Timetable - other'), _('menuGroup_7t', 'Manage Time table in free format')],
      '/class3',
      allowed(teaching),
    ),
    entry([_('menuGroup_8', 'Class Students'), _('menuGroup_8t', 'Manage students in a group/class')], '/class1main'),
    entry(
      [_('menuGroup_9', 'Staff in Class'), _('menuGroup_9t', 'Manage Teachers and Staff in a group/class')],
      '/class2',
    ),
    entry([_('menuGroup_10', 'Subjects in Class'), _('menuGroup_10t', 'Manage subjects taught in a class')], '/class6'),
    entry([_('menuGroup_11', 'Terms for Class'), _('menuGroup_11t', 'Manage exam terms for a class')], '/class7'),
    entry(
      ['Class Plan Current', _('menuGroup_13t', 'Manage Class planner entered by Teachers for a class')],
      '/classPlanner',
    ),
    entry(
      [
        _('menuGroup_13', 'Planner for Group'),
        _('menuGroup_13t', 'Manage Class planner entered by Teachers for a class'),
      ],
      '/classPlannerReport',
    ),
    entry([_('menuGroup_14', 'Diary Reports'), _('menuGroup_14t', 'View Reports on Diary Entries')], '/class9'),
    entry([_('menuGroup_17', 'Results Entry'), _('menuGroup_17t', 'Enter results for a class')], '/inputResults'),
    entry(
      [_('menuGroup_18', 'Class Marks Analytics'), _('menuGroup_18t', 'Analyse marks distribution in a class')],
      '/classanalyticssingle',
      shows('marksAnalytics'),
    ),
    entry(
      [_('menuGroup_19', 'Vazidudez Classwork'), _('menuGroup_19t', 'Create Vazidudez content to share to the class')],
      '/clsWorklistL',
    ),
    entry([_('menuGroup_26', 'Doc Resources'), _('menuGroup_26t', 'Select Documents for Class')], '/schlresSearch'),
    entry(
      [_('menuGroup_20', 'Medical Results'), _('menuGroup_20t', 'Enter Medical results of students')],
      '/medicaldetail',
    ),
    entry(
      [
        _('menuGroup_21', 'Load Medical Results'),
        _('menuGroup_21t', 'Load Medical results of students in excel format'),
      ],
      '/smedicalload',
    ),
    entry(
      [
        _('menuGroup_22', 'Request Approval'),
        _('menuGroup_22t', 'Approve Leaves and other requests from the students'),
      ],
      '/clsapproval',
    ),
    entry(
      [_('menuGroup_23', 'PTM & Feedback'), _('menuGroup_23t', 'Create and manage Campaign for feedback for PTM')],
      '/clsptm',
    ),
    entry([_('menuGroup_24', 'Reports'), _('menuGroup_24t', 'Adhoc Reports for the Class')], '/clsReports'),
    entry(
      [_('menuGroup_25', 'Events/Reminders'), _('menuGroup_25t', 'Create Events, Reminder entry on Calendar')],
      '/eventmgmtcls',
    ),
  ],
)
