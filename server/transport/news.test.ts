/*
 * Plays 120 random steps on a sample school, and checks after each what two families and a driver
 * can read about their buses. The test keeps a plain model of buses, stops and rides: a deed
 * changes the model and makes the same change through the calls of the office or the principal.
 * From the model, truthFor works out what a family should know, and `known` carries what it was
 * told from step to step. The clock is faked, and only nextMorning moves it on.
 */
import { afterAll, expect, test, vi } from 'vitest'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, type Day, dateOf, formatDay, momentOn, today } from '../../contract/days.ts'
import { LastTold, Notices } from '../../contract/messages/kinds.ts'
import { BusStops, Vehicles } from '../../contract/transport/kinds.ts'
import { features } from '../features.ts'
import { chances } from '../sample/sample.ts'
import { sampleSchool } from '../testing.ts'

vi.useFakeTimers({ toFake: ['Date'], now: momentOn('2026-10-05', '08:00') })
afterAll(() => void vi.useRealTimers())
const { store, as, sentTo, student, employee } = sampleSchool()

const route = (class1: string) => store.first(Classes, { schoolID: 'GRN', class1 })!

/** What somebody still reads about buses. */
const newsOf = (userId: string) =>
  store.find(Notices, { userId, 'about.cache': LastTold.cache }).map(({ data }) => data.post!.msg)

async function nextMorning() {
  // One minute past midnight, so that today() is already the new day when the daily work runs.
  vi.setSystemTime(momentOn(addDays(today(), 1), '00:01'))
  for (const { daily } of features) if (daily) await store.change(() => daily(store))
}

test('whatever changes on the buses, each family has the one notice that is true, and hears nothing twice', async () => {
  const chance = chances('buses')
  const pick = <T>(from: readonly T[]) => from[Math.floor(chance() * from.length)]!
  const [office, principal] = [await as('transport'), await as('principal')]

  // The plain table: the routes with their stops, and who rides where from when until when.
  const buses = ['Route1', 'Route2'].map((name, at) => ({
    name,
    runs: true,
    plate: `MH 12 AB 100${at + 1}`,
    driver: ['Ramesh Yadav', 'Suresh Gowda'][at]!,
    stops: route(name)
      .busStop!.slice(0, 3)
      .map(stop => ({ ...stop, place: 0, isListed: true })),
  }))
  // Days are compared as text, and '9' sorts after all the days of this test: it stands for a ride
  // without an end.
  const diya = { on: 'Route1', at: 'R13', from: '2026-04-01', until: '9' }
  const families = [
    { name: 'Diya Krishnan', user: 'user-parent', rides: [diya] },
    { name: 'Zoya Sheikh', user: 'user-parent2', rides: [] as (typeof diya)[] },
  ]
  type Bus = (typeof buses)[number]
  type Family = (typeof families)[number]

  const ridesOn = (day: Day, { rides }: Family) =>
    buses.flatMap(({ name, runs, plate, driver, stops }) => {
      // The first day counts and the last doesn't: a ride from 2026-10-05 until 2026-10-07 holds
      // on the 5th and the 6th.
      const ride = rides.find(({ on, from, until }) => on === name && from <= day && day < until)
      // A ride keeps its code while the stop is struck from the list. It reads “no stop yet” until
      // the stop is listed again.
      const stop = stops.find(({ code, isListed }) => isListed && code === ride?.at)
      const where = stop ? `stop ${stop.stopName}, pick-up ${stop.pickUp}, drop ${stop.drop}` : 'no stop yet'
      const text = `${route(name).classDescription}, ${where}, bus ${plate}, driver ${driver}`
      return ride && runs ? { text, place: stop?.place } : []
    })
  /** What holds from now on, and from later days on; the place of a stop is on the map alone. */
  const truthFor = (family: Family) => {
    const noted = family.rides.flatMap(({ from, until }) => [from, until]).filter(day => day > today() && day < '9')
    // A phase with the same rides as the one before is dropped, so a day noted twice counts once.
    // The first has none before it and stays, even with no rides at all.
    const phases = ['now', ...noted.sort()]
      .map(from => ({ from, rides: ridesOn(from === 'now' ? today() : from, family) }))
      .filter(({ rides }, at, all) => JSON.stringify(rides) !== JSON.stringify(all[at - 1]?.rides))
    const text = phases
      .map(({ from, rides }) => {
        const all = rides.map(each => each.text).join(', ') || 'none'
        return `School bus from ${from === 'now' ? from : formatDay(from)} on: ${all}.`
      })
      .join(' ')
    // The places are in `all` but not in the text: a stop that has only moved must bring a new
    // notice with the same words.
    return { text, all: JSON.stringify(phases) }
  }

  const change = (bus: Bus, set: Partial<Classyear>) => office.update(Classes, route(bus.name)._id, { set })
  // Sends the whole list of stops anew, without the model's own fields. The location comes from
  // the stop's record, so that an earlier move isn't undone.
  const list = (bus: Bus) =>
    change(bus, {
      busStop: bus.stops
        .filter(each => each.isListed)
        .map(({ place, isListed, ...stop }) => ({ ...stop, loc: store.need(BusStops, stop.id).loc })),
    })
  // The ride that still runs or is yet to begin. One that ends today is over.
  const lastOn = ({ name }: Bus, { rides }: Family) => rides.findLast(({ on, until }) => on === name && until > today())

  const isOn = (bus: Bus, { rides }: Family) =>
    rides.some(({ on, from, until }) => on === bus.name && from <= today() && today() < until)

  const deeds = {
    async rename(_: Bus, stop: Bus['stops'][number], __: Family, step: number) {
      stop.stopName = `Corner ${step}`
      await office.update(BusStops, stop.id!, { set: { stopName: stop.stopName } })
    },
    async move(_, stop, __, step) {
      // The step makes each place a new one: step 7 puts the stop at 73.007.
      stop.place = step
      await office.update(BusStops, stop.id!, { set: { location: `18.5,${73 + step / 1000}` } })
    },
    async retime(bus, stop, _, step) {
      // Adding 0 to 49 to 10 keeps the minutes valid and at two digits: step 73 gives 07:33.
      stop.pickUp = `07:${10 + (step % 50)}`
      await list(bus)
    },
    async strikeOrList(bus, stop) {
      stop.isListed = !stop.isListed
      await list(bus)
    },
    async stopOrRun(bus) {
      bus.runs = !bus.runs
      await change(bus, { status: bus.runs })
    },
    async replate(bus, _, __, step) {
      bus.plate = `KA ${step}`
      await office.update(Vehicles, route(bus.name).busNo!, { set: { registrationNo: bus.plate } })
    },
    async handOver(bus) {
      // This may pick the driver that the bus already has. Then nothing has changed, and no notice
      // may come.
      bus.driver = pick(['Ramesh Yadav', 'Suresh Gowda'])
      await change(bus, { busDriver: [employee(bus.driver).teacherID] })
    },
    async ride(bus, stop, family) {
      const ride = lastOn(bus, family)
      const [{ _id, studentID }, class1] = [student(family.name), route(bus.name)._id]
      // With a ride but a stop that isn't listed neither branch runs, and the step checks that
      // nobody hears anything.
      if (ride && stop.isListed) {
        ride.at = stop.code!
        const data = [['U', studentID, '', '', '', stop.code!]]
        await office.call('loadBus', { schl: 'GRN', dtype: '191', cls: class1, data })
      } else if (!ride) {
        const from = addDays(today(), pick([0, 1, 2]))
        // Who comes back gets on where that was before. Who was taken off on the first day had never come.
        const at = family.rides.findLast(({ on, from, until }) => on === bus.name && from < until)?.at ?? ''
        family.rides.push({ on: bus.name, at, from, until: '9' })
        await principal.call('insertStudentToClass', { schoolID: 'GRN', class1, studentID: [_id], doj: dateOf(from) })
      }
    },
    async takeOff(bus, _, family) {
      const ride = lastOn(bus, family)
      if (!ride) return
      // A ride that was to begin on the 7th and is taken off on the 5th ends before it starts, so
      // it holds on no day.
      ride.until = today()
      const { _id, studentID } = student(family.name)
      await principal.call('removeStd', _id, studentID, route(bus.name)._id, 'remove', 'GRN')
    },
    nextMorning,
  } satisfies Record<string, (bus: Bus, stop: Bus['stops'][number], family: Family, step: number) => Promise<void>>

  // Nobody was told what was so all along.
  expect(store.find(Notices, { 'about.cache': LastTold.cache })).toEqual([])
  // Counts what was sent, where newsOf reads what still stands. A notice that replaces its like
  // would hide there that the family heard it twice.
  const heard = (user: string) =>
    sentTo(user).filter(each => /School bus from (now|..-...-..) on/.test(each.body)).length
  /** In any order, as what has changed comes first. */
  const plain = (text: string) =>
    text
      .replace(/^.*?: (?=School)|School bus from now on: none\. (?=School)|As before: | \(moved\)/g, '')
      .split(/(?:,| ·|\.|on:) ?/)
      .sort()
  const known = families.map(family => ({
    all: truthFor(family).all,
    heard: heard(family.user),
    reads: [] as string[],
  }))
  // Diya starts out on Route1, which Ramesh Yadav drives.
  let drove = true
  for (let step = 1; step <= 120; step++) {
    const bus = pick(buses)
    // A stopped bus can only be started again; the other deeds need one that runs.
    const deed = bus.runs ? pick(Object.keys(deeds) as (keyof typeof deeds)[]) : 'stopOrRun'
    await deeds[deed](bus, pick(bus.stops), pick(families), step)
    for (const [at, family] of families.entries()) {
      const { text, all } = truthFor(family)
      const told = known[at]!
      // A day that comes as it was told is no news.
      if (deed !== 'nextMorning' && all !== told.all)
        Object.assign(told, { heard: told.heard + 1, reads: [plain(text)] })
      // Taken over even when nothing was told: after a new morning the phases differ by the date
      // alone, and the next deed would wrongly be expected to bring news.
      told.all = all
      const note = `${step}: ${deed}, ${family.name}`
      expect(newsOf(family.user).map(plain), note).toEqual(told.reads)
      expect(heard(family.user), note).toBe(told.heard)
    }
    // The driver too has one notice at most, as a new one takes the place of the old.
    const [awaits = '', ...others] = newsOf('user-driver')
    expect(others).toEqual([])
    const drivesHer = buses.some(each => each.runs && each.driver === 'Ramesh Yadav' && isOn(each, families[0]!))
    // He reads only what has changed: that she comes, or who does at her stop without her.
    if (drivesHer !== drove) expect(awaits.includes('Diya Krishnan'), `${step}: ${deed}, driver`).toBe(drivesHer)
    drove = drivesHer
  }
})
