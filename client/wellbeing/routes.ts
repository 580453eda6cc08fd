/*
 * Ties the paths of the wellbeing and campaign screens to their screen names and to the roles that
 * may open them. The names are keys of `Screens`, so a new route needs an entry there too.
 */
import { admin } from '../../contract/access.ts'
import { counsellors } from '../../contract/wellbeing/roles.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * The class report is the one happiness route that admits teachers besides counsellors, and it is
 * a pair with the class's home on the left.
 */
export const routes: Route[] = [
  page('/mhappy', { screen: 'menuHappy', who: counsellors }),
  page('/gdfexcelRep', { screen: 'gdfExcelHappy', who: counsellors }),
  page('/gdfexcelDash', { screen: 'gdfReportHappy', who: counsellors }),
  page('/gdfexcelHealthRep', { screen: 'gdfExcelHealth', who: counsellors }),
  page('/gdfhappyreport1', { screen: 'gdfReportHappy1', who: counsellors }),
  page('/gdfhappyreport2', { screen: 'gdfReportHappy2', who: counsellors }),
  page('/gdfhappyreport3', { screen: 'gdfReportHappy3', who: counsellors }),
  pair('/gdfhappyreport4', { left: 'clsHome', screen: 'gdfReportHappy4', who: [...counsellors, 'teacher'] }),
  page('/gdffeedback', { perhaps: 'record', screen: 'gdfFeedbackHelp', who: counsellors }),

  page('/campaign', { screen: 'camplist', who: admin }),
  page('/campaignone/:record', { screen: 'camplistOne', who: admin }),
  pair('/campaignListRespond', { left: 'schlHome', screen: 'campaignListRespond' }),
  pair('/campaignlaunch/:record', { left: 'schlHome', screen: 'campaignlaunch' }),
]
