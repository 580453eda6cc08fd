import { _ } from '../../core/texts/index.ts'
import { entry, menuPage } from '../../kit/MenuPage.tsx'

export default menuPage('Tags Management', 'Define Tags, Allocate to Students, Look at transactions', () => [
  entry(
    [_('menuTag_1', 'Tags Management - Student'), _('menuTag_1t', 'Assign/Allocate Tags to students.')],
    '/inputdata/63',
  ),
  entry(
    [_('menuTag_2', 'Tags Management - Staff'), _('menuTag_2t', 'Assign/Allocate Tags to students.')],
    '/inputdata/64',
  ),
  entry([_('menuTag_3', 'Tags List - Student'), _('menuTag_3t', 'List Tags of students.')], '/idliststd'),
  entry([_('menuTag_4', 'Tags List - Staff'), _('menuTag_4t', 'List Tags of staff.')], '/idlistemp'),
  entry(
    [_('menuTag_5', 'Reports/Analytics - Student'), _('menuTag_5t', 'Reports and Analytics on Tag Swipe')],
    '/idreport1',
  ),
  entry(
    [_('menuTag_6', 'Reports/Analytics - Staff'), _('menuTag_6t', 'Reports and Analytics on Tag Swipe')],
    '/idreport2',
  ),
])
