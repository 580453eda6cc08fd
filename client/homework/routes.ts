/*
 * Declares the addresses for homework, notes and classwork, and the screen that each one shows.
 * Those made with pair also name a screen for the left side, those made with page don't. Some
 * screens serve two addresses with different conditions, such as clsGroup and clsWorkoneuser, so a
 * change to one of these screens touches both.
 */
import { staff } from '../../contract/access.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * Each chosenIn holds the path of a list that is declared in this same table, so renaming a list's
 * path means changing it there too. The two clsGroup addresses name no feature, because that
 * screen checks homeworkNotes and todayInClass itself, tab by tab; /classhw and /clsToday show one
 * stream each and name its feature here.
 */
export const routes: Route[] = [
  pair('/clsGroup', { about: 'class', left: 'schlHome', screen: 'clsGroup', otherwise: 'home' }),
  pair('/clsGroupSmall', { left: 'clsHome', screen: 'clsGroup', otherwise: 'home' }),
  pair('/classhw', { left: 'clsHome', screen: 'clsHW', feature: 'homeworkNotes' }),
  pair('/clsToday', { left: 'clsHome', screen: 'clsCW', feature: 'todayInClass' }),

  pair('/clsHomeWorkList', { left: 'clsHome', screen: 'clsHomeWorkList', who: staff }),
  pair('/clsHomeWorkCreate', { left: 'clsHome', screen: 'clsHomeWorkCreate', who: staff }),
  pair('/clsHomeWorkEdit', { left: 'clsHome', screen: 'clsHomeWorkEdit', who: staff, chosenIn: '/clsHomeWorkList' }),
  pair('/clsHomeWorkDisp', { left: 'clsHome', screen: 'clsHomeWorkDisp', who: staff, chosenIn: '/clsHomeWorkList' }),
  pair('/clsHomeWorkStdList', { left: 'clsHome', screen: 'clsHomeWorkStdList' }),
  pair('/clsHomeWorkStdDisp', { left: 'clsHome', screen: 'clsHomeWorkStdDisp', chosenIn: '/clsHomeWorkStdList' }),
  page('/schlresSearch', { perhaps: 'class', screen: 'schlHomeWorkIndex', who: staff }),

  pair('/clsWorklist', { left: 'clsHome', screen: 'clsWorklistStd', feature: 'classwork' }),
  pair('/clsWorkonestd/:record', {
    left: 'clsHome',
    screen: 'clsWorkoneuserStd',
    feature: 'classwork',
    chosenIn: '/clsWorklist',
  }),
  pair('/clsWorklistTeach', { left: 'clsHome', screen: 'clsWorklistTeach', feature: 'classwork', who: staff }),
  pair('/clsWorkoneteach/:record', {
    left: 'clsHome',
    screen: 'clsWorkoneuserTeach',
    feature: 'classwork',
    who: staff,
    chosenIn: '/clsWorklistTeach',
  }),
  page('/clsWorkone/:record', { screen: 'clsWorkoneuser', chosenIn: '/clsWorklistL' }),
  page('/clsWorklistL', {
    about: 'class',
    screen: 'clsWorklistExt1',
    feature: 'classwork',
    who: staff,
    otherwise: 'refused',
  }),
  page('/clsWorkoneL/:record', {
    perhaps: 'class',
    screen: 'clsWorkoneuser',
    feature: 'classwork',
    who: staff,
    otherwise: 'refused',
    chosenIn: '/clsWorklistL',
  }),
  page('/classwork', { about: 'class', screen: 'classwork', otherwise: 'home' }),
]
