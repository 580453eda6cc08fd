/*
 * Plays 250 random steps on a sample school and compares the class sheets with a plain model,
 * `ways`, after each deed that was done. A deed returns nothing where it doesn't apply; otherwise
 * it calls the server and changes the model only after the call has succeeded. Leavings that are
 * over then enter the model, and `check` compares day by day. Clock, store and model carry over
 * from step to step.
 */
import { afterAll, expect, test, vi } from 'vitest'
import { addDays, type Day, dateOf, eachDay, momentOn, today } from '../../../contract/days.ts'
import { className, presentOn } from '../../../contract/setup/classyear.ts'
import { features } from '../../features.ts'
import { chances } from '../../sample/sample.ts'
import { sampleSchool } from '../../testing.ts'

/**
 * An office moves children, notes it in advance, corrects and cancels it, and notices mistakes days later. Here the way of each
 * child is kept once more as plainly as can be: from which day on in which class.
 */

vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-10-05T08:00') })
afterAll(() => void vi.useRealTimers())
const { store, as } = sampleSchool()

interface Step {
  from: Day
  /** Nothing from when the child is in no class. */
  of?: string
}

/** In the order of their days. */
type Way = Step[]

/**
 * The latest step that has begun counts: with A from the 5th and B from the 8th, the 7th gives A
 * and the 8th gives B. This needs the way sorted by day.
 */
const onDay = (way: Way, day: Day) => way.findLast(step => step.from <= day)?.of
/**
 * A step from the same day is replaced, so no day has two, and the order that `onDay` and `last`
 * rely on is kept.
 */
const changed = (way: Way, step: Step) =>
  [...way.filter(each => each.from !== step.from), step].sort((a, b) => a.from.localeCompare(b.from))
const last = (way: Way, of: string) => way.findLast(step => step.of === of)

test('whatever is moved, corrected and cancelled, each child is every day on the sheet of the class where it belongs', async () => {
  const chance = chances('days')
  const pick = <T>(from: readonly T[]) => from[Math.floor(chance() * from.length)]!
  const start = today()
  const mains = () => store.find('Classyear', { schoolID: 'GRN', typeOfClass: 'Main', year: '2026', status: true })
  const classes = mains().slice(0, 5)
  const nameOf = (id: string | undefined) => id && className(store.need('Classyear', id))
  // Two children at most from each of five classes: with so few, many deeds fall on the same child
  // and build on one another.
  const children = classes.flatMap(of => presentOn(of, start).slice(0, 2)).map(line => line._id!)
  const ways = new Map<string, Way>(
    children.map(id => [
      id,
      [{ from: start, of: classes.find(of => presentOn(of, start).some(line => line._id === id))!._id }],
    ]),
  )
  /** The noted last days; once they are over also with what would have been. */
  const leavings = new Map<string, { lastDay: Day; way?: Way }>()
  let office = await as('principal')

  const story: string[] = []
  function check() {
    // Days gone by are compared too, so a deed that wrongly alters the past is noticed. Twenty
    // days reach beyond the farthest plan, which is seven days ahead.
    const horizon = eachDay(start, addDays(today(), 20))
    for (const id of children) {
      const way = ways.get(id)!
      const isIn = (day: Day) => (of: ReturnType<typeof mains>[number]) =>
        presentOn(of, dateOf(day)).some(line => line._id === id)
      const all = mains()
      // A child who is in two classes on one day gets both names joined, which shows as a
      // difference.
      const is = horizon.map(day => all.filter(isIn(day)).map(className).join(' and '))
      const should = horizon.map(day => nameOf(onDay(way, day)) ?? '')
      // Keeps only the days on which the name changes: A, A, B becomes two entries, for the first
      // and the third day. A failure is then short to read.
      const turns = (names: string[]) =>
        names.flatMap((name, place) => (name === names[place - 1] ? [] : `${horizon[place]} ${name}`))
      expect(turns(is), `${id}: ${story.filter(each => each.includes(id)).join(', ')}`).toEqual(turns(should))
    }
  }

  for (let step = 0; step < 250; step++) {
    const id = pick(children)
    const way = ways.get(id)!
    const [now, other] = [onDay(way, today()), pick(classes)._id]
    const isActive = store.need('Student', id).status
    const { studentID } = store.need('Student', id)
    const day = addDays(today(), pick([0, 0, 1, 3, 7, -2]))
    const set = (next: Way) => void ways.set(id, next)
    const deeds: Record<string, () => Promise<unknown> | undefined> = {
      move() {
        // A move may be dated back, but not to before the present stay began. `now` comes from the
        // way itself, so `last` finds a step.
        if (!isActive || !now || now === other || day < last(way, now)!.from) return
        const move = {
          schoolID: 'GRN',
          idSelected: now,
          toClass: other,
          joinDate: dateOf(day),
          studentName: [studentID],
        }
        // With A from the 5th and B planned from the 12th, a move on the 6th to C from the 7th
        // leaves A from the 5th and C from the 7th.
        return office.call('stdMoveGroup', move).then(() =>
          // What was planned until now is so no longer.
          set(
            changed(
              way.filter(each => each.from <= today()),
              { from: day, of: other },
            ),
          ),
        )
      },
      cancel() {
        // The call names only the child and the class, so a planned return to the present class
        // couldn't be told from the present stay.
        const plan = way.find(each => each.from > today() && each.of && each.of !== now)
        if (!isActive || !plan) return
        return office
          .call('stdRemoveGroup', { idSelected: id, groupsName: plan.of }, pick(['slip', 'change']))
          .then(() => set(way.filter(each => each !== plan)))
      },
      'was never there'() {
        // The step before runs on afterwards: with A from the 5th and B from the 8th, taking B
        // away leaves A on the 8th too. A single step has none before it.
        if (!isActive || !now || way.length < 2) return
        return office
          .call('stdRemoveGroup', { idSelected: id, groupsName: now }, 'slip')
          .then(() => set(way.filter(each => each !== last(way, now))))
      },
      join() {
        if (!isActive || now || way.some(each => each.from > today())) return
        return office
          .call('stdAddGroup', { idSelected: id, groupsName: other })
          .then(() => set(changed(way, { from: today(), of: other })))
      },
      'last day'() {
        const lastDay = addDays(today(), pick([-1, 0, 2]))
        // A last day before the latest step, planned ones included, is not tried. An empty way
        // passes, as `lastDay` is then compared with itself.
        if (!isActive || !(lastDay >= (way.at(-1)?.from ?? lastDay))) return
        // The way stays as it is for now; the loop after the deed ends it once the last day is
        // over.
        return office.call('exitStd', { idSelected: id, lastDate: dateOf(lastDay) }).then(() => {
          leavings.set(id, { lastDay })
        })
      },
      'stays after all'() {
        const leaving = leavings.get(id)
        if (!leaving) return
        return office.call('exitStd', { idSelected: id }).then(() => {
          leavings.delete(id)
          if (leaving.way) set(leaving.way)
        })
      },
      // The server may have been off for some nights.
      async sleep() {
        // The clock has to move before the nightly work runs. That runs once even after four days,
        // so it must catch up on all of them.
        vi.setSystemTime(momentOn(addDays(today(), pick([1, 1, 4])), '00:01'))
        for (const { daily } of features) if (daily) await store.change(() => daily(store))
        office = await as('principal')
      },
    }
    const name = pick([...Object.keys(deeds), 'move', 'move', 'cancel'])
    const deed = deeds[name]!()
    if (!deed) continue
    await deed
    story.push(`${today()} ${name} ${id} ${day} ${nameOf(other)}`)
    // With the 7th as last day, this takes effect from the 8th: later steps go, and one without a
    // class begins on the 8th. The whole way is kept in `leaving.way` for `stays after all`, and
    // its presence keeps this from being done twice.
    for (const [child, leaving] of leavings) {
      const { lastDay, way: before } = leaving
      if (before || lastDay >= today()) continue
      leaving.way = ways.get(child)!
      ways.set(child, [...leaving.way.filter(each => each.from <= lastDay), { from: addDays(lastDay, 1) }])
    }
    check()
  }
}, 120_000)
