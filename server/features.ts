import accounts from './accounts/index.ts'
import admissions from './admissions/index.ts'
import attendance from './attendance/index.ts'
import classes from './classes/index.ts'
import * as consequences from './consequences.ts'
import type { Offer } from './core/wire/service.ts'
import diary from './diary/index.ts'
import fees from './fees/index.ts'
import health from './health/index.ts'
import home from './home/index.ts'
import homework from './homework/index.ts'
import library from './library/index.ts'
import meetings from './meetings/index.ts'
import messages from './messages/index.ts'
import people from './people/index.ts'
import planning from './planning/index.ts'
import quizzes from './quizzes/index.ts'
import reports from './reports/index.ts'
import results from './results/index.ts'
import setup from './setup/index.ts'
import sheets from './sheets/index.ts'
import { loaderFor } from './sheets/loader.ts'
import transport from './transport/index.ts'
import website from './website/index.ts'
import wellbeing from './wellbeing/index.ts'

/** Each feature lists its files. */
const offers: Offer[] = [
  ...accounts,
  ...admissions,
  ...attendance,
  ...classes,
  ...diary,
  ...fees,
  ...health,
  ...home,
  ...homework,
  ...library,
  ...meetings,
  ...messages,
  ...people,
  ...planning,
  ...quizzes,
  ...reports,
  ...results,
  ...setup,
  ...sheets,
  ...transport,
  ...website,
  ...wellbeing,
  consequences,
]

/** All that the server offers. */
export const features = [...offers, loaderFor(offers)]
