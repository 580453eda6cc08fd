/*
 * Gathers the screen names of the features into the one Screens interface that the core declares.
 * Each feature's own Screens is imported under the name of its folder, and declaration merging
 * adds them all to the core's interface, so the core needn't import a feature. All of it is types,
 * so nothing here remains when the program runs. The imports also make this a module, without
 * which the declaration below would not extend the existing one.
 */
import type { Screens as accounts } from './accounts/screens.ts'
import type { Screens as admissions } from './admissions/screens.ts'
import type { Screens as attendance } from './attendance/screens.ts'
import type { Screens as classes } from './classes/screens.ts'
import type { Screens as diary } from './diary/screens.ts'
import type { Screens as fees } from './fees/screens.ts'
import type { Screens as health } from './health/screens.ts'
import type { Screens as home } from './home/screens.ts'
import type { Screens as homework } from './homework/screens.ts'
import type { Screens as library } from './library/screens.ts'
import type { Screens as meetings } from './meetings/screens.ts'
import type { Screens as messages } from './messages/screens.ts'
import type { Screens as people } from './people/screens.ts'
import type { Screens as planning } from './planning/screens.ts'
import type { Screens as quizzes } from './quizzes/screens.ts'
import type { Screens as reports } from './reports/screens.ts'
import type { Screens as results } from './results/screens.ts'
import type { Screens as setup } from './setup/screens.ts'
import type { Screens as sheets } from './sheets/screens.ts'
import type { Screens as shell } from './shell/screens.ts'
import type { Screens as transport } from './transport/screens.ts'
import type { Screens as website } from './website/screens.ts'
import type { Screens as wellbeing } from './wellbeing/screens.ts'

// Core knows no feature, so the features tell it their screens. Two that claim one name don't compile.
declare module './core/navigation/screens.ts' {
  // The body is empty: names come only through this list. A new feature needs both its import
  // above and its entry here, or its screens stay unknown to the core's type.
  interface Screens
    extends accounts,
      admissions,
      attendance,
      classes,
      diary,
      fees,
      health,
      home,
      homework,
      library,
      meetings,
      messages,
      people,
      planning,
      quizzes,
      reports,
      results,
      setup,
      sheets,
      shell,
      transport,
      website,
      wellbeing {}
}
