/*
 * Takes a sample school through a next year that is dated wrongly and checks that students' first
 * days and the school's current year come out right. The steps build on each other: the class is
 * added, filled by promotion, misdated, left to the daily jobs and then corrected.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { yearAfter } from '../../contract/classes/years.ts'
import { addDays, type Day, dateOf, dayOf, momentOn, today } from '../../contract/days.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { features } from '../features.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, classNamed } = sampleSchool()
const school = () => store.need(Schools, 'GRN')

/**
 * Only `Date` is faked, so timers that awaited work may need still run. The jobs run once, at a
 * minute past midnight on the given day, however many days were skipped.
 */
async function nightsPass(to: Day) {
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(to, '00:01') })
  for (const { daily } of features) if (daily) await store.change(() => daily(store))
}
afterEach(() => void vi.useRealTimers())

test('a mistyped beginning moves nobody into next year’s class, or only until it is put right', async () => {
  const office = await as('principal')
  const [running, next, begins] = [school().currYear, yearAfter(school()), dayOf(school().nextYearStDt!)]
  const [mistyped, toClass] = [addDays(begins, -365), `GRN-${next}-6-N`]
  const noted = { schoolID: 'GRN', class1: '6', section: 'N', year: next, typeOfClass: 'Main', status: true }
  await office.call('insClass', noted)
  const up = { schoolID: 'GRN', idSelected: classNamed('5')._id, toClass, allStd: true }
  // The set folds equal days into one, so a single entry means that the whole class began
  // together.
  const firstDays = () => [...new Set(store.need(Classes, toClass).studentList!.map(({ doj }) => dayOf(doj!)))]

  const early = office.call('stdPromoGroup', { ...up, joinDate: dateOf(mistyped) })
  await expect.soft(early).rejects.toThrow('6-N')
  await office.call('stdPromoGroup', up)
  expect.soft(firstDays()).toEqual([begins])

  for (const day of [mistyped, today()]) {
    const changed = office.update(Schools, 'GRN', { set: { nextYearStDt: dateOf(day) } })
    await expect.soft(changed).rejects.toThrow('Current academic year')
  }

  // The class itself takes the wrong day that the school's record refused.
  const classBegins = (day: Day) => office.update(Classes, toClass, { set: { validStDt: dateOf(day) } })
  await classBegins(mistyped)
  await nightsPass(addDays(today(), 2))
  await classBegins(begins)
  expect.soft(firstDays()).toEqual([begins])
  expect.soft(school().currYear).toBe(running)
})
