import { management } from '../../contract/access.ts'
import { type Place, page, pair, type Route } from '../core/navigation/route.ts'
import { allowed } from '../core/person/session.ts'
import { openFeed } from './feed.ts'

const list = (ofClass: boolean) => ({
  screen: 'msgList' as const,
  set: { cfrm: false },
  enter: ({ query }: Place) => openFeed(ofClass, query.id),
})

export const routes: Route[] = [
  pair('/msglist/:x', { left: 'schlHome', ...list(false), feature: 'messages' }),
  pair('/msglistcls/:x', { left: 'clsHome', ...list(true), feature: 'classMessages' }),
  pair('/msglistclsMain/:x', { left: 'schlHome', ...list(true), feature: 'classMessages' }),
  pair('/createmsg', {
    left: 'schlHome',
    screen: 'msgWrite',
    who: ['admin', 'superApprover'],
    set: () => (allowed(['admin']) ? { role: 'SchoolAdmin', rolep: 'Admin' } : {}),
  }),
  pair('/createmsgclsFrmHome', { left: 'schlHome', screen: 'msgWrite', needs: 'class' }),
  pair('/createmsgcls', { left: 'clsHome', screen: 'msgWrite', feature: 'writing' }),
  page('/createmsg1', { screen: 'msgWrite' }),
  pair('/approveMsg', { left: 'schlHome', screen: 'approveMsg', feature: 'approval', set: { mapp: 1 } }),
  page('/repAdminMsgsRejection', { screen: 'msgsRejection', who: management }),
  pair('/schlAnnounce', { left: 'schlHome', screen: 'schlAnnounce', feature: 'announcements', set: { msgrange: 40 } }),
]
