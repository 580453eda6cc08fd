import { admin, management, staff } from '../../contract/access.ts'
import { studentOfRecord } from '../core/navigation/addresses.ts'
import { fromPath, page, pair, panel, print, type Route } from '../core/navigation/route.ts'
import { allowed } from '../core/person/session.ts'
import { groundLData } from '../core/service/deviceStore.ts'
import { lastAnalysis } from './analytics/lastAnalysis.ts'

const all = { ssele1: undefined, filter1: 'ALL', filter2: 'ALL', filter3: 'ALL', filter4: 'ALL' }

const analysis = page('/classanalyticsResult', { screen: 'resultAnalyticsDetail', who: staff, otherwise: 'home' })

export const routes: Route[] = [
  panel('/schoolterm', { screen: 'schoolAssess', who: admin, set: { ssele: undefined } }),
  panel('/schooltermone', { screen: 'schoolAssessDetail', who: admin, chosenIn: ['ssele', '/schoolterm'] }),

  pair('/intResults', { left: 'clsHome', screen: 'clsResults', who: staff, set: all }),
  page('/inputResults', { screen: 'clsResults', who: staff, otherwise: 'refused', set: { ...all, cfrm: false } }),
  page('/inputResultsOne/:_id', {
    screen: 'clsResultsOne',
    who: staff,
    otherwise: 'refused',
    set: at => ({ ...fromPath('ssele1')(at), cfrm: true }),
  }),
  page('/intResultsAdd', {
    screen: 'intMark',
    who: staff,
    otherwise: 'refused',
    set: { ssele1: undefined, cfrm: true },
  }),
  page('/intResultsUpd', {
    screen: 'intMarkUpdate',
    who: staff,
    otherwise: 'refused',
    set: { cfrm: true },
    needs: 'class',
    chosenIn: ['ssele1', '/inputResults'],
  }),

  page('/classanalytics', { screen: 'resultAnalytics', who: management, otherwise: 'home' }),
  page('/classanalyticssingle', {
    screen: 'resultAnalytics',
    feature: 'marksAnalytics',
    who: staff,
    otherwise: 'refused',
    needs: 'class',
  }),
  {
    ...analysis,
    show: at => {
      if (!groundLData.loaded.value) return undefined
      if (lastAnalysis()) return analysis.show(at)
      return allowed(management) ? '/classanalytics' : '/classanalyticssingle'
    },
  },

  pair('/stdResults', { left: 'stdHome', screen: 'stdResults', feature: 'results' }),
  pair('/stdResultsMain', { left: 'schlHome', screen: 'stdResults', feature: 'results', needs: 'student' }),
  pair('/stdShowresults/:_id', {
    left: 'stdResults',
    screen: 'stdShowresults',
    feature: 'results',
    set: fromPath('sselone'),
    ownerOf: studentOfRecord,
  }),
  pair('/stdShowresultsReport', {
    left: 'stdResults',
    screen: 'stdShowresultsReport',
    feature: 'results',
    chosenIn: ['sselone', '/stdResults'],
  }),
  print('/stdShowresultsprint/:_id', { screen: 'stdShowresultsprint', set: fromPath('sselone') }),
  print('/stdShowresultsprint1/:_id', { screen: 'stdShowresultsprint1', set: fromPath('sselone') }),
  print('/stdBonafide', { screen: 'stdBonafide', needs: 'ssleprint' }),
]
