/*
 * Drives a sample school through 80 randomly drawn steps of joining, moving, leaving, returning,
 * closing classes and letting days pass, on a faked clock. After each step the derived records are
 * worked out anew inside a change that is then given up, and whatever would come out differently
 * fails the test. Store and clock are shared by all steps, so each starts from what the earlier
 * ones left.
 */
import { isDeepStrictEqual } from 'node:util'
import { afterAll, expect, test, vi } from 'vitest'
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import type { Doc } from '../../../contract/collections.ts'
import { addDays, dateOf, momentOn, today } from '../../../contract/days.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { rebuildRoleList } from '../../accounts/roleLists.ts'
import { Refused } from '../../core/rights/refusals.ts'
import { features } from '../../features.ts'
import { chances } from '../../sample/sample.ts'
import { sampleSchool } from '../../testing.ts'
import { changeMembership } from './membership.ts'

// Only `Date` is faked, so real timers go on running. This stands before the school is made, which
// so begins on this day too.
vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-10-05T08:00') })
afterAll(() => void vi.useRealTimers())
const { store, as } = sampleSchool()

const mirrors = ['Student', 'Teacher', 'Classyear', 'UsrRole'] as const
const records = () => mirrors.flatMap(cache => store.find(cache) as Doc[])

/** What the records of people, classes and accounts would say otherwise if all of it were worked out anew. */
async function disagreeing() {
  const before = new Set(records())
  let changed: Doc[] = []
  const onlyLooked = new Refused('This was only to look.')
  const look = store.change(() => {
    changeMembership(store, rolls => {
      for (const student of store.find(Students)) rolls.personChanged(student)
      for (const employee of store.find(Employees)) rolls.personChanged(employee)
    })
    for (const role of store.find(RoleRecords)) rebuildRoleList(store, role)
    // Gathered before the throw below ends the change. Here a record counts as changed once it is
    // another object, even with equal content.
    changed = records().filter(record => !before.has(record))
    throw onlyLooked
  })
  await look.catch(error => {
    // Compared by identity: any other error, even another `Refused`, comes from the rebuilding and
    // must fail the test.
    if (error !== onlyLooked) throw error
  })
  // Drops what was rewritten with the same content.
  return changed.filter(after => ![...before].some(record => isDeepStrictEqual(record, after)))
}

test('whoever comes, moves, leaves and comes back, and whenever: no list disagrees with the classes', async () => {
  // Every draw comes from this one sequence, so one more `pick` shifts what later steps do.
  const chance = chances('membership')
  const pick = <T>(from: readonly T[]) => from[Math.floor(chance() * from.length)]!
  let office = await as('principal')
  for (let step = 0; step < 80; step++) {
    const student = pick(store.find(Students, { schoolID: 'GRN' }, { limit: 12 }))
    const employee = pick(store.find(Employees, { schoolID: 'GRN' }, { limit: 12 }).slice(2))
    const classes = store.find(Classes, { schoolID: 'GRN', status: true })
    const [from, to] = [student.currClasses?.[0]?.classId ?? pick(classes)._id, pick(classes)._id]
    const day = dateOf(addDays(today(), pick([0, 0, 1, 3, -2])))
    // `handOn` looks for `studentID` here, not `_id`. A student who isn't in `from` makes the move
    // fail.
    const moved = { schoolID: 'GRN', idSelected: from, toClass: to, joinDate: day, studentName: [student.studentID] }
    const deeds = {
      join: () => office.call('stdAddGroup', { idSelected: student._id, groupsName: to, joinDate: day }),
      move: () => office.call('stdMoveGroup', moved),
      leave: () => office.call('exitStd', { idSelected: student._id, lastDate: day }),
      comeBack: () => office.update('Student', student._id, { set: { status: true } }),
      employ: () => office.call('empAddGroup', { idSelected: employee._id, groupsName: [to], joinDate: day }),
      dismiss: () => office.call('removeEmp', { idSelected: employee._id, lastDate: day }),
      rehire: () => office.update('Teacher', employee._id, { set: { status: true } }),
      closeClass: () => office.update('Classyear', from, { set: { status: chance() < 0.5 } }),
      // The server may have been off for some nights.
      async sleep() {
        // Four days on from 5 October is the 9th, yet the daily work runs once and has to make up
        // for the nights between.
        vi.setSystemTime(momentOn(addDays(today(), pick([1, 1, 4])), '00:01'))
        for (const { daily } of features) if (daily) await store.change(() => daily(store))
        office = await as('principal')
      },
    }
    // `sleep` is among the keys already, so it has two chances in ten.
    const name = pick([...Object.keys(deeds), 'sleep'] as (keyof typeof deeds)[])
    await deeds[name]().catch(() => 'Some of it makes no sense, and is refused.')
    expect(await disagreeing(), `after ${name}, step ${step}`).toEqual([])
  }
})
