import { filtered, type MessageFilter } from '../../contract/messages/filter.ts'
import { personal } from '../core/person/state.ts'

interface Feed {
  /** The messages of one class instead of all of the school. */
  ofClass: boolean
  /** The message that a notification led to. */
  opened?: string
  filter: MessageFilter
}

const unfiltered: MessageFilter = { mtype: 'Clear' }

export const feed = personal<Feed>({ ofClass: false, filter: unfiltered })

/** Every visit asks for the newest messages, without the filters of the one before. */
export function openFeed(ofClass: boolean, opened: string | undefined) {
  feed.value = { ofClass, opened, filter: unfiltered }
}

/** The messages that a feed lists. */
export const listed = ({ ofClass, filter }: Feed, school: string, classId: string | undefined, userId: string) => ({
  $and: [filtered(filter, school, userId), ofClass ? { msgClass: classId ?? { $exists: true } } : {}],
})
