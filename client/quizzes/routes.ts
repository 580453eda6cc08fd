/*
 * Maps the addresses of assessments and resources to their screens, with the home page that stands
 * on the left of a pair and the people who may open them. Several addresses can share a screen:
 * staffResource has three, and resource has two, which it tells apart by the route's name.
 */
import { admin, staff } from '../../contract/access.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * The value of chosenIn is the path of the list in which the item is picked, so it must change
 * together with that list's own entry. Screen names have to agree with the keys of Screens.
 */
export const routes: Route[] = [
  pair('/quizMainClsList', { left: 'clsHome', screen: 'clsQuizMainList', who: staff }),
  pair('/quizMainClsListOne', { left: 'clsHome', screen: 'clsQuizMain', who: staff, chosenIn: '/quizMainClsList' }),
  pair('/quizMainClsListStd', { left: 'clsHome', screen: 'clsQuizMainListStd' }),
  pair('/quizMainClsStdListOne', { left: 'clsHome', screen: 'clsQuizMainStd', chosenIn: '/quizMainClsListStd' }),
  page('/schlQuizSearch', { perhaps: 'class', screen: 'schlQuizIndex', who: staff }),

  pair('/resschl', { left: 'schlHome', screen: 'schoolRes' }),
  pair('/clsResource', { left: 'clsHome', screen: 'clsResource', feature: 'classResources' }),
  pair('/classResource', { left: 'clsHome', screen: 'classResource', feature: 'classResources' }),
  pair('/resourcesStudent', { left: 'stdHome', screen: 'resourcesStudent' }),
  pair('/staffres', { left: 'staffHome', screen: 'staffResource', who: staff }),
  pair('/staffresMain', { about: 'employee', left: 'schlHome', screen: 'staffResource', who: staff }),
  pair('/staffResource', { about: 'employee', left: 'schlHome', screen: 'staffResource', who: staff }),
  page('/resupd5', { screen: 'resource', who: admin, otherwise: 'home' }),
  page('/resupd5cls', { about: 'class', screen: 'resource', who: staff, otherwise: 'refused' }),
]
