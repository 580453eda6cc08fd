import { teaching } from '../../contract/access.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { _ } from '../core/texts/index.ts'
import { menuPage } from '../kit/MenuPage.tsx'

/** All that can be done for the class in context. */
export default menuPage(
  'Manage Class',
  () => state.class ?? '',
  () => [
    ['menuGroup_1', '/classBasic', allowed(teaching)],
    ['menuGroup_2', '/classOptions', allowed(teaching)],
    ['menuGroup_4', '/resupd5cls'],
    ['menuGroup_5', '/class4', allowed(teaching)],
    ['menuGroup_6', '/timetablemgmt'],
    ['menuGroup_7', '/class3', allowed(teaching)],
    ['menuGroup_8', '/class1main'],
    ['menuGroup_9', '/class2'],
    ['menuGroup_10', '/class6'],
    ['menuGroup_11', '/class7'],
    [
      ['Class Plan Current', _('menuGroup_13t', 'Manage Class planner entered by Teachers for a class')],
      '/classPlanner',
    ],
    ['menuGroup_13', '/classPlannerReport'],
    ['menuGroup_14', '/class9'],
    ['menuGroup_17', '/inputResults'],
    ['menuGroup_18', '/classanalyticssingle'],
    ['menuGroup_19', '/clsWorklistL'],
    ['menuGroup_26', '/schlresSearch'],
    ['menuGroup_20', '/medicaldetail'],
    ['menuGroup_21', '/smedicalload'],
    ['menuGroup_22', '/clsapproval'],
    ['menuGroup_23', '/clsptm'],
    ['menuGroup_24', '/clsReports'],
    ['menuGroup_25', '/eventmgmtcls'],
  ],
)
