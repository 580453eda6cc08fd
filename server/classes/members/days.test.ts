import { expect, test } from 'vitest'
import { presentOn } from '../../../contract/classes/stays.ts'
import { addDays, addMonths, type Day, dateOf, dayOf, eachDay, today } from '../../../contract/days.ts'
import { total } from '../../../contract/money.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { features } from '../../features.ts'
import { feeOffice, setDay } from '../../fees/testing.ts'
import { chances } from '../../sample/sample.ts'
import { sampleSchool } from '../../testing.ts'

/**
 * An office moves children, notes it in advance, corrects and cancels it, and notices mistakes days later. Here the way of each
 * child is kept once more as plainly as can be: from which day on in which class. The sheets and the fees have to agree with it.
 */

setDay('2026-12-26')
const school = sampleSchool()
const { store } = school

interface Step {
  from: Day
  /** Nothing from when the child is in no class. */
  of?: string
  entered: Day
}

/** In the order of their days. */
type Way = Step[]

const onDay = (way: Way, day: Day) => way.findLast(step => step.from <= day)
/** Who goes on in the same class doesn't begin there anew. */
const plain = (way: Way) => way.filter((step, at) => !at || step.of !== way[at - 1]!.of)
const changed = (way: Way, step: Step) =>
  [...way.filter(each => each.from !== step.from), step].sort((a, b) => a.from.localeCompare(b.from))

/** The way of who leaves the school after that day. */
const until = (way: Way, lastDay: Day) =>
  plain([...way.filter(each => each.from <= lastDay), { from: addDays(lastDay, 1), entered: today() }])

const prices: Record<string, number> = { '5A': 12_000, '5B': 3000, '6A': 15_500 }
const classes = Object.keys(prices)
const quarters = [0, 3, 6, 9].map(at => addMonths('2026-06-01', at))

/** A quarter costs what the first class asks in which the child spent a day of it. */
const owed = (way: Way) =>
  quarters.map(first => {
    const isIn = ({ of }: Step, at: number) => !!of && !(way[at + 1] && way[at + 1]!.from <= first)
    const step = way.find((each, at) => isIn(each, at) && each.from < addMonths(first, 3))
    return step ? prices[step.of!]! : 0
  })

test('whatever is moved, corrected and cancelled, each child is every day where it belongs, and owes what that costs', async () => {
  const chance = chances('g')
  const pick = <T>(from: readonly T[]) => from[Math.floor(chance() * from.length)]!
  const office = await feeOffice(school)
  await office.setTemplates('5B', ['STAFF'])
  const children = ['Asha', 'Bela', 'Chandu', 'Dev']
  for (const child of children) await office.admit(child)
  await office.passTo('2026-06-01')
  const start = today()
  const ways = new Map<string, Way>()
  for (const child of children) {
    ways.set(child, [{ from: start, of: pick(classes), entered: start }])
    await office.join(child, ways.get(child)![0]!.of!)
  }
  // From now on the accounts follow by themselves.
  await office.recalculate()
  /** The noted last days; once they are over also with what would have been. */
  const leavings = new Map<string, { lastDay: Day; way?: Way }>()

  const story: string[] = []
  async function check() {
    const horizon = eachDay(start, addDays(today(), 20))
    for (const child of children) {
      const way = ways.get(child)!
      const isIn = (day: Day) => (name: string) =>
        presentOn(office.classOf(name), day).some(line => line._id === office.idOf(child))
      const leaving = leavings.get(child)
      const isNoted = leaving && !leaving.way
      const days = isNoted ? horizon.filter(day => day <= leaving.lastDay) : horizon
      const is = days.map(day => classes.filter(isIn(day)).join(' and '))
      const should = days.map(day => onDay(way, day)?.of ?? '')
      const turns = (names: string[]) =>
        names.flatMap((name, place) => (name === names[place - 1] ? [] : `${horizon[place]} ${name}`))
      const items = office.accountOf(child)?.feePay ?? []
      const charged = quarters.map(first =>
        total(
          items.filter(item => dayOf(item.paySt) === first),
          item => item.payIn,
        ),
      )
      const told = story.filter(each => each.includes(child)).join('\n')
      const asked = isNoted ? until(way, leaving.lastDay) : way
      expect([turns(is), charged], told).toEqual([turns(should), owed(asked)])
    }
  }

  while (today() < '2027-05-10') {
    const child = pick(children)
    const way = ways.get(child)!
    const now = onDay(way, today())
    const [entered, other] = [today(), pick(classes)]
    const { _id, status: isActive, studentID } = store.need(Students, office.idOf(child))
    const day = addDays(entered, pick([0, 0, 1, 3, 7, -2]))
    const set = (next: Way) => void ways.set(child, plain(next))
    const { call } = office.principal()
    const takeOff = (name: string, meant: 'slip' | 'change') =>
      call('stdRemoveGroup', { idSelected: _id, groupsName: office.classId(name) }, meant)
    const isPlanned = way.some(each => each.from > entered)
    const deeds: Record<string, () => Promise<unknown> | undefined> = {
      move() {
        if (!isActive || !now?.of || now.of === other || day < now.from) return
        // Who will have left by then goes nowhere.
        if (day > (leavings.get(child)?.lastDay ?? day)) return
        // A place that was entered today and ends today was a slip.
        if (now.entered === day && now.from < day) return
        const [idSelected, toClass] = [now.of, other].map(office.classId) as [string, string]
        const move = { schoolID: 'GRN', idSelected, toClass, joinDate: dateOf(day), studentName: [studentID] }
        // What was planned until now is so no longer.
        const before = way.filter(each => each.from <= entered)
        return call('stdMoveGroup', move).then(() => set(changed(before, { from: day, of: other, entered })))
      },
      cancel() {
        const plan = way.find(each => each.from > entered && each.of && each.of !== now?.of)
        if (!isActive || !plan) return
        return takeOff(plan.of!, pick(['slip', 'change'])).then(() => set(way.filter(each => each !== plan)))
      },
      'was never there'() {
        if (!isActive || !now?.of || way.length < 2) return
        return takeOff(now.of, 'slip').then(() => set(way.filter(each => each !== now)))
      },
      'leaves the class'() {
        if (!isActive || !now?.of || isPlanned || now.entered === entered) return
        // Without a day there, the child is still where it was before.
        const rest = now.from === entered ? way.filter(each => each !== now) : changed(way, { from: entered, entered })
        return takeOff(now.of, 'change').then(() => set(rest))
      },
      join() {
        if (!isActive || now?.of || isPlanned || now?.from === entered) return
        return call('stdAddGroup', { idSelected: _id, groupsName: office.classId(other) }).then(() =>
          set(changed(way, { from: entered, of: other, entered })),
        )
      },
      'last day'() {
        const lastDay = addDays(entered, pick([-1, 0, 2]))
        if (!isActive) return
        return call('exitStd', { idSelected: _id, lastDate: dateOf(lastDay) }).then(() => {
          leavings.set(child, { lastDay })
        })
      },
      'stays after all'() {
        const leaving = leavings.get(child)
        if (!leaving) return
        return call('exitStd', { idSelected: _id }).then(() => {
          leavings.delete(child)
          if (leaving.way) set(leaving.way)
        })
      },
      async 'first day mistyped and put right'() {
        if (!isActive || leavings.has(child)) return
        const { doj: right } = store.need(Students, _id)
        for (const doj of [dateOf(addDays(entered, pick([-200, 2, 90]))), right])
          await office.principal().update(Students, _id, { set: { doj } })
      },
      // The server may have been off for some nights.
      async sleep() {
        await office.passTo(addDays(entered, pick([1, 3, 9])))
        for (const { daily } of features) if (daily) await store.change(() => daily(store))
      },
    }
    const name = pick([...Object.keys(deeds), 'move', 'move', 'cancel'])
    const isGivenUp = way.some(each => each.from > (leavings.get(child)?.lastDay ?? each.from))
    if (isGivenUp && !['last day', 'stays after all', 'sleep'].includes(name)) continue
    const deed = deeds[name]!()
    if (!deed) continue
    await deed
    story.push(`${entered} ${name} ${child} ${day} ${other}`)
    for (const [leaver, leaving] of leavings) {
      if (leaving.way || leaving.lastDay >= today()) continue
      leaving.way = ways.get(leaver)!
      ways.set(leaver, until(leaving.way, leaving.lastDay))
    }
    await check()
  }
})
