import { staff } from '../../contract/access.ts'
import { page, pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  pair('/clsGroup', { about: 'class', left: 'schlHome', screen: 'clsGroup', otherwise: 'home' }),
  pair('/clsGroupSmall', { about: 'class', left: 'clsHome', screen: 'clsGroup', otherwise: 'home' }),
  pair('/classhw', { about: 'class', left: 'clsHome', screen: 'clsHW', feature: 'homeworkNotes' }),
  pair('/clsToday', { about: 'class', left: 'clsHome', screen: 'clsCW', feature: 'todayInClass' }),

  pair('/clsHomeWorkList', { about: 'class', left: 'clsHome', screen: 'clsHomeWorkList', who: staff }),
  pair('/clsHomeWorkCreate', { about: 'class', left: 'clsHome', screen: 'clsHomeWorkCreate', who: staff }),
  pair('/clsHomeWorkEdit', {
    about: ['class', 'record'],
    left: 'clsHome',
    screen: 'clsHomeWorkEdit',
    who: staff,
    chosenIn: '/clsHomeWorkList',
  }),
  pair('/clsHomeWorkDisp', {
    about: ['class', 'record'],
    left: 'clsHome',
    screen: 'clsHomeWorkDisp',
    who: staff,
    chosenIn: '/clsHomeWorkList',
  }),
  pair('/clsHomeWorkStdList', { about: 'class', left: 'clsHome', screen: 'clsHomeWorkStdList' }),
  pair('/clsHomeWorkStdDisp', {
    about: ['class', 'record'],
    left: 'clsHome',
    screen: 'clsHomeWorkStdDisp',
    chosenIn: '/clsHomeWorkStdList',
  }),
  panel('/schlresSearch', { perhaps: 'class', screen: 'schlHomeWorkIndex', who: staff }),

  pair('/clsWorklist', { about: 'class', left: 'clsHome', screen: 'clsWorklistStd', feature: 'classwork' }),
  pair('/clsWorkonestd/:record', {
    about: ['class', 'record'],
    left: 'clsHome',
    screen: 'clsWorkoneuserStd',
    feature: 'classwork',
    chosenIn: '/clsWorklist',
  }),
  pair('/clsWorklistTeach', {
    about: 'class',
    left: 'clsHome',
    screen: 'clsWorklistTeach',
    feature: 'classwork',
    who: staff,
  }),
  pair('/clsWorkoneteach/:record', {
    about: ['class', 'record'],
    left: 'clsHome',
    screen: 'clsWorkoneuserTeach',
    feature: 'classwork',
    who: staff,
    chosenIn: '/clsWorklistTeach',
  }),
  panel('/clsWorkone/:record', { about: 'record', screen: 'clsWorkoneuser', chosenIn: '/clsWorklistL' }),
  page('/clsWorklistL', {
    about: 'class',
    screen: 'clsWorklistExt1',
    feature: 'classwork',
    who: staff,
    otherwise: 'refused',
  }),
  page('/clsWorkoneL/:record', {
    about: 'record',
    perhaps: 'class',
    screen: 'clsWorkoneuser',
    feature: 'classwork',
    who: staff,
    otherwise: 'refused',
    chosenIn: '/clsWorklistL',
  }),
  page('/classwork', { about: 'class', screen: 'classwork', otherwise: 'home' }),
]
