import { allowed } from '../core/person/session.ts'
import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'
import { feeJob } from './jobs.ts'

export default menuPage('Fee Management', 'Menu', () => [
  entry(
    [
      _('menuFee_1', 'Fee Template'),
      _('menuFee_1t', 'Create Fee Templates that can be assigned to a class or a group'),
    ],
    '/feetemplate',
  ),
  entry([_('menuFee_2', 'Manage Fee'), _('menuFee_2t', 'Manage Fee for Students')], '/feemgmt'),
  entry(
    [
      _('menuFee_3', 'Recalc Fee All'),
      _(
        'menuFee_3t',
        'Run this job if you have changed the Fee Templates that is assigned to a group to reflect corrrectly on Student Records',
      ),
    ],
    feeJob,
  ),
  entry(
    [
      _('menuFee_5', 'Other Fee Details'),
      _(
        'menuFee_5t',
        'Use this to load Adhoc payments to a group of students for adjustments like fines, scholarships, etc.',
      ),
    ],
    '/inputdata/11',
  ),
  entry(
    [
      _('menuFee_6', 'Load Fee-Template'),
      _('menuFee_6t', 'Use this to load Fee Templates in Batch mode using Excel Template'),
    ],
    '/inputdata/5',
    allowed(['admin']),
  ),
  entry(
    [
      _('menuFee_7', 'Fee-Report'),
      _(
        'menuFee_7t',
        'Use this option to take Report of fee outstanding at Student and Class level. Excel downloads are also provided to do adhoc analysis',
      ),
    ],
    '/feeRep',
  ),
])
