import { effect, untracked } from '@preact/signals'
import { place } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { ownLists } from '../core/person/own.ts'
import { personKnown, school, user } from '../core/person/session.ts'
import { answered, pending } from '../core/work/notices.ts'
import { checkInDue } from './checkIn.ts'

const dueNow = () => checkInDue(school(), ownLists(), user.value?.profile, new Date())

/** Opens the daily check-in, unless it is no longer due. */
function openCheckIn() {
  const due = dueNow()
  pending.value = due && openCheckIn
  if (due) slidePanel.showPanel('gdfMain', { asked: due.asked })
}

/** At home, asks for the daily check-in when one is due: once a visit, and again when it has become due meanwhile. */
export function watchCheckIn() {
  let opened = 0
  return effect(() => {
    if (place.value.path !== '/' || !personKnown.value) return
    const due = dueNow()
    pending.value = due && openCheckIn
    if (due) answered.value = undefined
    if (!due?.opens || opened === place.value.visit) return
    opened = place.value.visit
    // The layout that holds the panel may be on its way.
    untracked(() => setTimeout(() => slidePanel.showPanel('gdfMain', { asked: due.asked })))
  })
}
