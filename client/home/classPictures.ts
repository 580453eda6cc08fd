import { state } from '../core/person/state.ts'
import { aurl, clsType } from '../core/school/helpers.ts'
import { SchoolOther } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'

/** Gives the picture of each of these classes: its badge, or else that of its kind. */
export function useClassPictures(classes: readonly { classbadgeId?: string }[]) {
  useSubscription('schoolsother', classes.some(each => each.classbadgeId) ? state.school : undefined, 'badge')
  return (kind: string | undefined, code: string | undefined) => {
    const picture = code && SchoolOther.findOne({ type: 'badge', schoolID: state.school, code })?.badgeUrl
    return picture ? aurl(picture) : clsType(kind)
  }
}
