import { management } from '../../contract/access.ts'
import { page, pair, type Route } from '../core/router.ts'
import { state } from '../core/state.ts'
import { openFeed } from './feed.ts'

const list = { screen: 'msgList', set: { cfrm: false }, enter: openFeed }

export const routes: Route[] = [
  pair('/msglist/:x', { left: 'schlHome', ...list }),
  pair('/msglistcls/:x', { left: 'clsHome', ...list }),
  pair('/msglistclsMain/:x', { left: 'schlHome', ...list }),
  pair('/createmsg', { left: 'schlHome', screen: 'msgWrite', who: ['admin', 'superApprover'] }),
  pair('/createmsgclsFrmHome', { left: 'schlHome', screen: 'msgWrite' }),
  pair('/createmsgcls', { left: 'clsHome', screen: 'msgWrite' }),
  page('/createmsg1', {
    screen: 'msgWrite',
    set: () => ({ cfrm: state.role !== 'Parent' }),
    subscribe: () => [['schools'], ['classes1']],
  }),
  pair('/approveMsg', { left: 'schlHome', screen: 'approveMsg', set: { mapp: 1 } }),
  page('/repAdminMsgsRejection', { screen: 'msgsRejection', who: management }),
  pair('/schlAnnounce', { left: 'schlHome', screen: 'schlAnnounce' }),
]
