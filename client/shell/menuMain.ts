import { management, type Role } from '../../contract/access.ts'
import { librarians } from '../../contract/library/roles.ts'
import { counsellors } from '../../contract/wellbeing/roles.ts'
import { _ } from '../core/texts/index.ts'
import type { Words } from '../kit/MenuPage.tsx'

/** The areas of school administration: whose work each is, and the page that leads on. */
export const menuMain = (): [heldBy: readonly Role[], words: Words, to: string][] => [
  [
    ['super-admin'],
    [_('otherMenu_0', 'Super Admin Menu'), _('otherMenu_0t', 'Create School, Manage Users, Options for School')],
    '/msadm',
  ],
  [
    ['admin'],
    [_('otherMenu_1', 'Manage Institute'), _('otherMenu_1t', 'Student, Group, Employee, Terms, Subject, Management')],
    '/minst',
  ],
  [
    ['admin'],
    [
      _('otherMenu_2', 'Access Management'),
      _(
        'otherMenu_2t',
        'Create, Manage and give access to UserIds. Check how users are accessing applications and the number of users',
      ),
    ],
    '/maccess',
  ],
  [
    ['admin'],
    [
      _('otherMenu_3', 'Website/OnBoarding'),
      _('otherMenu_3t', 'Manage School Website to share information about school to Parents and public.'),
    ],
    '/mweb',
  ],
  [management, [_('otherMenu_4', 'Analytics & Reports'), _('otherMenu_4t', 'Run key reports and Analytics')], '/mrep'],
  [counsellors, ['Happy/Covid', 'Happiness and Health data capture and management'], '/mhappy'],
  [
    ['gpsadmin', 'schoolmgmt'],
    [_('otherMenu_5', 'Bus Route Management'), _('otherMenu_5t', 'Manage Bus Routes in the School, GPS Tracking, etc')],
    '/mmaps',
  ],
  [['finance'], [_('otherMenu_6', 'Fee Management'), _('otherMenu_6t', 'Manage Fee, Fee Templates')], '/mfee'],
  [
    ['inventory'],
    [
      _('otherMenu_7', 'Inventory Management'),
      _('otherMenu_7t', 'Simple Inventory Management to Track distibution of items to Students'),
    ],
    '/minv',
  ],
  [
    ['admin'],
    [_('otherMenu_8', 'Adhoc Jobs'), _('otherMenu_8t', 'Run Adhoc Jobs for notification and data consolidation')],
    '/mjob',
  ],
  [
    ['leaveappr'],
    [_('otherMenu_9', 'Employee Leave Management'), _('otherMenu_9t', 'Define Employee Rules and Manage them.')],
    '/mleav',
  ],
  [
    ['attendancestd'],
    [_('otherMenu_10', 'Student Leave Management'), _('otherMenu_10t', 'Approve Student Leaves centrally')],
    '/mStdleav',
  ],
  [
    ['admissions'],
    [_('otherMenu_11', 'Admissions Management'), _('otherMenu_11t', 'Create Admission site and manage admissions')],
    '/madm',
  ],
  [
    ['admin'],
    [_('otherMenu_12', 'Rewards Management'), _('otherMenu_12t', 'Manage Badges, points and awards')],
    '/mrew',
  ],
  [
    ['attendancestd'],
    [_('otherMenu_13', 'Student Attendance'), _('otherMenu_13t', 'Take and Manage Attendance centrally')],
    '/mattend',
  ],
  [
    ['attendanceemp'],
    [_('otherMenu_14', 'Staff Attendance'), _('otherMenu_14t', 'Take Staff attendance')],
    '/staffAttendance',
  ],
  [
    ['tailor'],
    [
      _('otherMenu_15', 'Uniform Management'),
      _(
        'otherMenu_15t',
        'Take and record measurements for students for Uniforms. Allow ordering and estimate the Uniforms required.',
      ),
    ],
    '/muniform',
  ],
  [
    management,
    [
      _('otherMenu_16', 'Tags Management'),
      _('otherMenu_16t', 'Assign/Allocate Tags to students, Analyse Tag transaction'),
    ],
    '/mtag',
  ],
  [
    management,
    [
      _('otherMenu_17', 'Image Gallery'),
      _('otherMenu_17t', 'Create and Manage Image gallery for the Class and Students'),
    ],
    '/imggalupdt',
  ],
  [management, [_('otherMenu_18', 'Medical Events'), _('otherMenu_18t', 'Manage Medical Events')], '/menuinfirm'],
  [
    management,
    [_('otherMenu_19', 'School PTM'), _('otherMenu_19t', 'School PTM Attendance and General Remarks')],
    '/ptmschool',
  ],
  [management, ['Gate Register', 'Gate Register entry'], '/gateRec'],
  [librarians, ['Library', 'Manage School Library online'], '/mlibrary'],
]
