import { SchoolOther } from '../core/caches.ts'
import { aurl, clsType } from '../core/helpers.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'

/** Gives the picture of each of these classes: its badge, or else that of its kind. */
export function useClassPictures(classes: readonly { classbadgeId?: string }[]) {
  useSubscription('schoolsother', classes.some(each => each.classbadgeId) ? state.sklweb : undefined, 'badge')
  return (kind: string | undefined, code: string | undefined) => {
    const picture = code && SchoolOther.findOne({ type: 'badge', schoolID: state.sklweb, code })?.badgeUrl
    return picture ? aurl(picture) : clsType(kind)
  }
}
