import { admin, staff } from '../../contract/access.ts'
import { page, pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  pair('/quizMainClsList', { about: 'class', left: 'clsHome', screen: 'clsQuizMainList', who: staff }),
  pair('/quizMainClsListOne', {
    about: ['class', 'record'],
    left: 'clsHome',
    screen: 'clsQuizMain',
    who: staff,
    chosenIn: '/quizMainClsList',
  }),
  pair('/quizMainClsListStd', { about: 'class', left: 'clsHome', screen: 'clsQuizMainListStd' }),
  pair('/quizMainClsStdListOne', {
    about: ['class', 'record'],
    left: 'clsHome',
    screen: 'clsQuizMainStd',
    chosenIn: '/quizMainClsListStd',
  }),
  panel('/schlQuizSearch', { perhaps: 'class', screen: 'schlQuizIndex', who: staff }),

  pair('/resschl', { left: 'schlHome', screen: 'schoolRes' }),
  pair('/clsResource', { about: 'class', left: 'clsHome', screen: 'clsResource', feature: 'classResources' }),
  pair('/classResource', { about: 'class', left: 'clsHome', screen: 'classResource', feature: 'classResources' }),
  pair('/resourcesStudent', { about: 'student', left: 'stdHome', screen: 'resourcesStudent' }),
  pair('/staffres', { about: 'employee', left: 'staffHome', screen: 'staffResource', who: staff }),
  pair('/staffresMain', { about: 'employee', left: 'schlHome', screen: 'staffResource', who: staff }),
  pair('/staffResource', { about: 'employee', left: 'schlHome', screen: 'staffResource', who: staff }),
  page('/resupd5', { screen: 'resource', who: admin, otherwise: 'home' }),
  page('/resupd5cls', { about: 'class', screen: 'resource', who: staff, otherwise: 'refused' }),
]
