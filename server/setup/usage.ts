import {
  addDays,
  addMonths,
  type Day,
  dayAt,
  eachDay,
  eachMonth,
  formatDay,
  monthOf,
  today,
} from '../../contract/days.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import type { MessageUsage } from '../../contract/setup/figures.ts'
import { Figures } from '../../contract/setup/kinds.ts'
import { countBy, groupBy, sum } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, managers } from '../core/rights/access.ts'
import { figuresOf } from './figures.ts'

/** By type of message, under what it is counted. A chart can tell only a few apart. */
const counted: Record<string, string> = {
  SMS: 'SMS/Voice',
  SMSVoice: 'SMS/Voice',
  VoiceSMS: 'SMS/Voice',
  Mail: 'Mail',
  Notification: 'Notification',
  HomeWork: 'Class',
  TodayInClass: 'Class',
}

/** How many messages of each kind a school has published on each of the last seven days, and in the last seven months. */
function usageOf(store: Records, school: string, last: Day): MessageUsage {
  const days = eachDay(addDays(last, -6), last)
  const months = eachMonth(addMonths(last, -6), last)
  const sent = store
    .find(PublishedMessages, { school, parent: null })
    .flatMap(({ msgType = '', creationDateChg: at }) => (at ? { kind: counted[msgType] ?? 'App', day: dayAt(at) } : []))
    .filter(({ day }) => day >= months[0]! && day <= last)
  const kinds = [...groupBy(sent, each => each.kind)].sort(([a], [b]) => a.localeCompare(b))
  const seriesOver = (periods: Day[], periodOf: (day: Day) => Day) =>
    kinds.map(([label, messages]) => {
      const counts = countBy(messages, ({ day }) => periodOf(day))
      return { label, data: periods.map(period => counts.get(period) ?? 0) }
    })
  const [ddata, mdata] = [seriesOver(days, day => day), seriesOver(months, monthOf)]
  const dlabel = days.map(day => formatDay(day, 'DD-MMM'))
  const mlabel = months.map(month => formatDay(month, 'MMM-YY'))
  return {
    head1: ['Type', 'Total', ...dlabel, ...mlabel],
    data1: mdata.map(({ label, data }, row) => [label, sum(data, each => each), ...ddata[row]!.data, ...data]),
    mlabel,
    mdata,
    dlabel,
    ddata,
  }
}

export const methods: Handlers = {
  dashList: managers(({ store, school }) => {
    // Whoever has mended what the figures complain of shouldn't have to wait for the night.
    store.put(Figures, figuresOf(store, school()))
    return usageOf(store, school()._id, today())
  }),
}
