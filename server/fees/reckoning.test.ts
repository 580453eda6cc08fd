import { expect, test } from 'vitest'
import { addDays, addMonths, type Day, dayOf, today } from '../../contract/days.ts'
import { earliest, latest } from '../../contract/fees/schedule.ts'
import type { Meant } from '../../contract/meant.ts'
import { plus, total } from '../../contract/money.ts'
import { chances } from '../sample/sample.ts'
import { sampleSchool } from '../testing.ts'
import { feeOffice, type Office, setDay } from './testing.ts'

/** A year of joining, moving, leaving and correcting. The test keeps its own diary, and reckons from that what is owed. */

setDay('2026-12-26')
const school = sampleSchool()

const chance = chances('reckoning')
const pick = <T>(from: readonly T[]) => from[Math.floor(chance() * from.length)]!
const either = (): Meant => pick(['slip', 'change'])

/** What held since when, the latest last. */
type Since<T> = [Day, T][]
const on = <T>(list: Since<T>, day: Day) => list.findLast(([since]) => since <= day)![1]

/** A change holds from today on. What was a slip never held. */
function alter<T>(list: Since<T>, value: T, meant: Meant) {
  const last = list.at(-1)!
  if (last[1] === value) return
  if (meant === 'slip' || last[0] === today()) last[1] = value
  else list.push([today(), value])
}

interface Stay {
  of: string
  from: Day
  until?: Day
  entered: Day
  /** The class that was left for this one. */
  after?: Stay | undefined
  stops: Since<string>
}

const never = '9999-01-01'
const months = Array.from({ length: 12 }, (_, at) => addMonths('2026-06-01', at))
const hasDayIn = (first: Day, end: Day) => (stay: Stay) => stay.from < end && first < (stay.until ?? never)
const quarterly = (amountIn: (first: Day) => number) =>
  [0, 3, 6, 9].map(at => total(months.slice(at, at + 3), amountIn))

const prices: Record<string, number> = { '5A': 12_000, '5B': 12_000, '6A': 15_500 }

/**
 * A quarter costs what the first class asks in which the child spent a day of it. Who was at the
 * school all along owes the year from its start.
 */
const tuition = (stays: Stay[]) =>
  [0, 3, 6, 9].map(at => {
    const end = addMonths(months[at]!, 3)
    const stay = stays.find(hasDayIn(months[at]!, end)) ?? (stays[0] && end <= stays[0].from ? stays[0] : undefined)
    return stay ? prices[stay.of]! : 0
  })

/** A month with a ride costs the fare of the last one. */
const rides = (stays: Stay[], rates: Record<string, Since<number>>) =>
  quarterly(first => {
    const stay = stays.find(hasDayIn(first, addMonths(first, 1)))
    if (!stay) return 0
    const day = earliest(addDays(addMonths(first, 1), -1), addDays(stay.until ?? never, -1))
    return on(rates[on(stay.stops, day)]!, day)
  })

test('each child owes what a plain reckoning of its days gives, also after corrections', {
  timeout: 200_000,
}, async () => {
  const office = await feeOffice(school)
  const children = ['Asha', 'Bela', 'Chandu', 'Dev']
  for (const child of [...children, 'Ela']) await office.admit(child)
  await office.passTo('2026-06-01')
  // The year's fees are open once somebody is charged.
  await office.join('Ela', '5A')
  await office.recalculate()
  const diary = new Map(children.map(child => [child, { Main: [] as Stay[], BusRoute: [] as Stay[] }]))
  const rates: Record<string, Since<number>> = { FAR: [['2026-01-01', 1000]], NEAR: [['2026-01-01', 700]] }

  const series = { Main: Object.keys(prices), BusRoute: ['R1'] }
  const isIn = (stay: Stay | undefined): stay is Stay => !!stay && !stay.until

  async function join(child: string, kind: keyof typeof series, stays: Stay[]) {
    const from = latest(addDays(today(), pick([0, -1, -9, -40])), stays.at(-1)?.until ?? '2026-06-01')
    const [of, stop] = [pick(series[kind]), pick(['FAR', 'NEAR'])]
    await office.join(child, of, { doj: from, ...(kind === 'BusRoute' && { stop }) })
    stays.push({ of, from, entered: today(), stops: [[from, stop]] })
  }

  async function move(child: string, stays: Stay[], here: Stay) {
    const of = pick(series.Main.filter(each => each !== here.of))
    await office.move(child, here.of, of)
    // Who is moved on the day of entry was never there.
    if (here.entered === today()) stays.pop()
    else here.until = today()
    stays.push({ of, from: today(), entered: today(), after: here.until ? here : here.after, stops: [] })
  }

  async function remove(child: string, stays: Stay[], here: Stay) {
    const meant = either()
    await office.remove(child, here.of, meant)
    if (meant === 'change' && here.entered !== today()) here.until = today()
    else {
      stays.pop()
      if (here.after) delete here.after.until
    }
  }

  async function alterStop(child: string, here: Stay) {
    const [stop, meant] = [pick(['FAR', 'NEAR']), either()]
    await office.edit(child, here.of, { bstop: office.own(stop) }, undefined, meant)
    if (here.entered === today()) here.stops = [[here.from, stop]]
    else alter(here.stops, stop, meant)
  }

  async function alterRate() {
    const [stop, rate, meant] = [pick(['FAR', 'NEAR']), pick([600, 950.5, 1300]), either()]
    await office.setRate(stop, `${rate}`, meant)
    alter(rates[stop]!, rate, meant)
  }

  const story: string[] = []
  while (today() < '2027-05-20') {
    const child = pick(children)
    const kind = pick(['Main', 'BusRoute'] as const)
    const stays = diary.get(child)![kind]
    const here = stays.at(-1)
    const deed = !isIn(here) ? 'join' : pick(kind === 'Main' ? ['move', 'remove', 'pay'] : ['stop', 'rate', 'remove'])
    if (!isIn(here)) await join(child, kind, stays)
    else if (deed === 'move') await move(child, stays, here)
    else if (deed === 'remove') await remove(child, stays, here)
    else if (deed === 'stop') await alterStop(child, here)
    else if (deed === 'rate') await alterRate()
    else await office.pay(child)
    story.push(`${today()} ${deed} ${child} ${JSON.stringify(diary.get(child)![kind])}`)
    if (deed === 'rate') await office.recalculate()
    for (const [name, { Main, BusRoute }] of diary)
      expect(charged(office, name), story.slice(-12).join('\n')).toEqual([tuition(Main), rides(BusRoute, rates)])
    await office.passTo(addDays(today(), pick([0, 1, 3, 12])))
  }
})

/** By quarter, for tuition and for the bus. */
const charged = (office: Office, child: string) =>
  ['Main', 'BusRoute'].map(series =>
    [0, 3, 6, 9].map(at =>
      plus(
        ...(office.accountOf(child)?.feePay ?? [])
          .filter(item => item.series === series && dayOf(item.paySt) === months[at])
          .map(item => item.payIn),
      ),
    ),
  )
