import { ofNamedSchool } from '../core/navigation/addresses.ts'
import { inLayout, schoolIn } from '../core/navigation/route.ts'
import type { PageName } from '../core/navigation/screens.ts'
import { account } from '../core/service/connection.ts'
import { Subs } from '../core/service/subscriptions.ts'

/** What a school shows to everyone. Its records are on their way while the code of the page still is. */
const publicPage = (path: string, screen: PageName, records: 'sklwebfull' | 'course') =>
  inLayout('basicLayout3', path, {
    screen,
    who: 'anyone',
    enter: at => void Subs.subscribe(records, schoolIn(at)),
    // The operator goes on to work in the school whose page was open.
    set: at => ({ school: schoolIn(at) }),
    subscribe: () => (account.value ? [['schools']] : []),
  })

export const publicPages = [
  publicPage('/a/:_id', 'skl2', 'sklwebfull'),
  publicPage('/b/:_id', 'sklmini', 'sklwebfull'),
  publicPage('/d/:_id', 'sklmkt', 'course'),
].map(ofNamedSchool)
