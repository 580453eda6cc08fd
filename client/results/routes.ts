/*
 * Ties the addresses for terms, marks, analyses and printed results to the screens they show and
 * to who may open them. Most rows are plain data built by page, pair, print or handedPage. The one
 * exception is the detailed analysis, whose show decides at the time of the visit between waiting,
 * drawing and sending the visitor to another address.
 */
import { admin, management, staff } from '../../contract/access.ts'
import { handedPage } from '../core/navigation/printing.ts'
import { page, pair, print, type Route } from '../core/navigation/route.ts'
import { allowed } from '../core/person/session.ts'
import { groundLData } from '../core/service/deviceStore.ts'
import { lastAnalysis } from './analytics/lastAnalysis.ts'

/**
 * Kept apart from the list because its row below replaces show and still needs the one built here.
 */
const analysis = page('/classanalyticsResult', { screen: 'resultAnalyticsDetail', who: staff, otherwise: 'home' })

/**
 * Each chosenIn repeats the path of another row in this list, so renaming that path means changing
 * it in both places.
 */
export const routes: Route[] = [
  page('/schoolterm', { screen: 'schoolAssess', who: admin }),
  page('/schooltermone', { screen: 'schoolAssessDetail', who: admin, chosenIn: '/schoolterm' }),

  pair('/intResults', { left: 'clsHome', screen: 'clsResults', who: staff }),
  page('/inputResults', { about: 'class', screen: 'clsResults', who: staff, otherwise: 'refused' }),
  page('/inputResultsOne/:record', { about: 'class', screen: 'clsResultsOne', who: staff, otherwise: 'refused' }),
  page('/intResultsAdd', { about: 'class', screen: 'intMark', who: staff, otherwise: 'refused' }),
  page('/intResultsUpd', {
    about: 'class',
    screen: 'intMarkUpdate',
    who: staff,
    otherwise: 'refused',
    chosenIn: '/inputResults',
  }),

  page('/classanalytics', { screen: 'resultAnalytics', who: management, otherwise: 'home' }),
  page('/classanalyticssingle', {
    about: 'class',
    screen: 'resultAnalytics',
    feature: 'marksAnalytics',
    who: staff,
    otherwise: 'refused',
  }),
  {
    ...analysis,
    // Undefined until groundLData has loaded, so neither the screen nor another address is chosen
    // too early.
    show: at => {
      if (!groundLData.loaded.value) return undefined
      if (lastAnalysis()) return analysis.show(at)
      // A string sends the visitor on to that address. The choice follows the rows above:
      // '/classanalytics' is for management alone, '/classanalyticssingle' for staff.
      return allowed(management) ? '/classanalytics' : '/classanalyticssingle'
    },
  },

  pair('/stdResults', { left: 'stdHome', screen: 'stdResults', feature: 'results' }),
  pair('/stdResultsMain', { about: 'student', left: 'schlHome', screen: 'stdResults', feature: 'results' }),
  pair('/stdShowresults/:record', {
    about: 'student',
    left: 'stdResults',
    screen: 'stdShowresults',
    feature: 'results',
  }),
  pair('/stdShowresultsReport', {
    about: 'student',
    left: 'stdResults',
    screen: 'stdShowresultsReport',
    feature: 'results',
    chosenIn: '/stdResults',
  }),
  print('/stdShowresultsprint/:record', { screen: 'stdShowresultsprint' }),
  print('/stdShowresultsprint1/:record', { screen: 'stdShowresultsprint1' }),
  handedPage('/stdBonafide', { screen: 'stdBonafide' }),
]
