import type { InAppNotice } from './notice.ts'

/** Stands in place of a message's id where no message is to be opened. */
export const noMessage = 'vvvvvvv'

/** Whether it tells of a message that the list of messages has. These alone count as unread messages. */
export const isOfMessage = ({ courier, data }: Pick<InAppNotice, 'courier' | 'data'>) =>
  courier === 'inAppMsg' && !!data.post?.msgid && data.post.msgid !== noMessage
