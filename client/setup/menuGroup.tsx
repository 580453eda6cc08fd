import { sopt } from '../core/helpers.ts'
import { state } from '../core/state.ts'
import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

/** All that can be done for the class in context. */
export default menuPage(
  'Manage Class',
  () => state.class ?? '',
  () => [
    entry('menuGroup_1', '/classBasic'),
    entry('menuGroup_2', '/classOptions'),
    entry('menuGroup_4', '/resupd5cls'),
    entry('menuGroup_5', '/class4'),
    entry('menuGroup_6', '/timetablemgmt'),
    entry('menuGroup_7', '/class3'),
    entry('menuGroup_8', '/class1main'),
    entry('menuGroup_9', '/class2'),
    entry('menuGroup_10', '/class6'),
    entry('menuGroup_11', '/class7'),
    entry(['Class Plan Current', _('menuGroup_13t')], '/classPlanner'),
    entry('menuGroup_13', '/classPlannerReport'),
    entry('menuGroup_14', '/class9'),
    entry('menuGroup_17', '/inputResults'),
    entry('menuGroup_18', '/classanalyticssingle', sopt('optClassMarksAnalytics')),
    entry('menuGroup_19', '/clsWorklistL'),
    entry('menuGroup_26', '/schlresSearch'),
    entry('menuGroup_20', '/medicaldetail'),
    entry('menuGroup_21', '/smedicalload'),
    entry('menuGroup_22', '/clsapproval'),
    entry('menuGroup_23', '/clsptm'),
    entry('menuGroup_24', '/clsReports'),
    entry('menuGroup_25', '/eventmgmtcls'),
  ],
)
