import { effect, untracked } from '@preact/signals'
import dayjs from 'dayjs'
import type { CheckIn } from '../../contract/wellbeing/checkIn.ts'
import { address } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { ownLists } from '../core/person/own.ts'
import { personKnown, school, user } from '../core/person/session.ts'
import { groundLData } from '../core/service/deviceStore.ts'
import { answered, pending } from '../core/work/notices.ts'
import { checkInDue } from './checkIn.ts'

const dueNow = () => checkInDue(school(), ownLists(), user.value?.profile, new Date())

/** Opens the daily check-in, unless it is no longer due. */
function openCheckIn() {
  const due = dueNow()
  pending.value = due && openCheckIn
  if (due) slidePanel.showPanel('gdfMain', { asked: due.asked })
}

/** Keeps on the device that it was answered, but no answers: the next to hold the phone may be the person whom they are about. */
const type = 'check-in'
export const keepAnswered = (asked: CheckIn) => groundLData.replace({ type }, { type, asked })

/** Offers to say it anew, until that day is over or the next one is due. */
function offerAnswer(isDue: boolean) {
  const last = groundLData.findOne({ type }) as { asked: CheckIn } | undefined
  const stands = !isDue && last?.asked.gdfDt === dayjs().format('YYYY-MM-DD')
  answered.value = stands ? () => slidePanel.showPanel('gdfMain', last) : undefined
}

/** At home, asks for the daily check-in when one is due: once a visit, and again when it has become due meanwhile. */
export function watchCheckIn() {
  let opened = 0
  return effect(() => {
    const { path } = address.value
    if (!personKnown.value) return
    const due = dueNow()
    offerAnswer(!!due)
    if (path !== '/') return
    pending.value = due && openCheckIn
    if (!due?.opens || opened === address.value.visit) return
    opened = address.value.visit
    // The layout that holds the panel may be on its way.
    untracked(() => setTimeout(() => slidePanel.showPanel('gdfMain', { asked: due.asked })))
  })
}
