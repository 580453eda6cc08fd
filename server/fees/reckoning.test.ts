/*
 * Plays random deeds against a fee office from June 2026 into May 2027 and, after each, compares
 * the quarterly charges in the accounts with a second, much simpler reckoning. A deed acts on the
 * office and then on the diary, where stays are half-open spans: the day of `until` no longer
 * belongs to them. Tuition follows from the stays alone, but fares also depend on when a month was
 * booked, so `rides` remembers that. `bookRides` therefore has to run between the deed and the
 * comparison.
 */
import { expect, test } from 'vitest'
import { addDays, addMonths, type Day, dayOf, today } from '../../contract/days.ts'
import { latest } from '../../contract/fees/schedule.ts'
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
/**
 * As the diary treats them, a slip corrects what was entered wrongly and reaches back, while a
 * change holds from today on.
 */
const either = (): Meant => pick(['slip', 'change'])

interface Stay {
  of: string
  from: Day
  until?: Day
  /**
   * The day on which the office recorded it, up to 40 days after `from`. A stay that is undone on
   * this same day leaves the diary altogether.
   */
  entered: Day
  /** The class that was left for this one. */
  after?: Stay | undefined
  stop: string
}

const never = '9999-01-01'
const months = Array.from({ length: 12 }, (_, at) => addMonths('2026-06-01', at))
/**
 * Days are ISO text, so comparing strings compares dates. A stay that ends on 2026-09-01 has no
 * day in September, since `first < until` fails.
 */
const hasDayIn = (first: Day, end: Day) => (stay: Stay) => stay.from < end && first < (stay.until ?? never)

const prices: Record<string, number> = { '5A': 12_000, '5B': 12_000, '6A': 15_500 }

/** A quarter costs what the first class asks in which the child spent a day of it. */
const tuition = (stays: Stay[]) =>
  [0, 3, 6, 9].map(at => prices[stays.find(hasDayIn(months[at]!, addMonths(months[at]!, 3)))?.of ?? ''] ?? 0)

const rideIn = (month: Day, stays: Stay[]) => stays.find(hasDayIn(month, addMonths(month, 1)))

/** What each month on the bus was booked with. */
type Rides = Map<Day, { stop: string; fare: number }>

test('each child owes what a plain reckoning of its days gives, also after corrections', async () => {
  const office = await feeOffice(school)
  const children = ['Asha', 'Bela', 'Chandu', 'Dev']
  for (const child of children) await office.admit(child)
  await office.passTo('2026-06-01')
  await office.open()
  const diary = new Map(
    children.map(child => [child, { Main: [] as Stay[], BusRoute: [] as Stay[], rides: new Map() as Rides }]),
  )
  const rates: Record<string, number> = { FAR: 1000, NEAR: 700 }

  const series = { Main: Object.keys(prices), BusRoute: ['R1'] }
  const isIn = (stay: Stay | undefined): stay is Stay => !!stay && !stay.until

  /** A month that has begun stays as it is, but for who is entered today. */
  function bookRides() {
    for (const { BusRoute, rides } of diary.values())
      for (const month of months) {
        const stay = rideIn(month, BusRoute)
        if (!stay) rides.delete(month)
        else if (month > today() || !rides.has(month) || stay.entered === today())
          rides.set(month, { stop: stay.stop, fare: rates[stay.stop]! })
      }
  }

  async function join(child: string, kind: keyof typeof series, stays: Stay[]) {
    // Not before the last stay ended or the year began, so stays can't overlap: on 2026-06-05,
    // nine days back would be 2026-05-27, and 2026-06-01 is taken.
    const from = latest(addDays(today(), pick([0, -1, -9, -40])), stays.at(-1)?.until ?? '2026-06-01')
    const [of, stop] = [pick(series[kind]), pick(['FAR', 'NEAR'])]
    await office.join(child, of, { doj: from, ...(kind === 'BusRoute' && { stop }) })
    stays.push({ of, from, entered: today(), stop })
  }

  async function move(child: string, stays: Stay[], here: Stay) {
    const of = pick(series.Main.filter(each => each !== here.of))
    await office.move(child, here.of, of)
    // Who is moved on the day of entry was never there.
    if (here.entered === today()) stays.pop()
    else here.until = today()
    // Relies on the lines above: if `here` was dropped, it has no `until`, and the link goes to
    // the class before it. Taking back this move later then reopens a stay that is still in the
    // diary.
    stays.push({ of, from: today(), entered: today(), after: here.until ? here : here.after, stop: '' })
  }

  async function remove(child: string, stays: Stay[], here: Stay) {
    const meant = either()
    await office.remove(child, here.of, meant)
    if (meant === 'change' && here.entered !== today()) here.until = today()
    else {
      // After a move from 5A to 5B, taking back 5B puts the child in 5A again, as if there had
      // been no move.
      stays.pop()
      if (here.after) delete here.after.until
    }
  }

  async function alterStop(child: string, here: Stay) {
    const [stop, meant, known] = [pick(['FAR', 'NEAR']), either(), here.stop]
    await office.edit(child, here.of, { bstop: office.own(stop) }, undefined, meant)
    here.stop = stop
    const { BusRoute, rides } = diary.get(child)!
    // A correction also rewrites months that have begun, but not those of an earlier stay or
    // booked with another stop. After a change, they are left to `bookRides`.
    if (meant === 'slip' && stop !== known)
      for (const [month, ride] of rides)
        if (ride.stop === known && rideIn(month, BusRoute) === here) rides.set(month, { stop, fare: rates[stop]! })
  }

  async function alterRate() {
    const [stop, rate, meant] = [pick(['FAR', 'NEAR']), Math.round(60_000 + 80_000 * chance()) / 100, either()]
    await office.setRate(stop, `${rate}`, meant)
    if (meant === 'slip')
      for (const { rides } of diary.values())
        for (const ride of rides.values()) if (ride.stop === stop && ride.fare === rates[stop]) ride.fare = rate
    // Has to come last, because a slip finds its rides by the old rate. Months booked at a still
    // older rate keep it.
    rates[stop] = rate
  }

  const story: string[] = []
  while (today() < '2027-05-20') {
    const child = pick(children)
    const kind = pick(['Main', 'BusRoute'] as const)
    const stays = diary.get(child)![kind]
    const here = stays.at(-1)
    // Put on again on the day of leaving, with that as the first day, nobody was there before.
    if (here?.until === today()) {
      await office.passTo(addDays(today(), 1))
      continue
    }
    // Paying is among the deeds though the diary ignores it: charges must not move when money
    // comes in.
    const deed = !isIn(here) ? 'join' : pick(kind === 'Main' ? ['move', 'remove', 'pay'] : ['stop', 'rate', 'remove'])
    if (!isIn(here)) await join(child, kind, stays)
    else if (deed === 'move') await move(child, stays, here)
    else if (deed === 'remove') await remove(child, stays, here)
    else if (deed === 'stop') await alterStop(child, here)
    else if (deed === 'rate') await alterRate()
    else await office.pay(child)
    bookRides()
    story.push(`${today()} ${deed} ${child} ${JSON.stringify(diary.get(child)![kind])} ${JSON.stringify(rates)}`)
    for (const [name, { Main, rides }] of diary) {
      const fares = [0, 3, 6, 9].map(at => total(months.slice(at, at + 3), month => rides.get(month)?.fare))
      expect(charged(office, name), story.slice(-12).join('\n')).toEqual([tuition(Main), fares])
    }
    // Zero days lets several deeds fall on one day, which puts the rules for entries of today to
    // use.
    await office.passTo(addDays(today(), pick([0, 1, 3, 12])))
  }
})

/** By quarter, for tuition and for the bus. */
const charged = (office: Office, child: string) =>
  ['JUNIOR SENIOR', 'BUS'].map(codes =>
    [0, 3, 6, 9].map(at =>
      plus(
        ...(office.accountOf(child)?.feePay ?? [])
          .filter(({ paycd, paySt }) => codes.includes(paycd.split('x')[0]!) && dayOf(paySt) === months[at])
          .map(item => item.payIn),
      ),
    ),
  )
