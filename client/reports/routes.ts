/*
 * Ties each address of the reports area to a screen name and to the people who may open it. The
 * menu of reports links to many of these paths, but access is stated here and not in the menu.
 */
import { management, staff } from '../../contract/access.ts'
import { page, type Route } from '../core/navigation/route.ts'

/**
 * `screen` is the name of a screen, not a path: `/repStudent` opens `repTabularStudent`, the list
 * built from the `students` columns. The two pages about a class are for `staff`, the rest for
 * `management`. `otherwise` is set page by page, to `home` or `refused`, and left out on many.
 */
export const routes: Route[] = [
  page('/mrep', { screen: 'menuReports', who: management }),
  page('/apprep', { screen: 'appRep', who: management, otherwise: 'home' }),
  page('/repSMSDash', { screen: 'repTabularSMS', who: management }),
  page('/repStudent', { screen: 'repTabularStudent', who: management }),
  page('/repStudentAdd', { screen: 'repTabularStudentAdd', who: management }),
  page('/repStudentLeft', { screen: 'repTabularStudentLeft', who: management }),
  page('/repStudentSumm', { screen: 'stdSumm', who: management, otherwise: 'home' }),
  page('/studentSearch', { screen: 'stdIndex', who: management }),
  page('/repTeacher', { screen: 'repTabularTeacher', who: management }),
  page('/repTeacherSumm', { screen: 'empSumm', who: management, otherwise: 'home' }),
  page('/empSearch', { screen: 'empIndex', who: management }),
  page('/repClassStd', { screen: 'repTabularClassStd', who: management }),
  page('/repClassTeach', { screen: 'repTabularClassTeach', who: management }),
  page('/repClassSumm', { screen: 'clsSumm', who: management, otherwise: 'home' }),
  page('/repClassReps', { screen: 'clsReps', who: management, otherwise: 'home' }),
  page('/repClassIdRep', { screen: 'clsIdRep', who: management, otherwise: 'home' }),
  page('/sklclassplanner', { screen: 'repTabularSklClassPlan', who: management }),
  page('/classPlannerReport', { about: 'class', screen: 'repTabularClassPlan', who: staff }),
  page('/clsReports', { about: 'class', screen: 'clsReports', who: staff, otherwise: 'refused' }),
]
