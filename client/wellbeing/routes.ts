import { admin } from '../../contract/access.ts'
import { counsellors } from '../../contract/wellbeing/roles.ts'
import { pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  panel('/mhappy', { screen: 'menuHappy', who: counsellors }),
  panel('/gdfexcelRep', { screen: 'gdfExcelHappy', who: counsellors }),
  panel('/gdfexcelDash', { screen: 'gdfReportHappy', who: counsellors }),
  panel('/gdfexcelHealthRep', { screen: 'gdfExcelHealth', who: counsellors }),
  panel('/gdfhappyreport1', { screen: 'gdfReportHappy1', who: counsellors }),
  panel('/gdfhappyreport2', { screen: 'gdfReportHappy2', who: counsellors }),
  panel('/gdfhappyreport3', { screen: 'gdfReportHappy3', who: counsellors }),
  pair('/gdfhappyreport4', { left: 'clsHome', screen: 'gdfReportHappy4', who: [...counsellors, 'teacher'] }),
  panel('/gdffeedback', { perhaps: 'record', screen: 'gdfFeedbackHelp', who: counsellors }),

  panel('/campaign', { screen: 'camplist', who: admin }),
  panel('/campaignone/:record', { screen: 'camplistOne', who: admin }),
  pair('/campaignListRespond', { left: 'schlHome', screen: 'campaignListRespond' }),
  pair('/campaignlaunch/:record', { left: 'schlHome', screen: 'campaignlaunch' }),
]
