import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('School', 'Menu', () => [
  entry(
    [_('manageInstitute_1', 'School Contact'), _('manageInstitute_1t', 'Enter School contact details, location maps')],
    '/school1',
  ),
  entry(
    [
      _('manageInstitute_2', 'School Options'),
      _('manageInstitute_2t', 'Customise options for School, set permissions, key values'),
    ],
    '/school11',
  ),
  entry(
    [_('manageInstitute_3', 'Manage Employees'), _('manageInstitute_3t', 'Add, Modify, delete Employee Details')],
    '/teacher',
  ),
  entry(
    [_('manageInstitute_4', 'Manage Students'), _('manageInstitute_4t', 'Add, Modify, delete Student Details')],
    '/studentupdate',
  ),
  entry(
    [_('manageInstitute_5', 'Manage Groups'), _('manageInstitute_5t', 'Add, Modify, delete Groups or Classes')],
    '/classupdate',
  ),
  entry(['Manage Department', 'Manage Department Master List'], '/schooldept'),
  entry(['Manage Location', 'Manage Location List and receivers at the location'], '/schoolloc'),
  entry(
    [_('manageInstitute_6', 'Manage Subjects'), _('manageInstitute_6t', 'Manage Subjects taught in the Institute')],
    '/schoolsubject',
  ),
  entry(
    [_('manageInstitute_7', 'Manage Terms'), _('manageInstitute_7t', 'Define and Manage Terms or Exam Codes')],
    '/schoolterm',
  ),
  entry(
    [_('manageInstitute_8', 'Manage Time Table'), _('manageInstitute_8t', 'Enter Class Timetable in Excel format')],
    '/inputdata/9',
  ),
  entry(
    [
      _('manageInstitute_9', 'Common Timetable'),
      _('manageInstitute_9t', 'Create common timetable for all the classes'),
    ],
    '/schooltime',
  ),
  entry(
    [
      _('manageInstitute_10', 'Manage Badges'),
      _('manageInstitute_10t', 'Define and manage Badges for appreciation, groups and employees'),
    ],
    '/schoolbadge',
  ),
  entry(
    [
      _('manageInstitute_11', 'Manage Events'),
      _('manageInstitute_11t', 'Manage school Calendar for holidays and important events'),
    ],
    '/eventmgmt',
  ),
  entry(
    [
      _('manageInstitute_12', 'Manage Campaign'),
      _('manageInstitute_12t', 'Create and run campaing - memo, feedback, consent'),
    ],
    '/campaign',
  ),
  entry(
    [
      _('manageInstitute_13', 'Marks loading'),
      _(
        'manageInstitute_13t',
        'Use it for loading Marks in the Old format. For new format marks loading use option within Class',
      ),
    ],
    '/inputdatamarks',
  ),
  entry(
    [_('manageInstitute_14', 'Newsletter'), _('manageInstitute_14t', 'Create Newsletter for the School')],
    '/school3',
  ),
  entry(
    [
      _('manageInstitute_15', 'Manage SMS'),
      _('manageInstitute_15t', 'Manage SMS provider and set them to use SMS in your school'),
    ],
    '/smsParams',
  ),
  entry(
    [
      _('manageInstitute_16', 'Manage & Share School Events, Handbook Information'),
      _(
        'manageInstitute_16t',
        'Manage School and Staff Handbook, Share and manage Events that have happenned in the school, Post OnBoarding Information, Rules and Regulations',
      ),
    ],
    '/eventmng',
  ),
])
