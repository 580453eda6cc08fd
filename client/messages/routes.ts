import { management } from '../../contract/access.ts'
import { type Place, page, pair, type Route, SmallScreen } from '../core/router.ts'
import { state } from '../core/state.ts'

/** Every visit of a list starts without the filters of the one before. */
const freshList = ({ params, query }: Place) => ({
  cfrm: false,
  nid: undefined,
  filter1: 'Clear',
  ...(!SmallScreen.value && { filter: params.x, filterid: query.id }),
})

export const routes: Route[] = [
  pair('/msglist/:x', {
    left: 'schlHome',
    screen: 'msgList',
    set: at => ({ ...freshList(at), filter2: undefined, filter3: undefined }),
  }),
  pair('/msglistcls/:x', { left: 'clsHome', screen: 'msgList', set: freshList }),
  pair('/msglistclsMain/:x', { left: 'schlHome', screen: 'msgList', set: freshList }),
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
