import type { Methods, Publications } from '../contract/index.ts'
import * as accounts from './accounts.ts'
import * as attendance from './attendance.ts'
import type { Handlers } from './core/access.ts'
import type { Publishers } from './core/live.ts'
import type { WriteRules } from './core/writes.ts'
import * as feed from './feed.ts'
import * as fees from './fees.ts'
import * as files from './files.ts'
import * as meetings from './meetings.ts'
import * as messages from './messages.ts'
import * as people from './people.ts'
import * as pickLists from './pickLists.ts'
import * as planning from './planning.ts'
import * as requests from './requests.ts'
import * as roles from './roles.ts'
import * as setup from './setup.ts'
import * as website from './website.ts'
import * as wellbeing from './wellbeing.ts'

/** All that the server offers. What a contract promises and no feature answers is an error of the compiler. */
export const methods: Handlers<Methods> = {
  ...accounts.methods,
  ...attendance.methods,
  ...fees.methods,
  ...files.methods,
  ...feed.methods,
  ...messages.methods,
  ...people.methods,
  ...pickLists.methods,
  ...requests.methods,
  ...roles.methods,
  ...setup.methods,
  ...website.methods,
  ...wellbeing.methods,
}

export const publications: Publishers<Publications> = {
  ...attendance.publications,
  ...meetings.publications,
  ...messages.publications,
  ...people.publications,
  ...planning.publications,
  ...requests.publications,
  ...roles.publications,
  ...setup.publications,
  ...website.publications,
  ...wellbeing.publications,
}

export const writes: WriteRules = {
  ...accounts.writes,
  ...messages.writes,
  ...people.writes,
  ...requests.writes,
  ...setup.writes,
}
