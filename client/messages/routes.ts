/*
 * Ties the addresses for messages to their screens, with the conditions that go with each. Three
 * of them share the screen 'msgList' and differ in the scope that `list` writes into the feed on
 * entering.
 */
import { management } from '../../contract/access.ts'
import { type Address, page, pair, type Route } from '../core/navigation/route.ts'
import { openFeed } from './feed.ts'

/**
 * `as const` keeps the screen's name a literal type, where it would otherwise widen to string.
 */
const list = (ofClass: boolean) => ({
  screen: 'msgList' as const,
  // An `id` in the query becomes the opened message.
  enter: ({ query }: Address) => openFeed(ofClass, query.id),
})

export const routes: Route[] = [
  pair('/msglist/:x', { left: 'schlHome', ...list(false) }),
  pair('/msglistcls/:x', { left: 'clsHome', ...list(true), feature: 'classMessages' }),
  pair('/msglistclsMain/:x', { perhaps: 'class', left: 'schlHome', ...list(true), feature: 'classMessages' }),
  pair('/createmsg', { left: 'schlHome', screen: 'msgWrite', who: ['admin', 'superApprover'] }),
  pair('/createmsgclsFrmHome', { about: 'class', left: 'schlHome', screen: 'msgWrite' }),
  pair('/createmsgcls', { left: 'clsHome', screen: 'msgWrite', feature: 'writing' }),
  page('/createmsg1', { perhaps: 'class', screen: 'msgWrite' }),
  pair('/approveMsg', { left: 'schlHome', screen: 'approveMsg' }),
  page('/repAdminMsgsRejection', { screen: 'msgsRejection', who: management }),
  pair('/schlAnnounce', { left: 'schlHome', screen: 'schlAnnounce', feature: 'announcements' }),
]
