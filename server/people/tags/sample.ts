/*
 * Gives the sample school's people tags and a week of swipes, by way of the same functions that
 * serve real tags. Positions in the list of holders decide who has no tag, who has replaced one
 * and who never swipes, while chance varies the days and times.
 */
import { dayOf, weekdayOf } from '../../../contract/days.ts'
import type { IdTag } from '../../../contract/people/tags.ts'
import { Locations, Schools } from '../../../contract/setup/kinds.ts'
import type { Sample } from '../../sample/sample.ts'
import { standIn } from './provider.ts'
import { recordSwipe } from './swipes.ts'
import { bindTag, closeTag, holdersIn } from './tags.ts'

/** Most of the staff and of the first students carry a tag; a few have lost one. A week of swipes, up to this morning. */
export default function tags(sample: Sample) {
  const { store, yearStart, day, at } = sample
  store.update(Schools, 'GRN', { set: { turl: standIn } })
  const present = { schoolID: 'GRN', status: true }
  const holders = [...holdersIn(store, 'Student', present).slice(0, 200), ...holdersIn(store, 'Staff', present)]
  const receivers = store.find(Locations, { schoolID: 'GRN' }).flatMap(index => index.recvId ?? [])
  for (const [index, holder] of holders.entries()) {
    // Holders 14, 29, 44 and so on go without a tag.
    if (index % 15 === 14) continue
    const macId = (series: string) => `${series}${(0x4a100 + index).toString(16).toUpperCase()}`
    // Holder 3 loses "A04A103" nine days ago and has "B74A103" from that same day.
    const hasLostOne = index % 20 === 3
    if (hasLostOne)
      closeTag(store, bindTag(store, holder, macId('A0'), dayOf(yearStart), at(-30)), dayOf(day(-9)), at(-9))
    // The earlier of the two days, so that the week of swipes is covered even when the year has
    // only just begun.
    const from = hasLostOne ? dayOf(day(-9)) : [dayOf(yearStart), dayOf(day(-9))].sort()[0]!
    const tag = bindTag(store, holder, macId('B7'), from, at(hasLostOne ? -9 : -30))
    if (index % 40 !== 9) swipeAround(sample, tag, receivers)
  }
}

function swipeAround({ store, day, at, chance, pick }: Sample, tag: IdTag, [gate, ...rooms]: string[]) {
  for (let offset = -7; offset <= 0; offset++) {
    // `offset &&` exempts today, which can thus have swipes on a weekend too.
    if ((offset && [0, 6].includes(weekdayOf(day(offset)))) || chance() < 0.05) continue
    const pass = (recvId: string, time: string, minutes: number) =>
      recordSwipe(store, tag, recvId, new Date(+at(offset, time) + Math.floor(chance() * minutes) * 60_000))
    pass(gate!, '07:45', 50)
    // Today stops after the morning pass; on an earlier day this leaves a single swipe, which the
    // report lists as an error.
    if (!offset || chance() < 0.02) continue
    if (chance() < 0.4) pass(pick(rooms), '10:30', 150)
    pass(gate!, '15:20', 40)
  }
}
