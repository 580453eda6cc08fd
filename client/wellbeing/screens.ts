/**
 * Gives each screen name of the routes, and `gdfMain`, its module's type or 'to come'; as a type,
 * it loads nothing at run time.
 */
export interface Screens {
  gdfMain: typeof import('./gdfMain.tsx')
  menuHappy: typeof import('./menuHappy.tsx')
  gdfExcelHappy: 'to come'
  gdfReportHappy: 'to come'
  gdfExcelHealth: 'to come'
  gdfReportHappy1: 'to come'
  gdfReportHappy2: 'to come'
  gdfReportHappy3: 'to come'
  gdfReportHappy4: 'to come'
  gdfFeedbackHelp: 'to come'
  camplist: 'to come'
  camplistOne: 'to come'
  campaignListRespond: 'to come'
  campaignlaunch: 'to come'
}
