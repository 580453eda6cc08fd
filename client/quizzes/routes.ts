import { admin, staff } from '../../contract/access.ts'
import { page, pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  pair('/quizMainClsList', { left: 'clsHome', screen: 'clsQuizMainList', who: staff }),
  pair('/quizMainClsListOne', {
    left: 'clsHome',
    screen: 'clsQuizMain',
    who: staff,
    chosenIn: ['filter2', '/quizMainClsList'],
  }),
  pair('/quizMainClsListStd', { left: 'clsHome', screen: 'clsQuizMainListStd' }),
  pair('/quizMainClsStdListOne', {
    left: 'clsHome',
    screen: 'clsQuizMainStd',
    chosenIn: ['filter2', '/quizMainClsListStd'],
  }),
  panel('/schlQuizSearch', { screen: 'schlQuizIndex', who: staff, set: { filter1: 'All' } }),

  pair('/resschl', { left: 'schlHome', screen: 'schoolRes' }),
  pair('/clsResource', { left: 'clsHome', screen: 'clsResource', feature: 'classResources' }),
  pair('/classResource', { left: 'clsHome', screen: 'classResource', feature: 'classResources' }),
  pair('/resourcesStudent', { left: 'stdHome', screen: 'resourcesStudent' }),
  pair('/staffres', { left: 'staffHome', screen: 'staffResource', who: staff }),
  pair('/staffresMain', { left: 'schlHome', screen: 'staffResource', who: staff }),
  pair('/staffResource', { left: 'schlHome', screen: 'staffResource', who: staff }),
  page('/resupd5', { screen: 'resource', who: admin, otherwise: 'home' }),
  page('/resupd5cls', { screen: 'resource', who: staff, otherwise: 'refused' }),
]
