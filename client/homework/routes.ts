import { staff } from '../../contract/access.ts'
import { classOfWork } from '../core/navigation/addresses.ts'
import { fromPath, page, pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  pair('/clsGroup', { left: 'schlHome', screen: 'clsGroup', otherwise: 'home', needs: 'class' }),
  pair('/clsGroupSmall', { left: 'clsHome', screen: 'clsGroup', otherwise: 'home' }),
  pair('/classhw', { left: 'clsHome', screen: 'clsHW', set: { msgrange: 20 } }),
  pair('/clsToday', { left: 'clsHome', screen: 'clsCW', set: { msgrange: 20 } }),

  pair('/clsHomeWorkList', { left: 'clsHome', screen: 'clsHomeWorkList', who: staff }),
  pair('/clsHomeWorkCreate', { left: 'clsHome', screen: 'clsHomeWorkCreate', who: staff }),
  pair('/clsHomeWorkEdit', {
    left: 'clsHome',
    screen: 'clsHomeWorkEdit',
    who: staff,
    chosenIn: ['ssele', '/clsHomeWorkList'],
  }),
  pair('/clsHomeWorkDisp', {
    left: 'clsHome',
    screen: 'clsHomeWorkDisp',
    who: staff,
    chosenIn: ['ssele', '/clsHomeWorkList'],
  }),
  pair('/clsHomeWorkStdList', { left: 'clsHome', screen: 'clsHomeWorkStdList' }),
  pair('/clsHomeWorkStdDisp', {
    left: 'clsHome',
    screen: 'clsHomeWorkStdDisp',
    chosenIn: ['ssele', '/clsHomeWorkStdList'],
  }),
  panel('/schlresSearch', { screen: 'schlHomeWorkIndex', who: staff, set: { filter1: 'All' } }),

  pair('/clsWorklist', { left: 'clsHome', screen: 'clsWorklistStd', feature: 'classwork' }),
  pair('/clsWorkonestd/:_id', {
    left: 'clsHome',
    screen: 'clsWorkoneuserStd',
    feature: 'classwork',
    set: fromPath('classw'),
    ownerOf: classOfWork,
  }),
  pair('/clsWorklistTeach', { left: 'clsHome', screen: 'clsWorklistTeach', feature: 'classwork', who: staff }),
  pair('/clsWorkoneteach/:_id', {
    left: 'clsHome',
    screen: 'clsWorkoneuserTeach',
    feature: 'classwork',
    who: staff,
    set: fromPath('classw'),
    ownerOf: classOfWork,
  }),
  panel('/clsWorkone/:_id', { screen: 'clsWorkoneuser', set: fromPath('classw') }),
  page('/clsWorklistL', { screen: 'clsWorklistExt1', who: staff, needs: 'class', otherwise: 'refused' }),
  page('/clsWorkoneL/:_id', { screen: 'clsWorkoneuser', who: staff, otherwise: 'refused', set: fromPath('classw') }),
  page('/classwork', { screen: 'classwork', otherwise: 'home', needs: 'class' }),
]
