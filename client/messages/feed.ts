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
export function listed({ ofClass, opened, filter }: Feed, school: string, classId: string | undefined, userId: string) {
  const conditions = [filtered(filter, school, userId)]
  if (ofClass) conditions.push({ msgClass: classId ?? { $exists: true } })
  // It stands above the others.
  if (opened) conditions.push({ _id: { $ne: opened } })
  return { $and: conditions }
}
