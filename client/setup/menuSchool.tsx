/*
 * Declares the menu for managing a school: a short group for the school's own record, then a
 * longer one for people, groups, lists, events and the like.
 */
import { menuPage } from '../kit/MenuPage.tsx'

/**
 * An entry is a text key or a pair of title and description, then the address, then an optional
 * wording and optional settings. The campaign entry is the only one with a setting, shownBy. The
 * last entry has no text key and leads to the same address as 'manageInstitute_9'.
 */
export default menuPage('School', 'Menu', () => [
  {
    entries: [
      ['manageInstitute_1', '/school1', 'Contact'],
      ['manageInstitute_2', '/school11', 'Options'],
    ],
  },
  {
    entries: [
      ['manageInstitute_3', '/teacher', 'Manage Employees'],
      ['manageInstitute_4', '/studentupdate', 'Manage Students'],
      ['manageInstitute_5', '/classupdate', 'Manage Groups'],
      [['Manage Department', 'Manage Department Master List'], '/schooldept'],
      [['Manage Location', 'Manage Location List and receivers at the location'], '/schoolloc'],
      ['manageInstitute_6', '/schoolsubject', 'Manage Subjects'],
      ['manageInstitute_7', '/schoolterm', 'Manage Terms'],
      ['manageInstitute_8', '/inputdata/9', 'Manage Time Table'],
      ['manageInstitute_9', '/schooltime'],
      ['manageInstitute_10', '/schoolbadge'],
      ['manageInstitute_11', '/eventmgmt', 'Manage Events'],
      ['manageInstitute_12', '/campaign', 'Manage Campaign', { shownBy: 'campaignMenu' }],
      ['manageInstitute_13', '/inputdatamarks', 'Marks loading'],
      ['manageInstitute_14', '/school3', 'Newsletter'],
      ['manageInstitute_15', '/smsParams'],
      ['manageInstitute_16', '/eventmng'],
      [undefined, '/schooltime', 'Common Timetable'],
    ],
  },
])
