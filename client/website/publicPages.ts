import { ofNamedSchool } from '../core/navigation/namedSchool.ts'
import { inLayout, type Route } from '../core/navigation/route.ts'
import { Subs } from '../core/service/subscriptions.ts'

/** What a school shows to everyone. Its records are on their way while the code of the page still is. */
const publicPage = (path: string, screen: string, records: 'sklwebfull' | 'course') =>
  inLayout('basicLayout3', path, {
    screen,
    who: 'anyone',
    ofSchool: true,
    enter: at => void Subs.subscribe(records, at.about.school!),
  })

export const publicPages: Route[] = [
  publicPage('/a/:school', 'skl2', 'sklwebfull'),
  publicPage('/b/:school', 'sklmini', 'sklwebfull'),
  publicPage('/d/:school', 'sklmkt', 'course'),
]
  .map(ofNamedSchool)
  .concat(['/a', '/b', '/d'].map(path => ({ path, who: 'anyone', show: () => '/support' })))
