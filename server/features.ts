import * as accounts from './accounts/accounts.ts'
import * as requests from './accounts/requests.ts'
import * as roles from './accounts/roles.ts'
import * as attendance from './attendance/attendance.ts'
import type { Handlers } from './core/access.ts'
import type { Publishers } from './core/live.ts'
import type { WriteRules } from './core/writes.ts'
import * as fees from './fees/fees.ts'
import * as meetings from './meetings/meetings.ts'
import * as feed from './messages/feed.ts'
import * as messages from './messages/messages.ts'
import * as refusals from './messages/refusals.ts'
import * as people from './people/people.ts'
import * as files from './people/uploads.ts'
import * as planning from './planning/planning.ts'
import * as pickLists from './setup/pickLists.ts'
import * as setup from './setup/setup.ts'
import * as website from './website/website.ts'
import * as wellbeing from './wellbeing/wellbeing.ts'

/** All that the server offers. */
export const methods: Handlers = {
  ...accounts.methods,
  ...attendance.methods,
  ...fees.methods,
  ...files.methods,
  ...feed.methods,
  ...messages.methods,
  ...people.methods,
  ...pickLists.methods,
  ...refusals.methods,
  ...requests.methods,
  ...roles.methods,
  ...setup.methods,
  ...website.methods,
  ...wellbeing.methods,
}

export const publications: Publishers = {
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
