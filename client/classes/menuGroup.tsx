/*
 * Builds the menu for the class in context and makes a page of it. An entry is a tuple: a text
 * key, a name with its description, or undefined; then the address; then, for most, a plain label;
 * and last an optional condition, heldBy for roles or shownBy for a named feature. The list is
 * built inside a function, so texts are looked up when the menu is asked for and not when the
 * module loads. Two addresses, /timetablemgmt and /schlresSearch, stand in it twice, so an address
 * does not identify an entry.
 */
import { teaching } from '../../contract/access.ts'
import { state } from '../core/person/state.ts'
import { _ } from '../core/texts/index.ts'
import { type MenuGroup, menuPage } from '../kit/MenuPage.tsx'

/** All that can be done for the class in context. */
export const classMenu = (): MenuGroup[] => [
  {
    entries: [
      [undefined, '/clsHome', 'Class Home'],
      ['menuGroup_1', '/classBasic', 'Group Details', { heldBy: teaching }],
      ['menuGroup_2', '/classOptions', 'Group Options', { heldBy: teaching }],
      ['menuGroup_4', '/resupd5cls', 'Resources'],
      ['menuGroup_5', '/class4', 'Titbits/News', { heldBy: teaching }],
      ['menuGroup_6', '/timetablemgmt'],
      ['menuGroup_7', '/class3', 'Timetable', { heldBy: teaching }],
      [undefined, '/timetablemgmt', 'Timetable - other'],
      ['menuGroup_8', '/class1main', 'Class Students'],
      ['menuGroup_9', '/class2', 'Staff in Class'],
      ['menuGroup_10', '/class6', 'Subjects in Class'],
      ['menuGroup_11', '/class7', 'Terms for Class'],
      [
        ['Class Plan Current', _('menuGroup_13t', 'Manage Class planner entered by Teachers for a class')],
        '/classPlanner',
        'Class Planner Current',
      ],
      ['menuGroup_13', '/classPlannerReport', 'Class Planner Report'],
      ['menuGroup_14', '/class9', 'Diary Reports', { shownBy: 'diaryMenu' }],
    ],
  },
  {
    entries: [
      ['menuGroup_17', '/inputResults', 'Results Entry'],
      ['menuGroup_18', '/classanalyticssingle', 'Class Marks Analytics', { shownBy: 'marksAnalytics' }],
    ],
  },
  {
    entries: [
      ['menuGroup_19', '/clsWorklistL', 'Vazidudez Classwork', { shownBy: 'classwork' }],
      ['menuGroup_26', '/schlresSearch'],
      ['menuGroup_20', '/medicaldetail', 'Medical Results'],
      ['menuGroup_21', '/smedicalload', 'Load Medical Results'],
      ['menuGroup_22', '/clsapproval', 'Request Approval'],
      ['menuGroup_23', '/clsptm', 'PTM & Feedback'],
      [undefined, '/schlresSearch', 'Doc Resources'],
      [undefined, '/schlQuizSearch', 'Quiz Resources'],
      ['menuGroup_24', '/clsReports', 'Reports'],
      ['menuGroup_25', '/eventmgmtcls', 'Events/Reminders'],
    ],
  },
]

/**
 * The class is read through a function for the same reason: it must be the one chosen at the time
 * of the call. classMenu is likewise passed uncalled.
 */
export default menuPage('Manage Class', () => state.class ?? '', classMenu)
