import type { OpenCampaigns } from '../../contract/accounts/user.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { isOfMessage } from '../../contract/messages/ofMessage.ts'

const days = 86_400_000

/** How much waits for a person, as the home's tiles tell it. */

type Notices = readonly Pick<InAppNotice, 'courier' | 'read' | 'data'>[]

export const unreadMessages = (notices: Notices) => notices.filter(each => isOfMessage(each) && !each.read).length

/** Homework, fees, a refusal: what only the dashboard lists. */
export const otherNews = (notices: Notices) =>
  notices.filter(each => each.courier === 'inAppMsg' && !isOfMessage(each) && !each.read).length

/** Reminders of the next three days. */
export const dueSoon = (notices: InAppNotice[], now: Date) =>
  notices.filter(({ courier, read, data }) => {
    const ahead = (data.post?.tdate?.getTime() ?? Number.NaN) - now.getTime()
    return courier === 'inAppMsgR' && !read && ahead >= 0 && ahead <= 3 * days
  }).length

export const toAnswer = (campaigns: OpenCampaigns | undefined) =>
  (campaigns?.clist ?? []).filter(each => each.status === 'In Progress').length
