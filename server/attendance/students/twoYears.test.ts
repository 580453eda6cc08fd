/*
 * Checks, against one sample school, that children who belong to an old and a new class at once
 * are counted once in the day's attendance figures. The setup clears the sample's roll calls,
 * creates the new class and moves 5-A into it. The cases then share that store: each calls some
 * rolls through the API and compares two reports with what its row expects.
 */
import { beforeAll, expect, test } from 'vitest'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import { marked } from '../../../contract/attendance/records.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { className } from '../../../contract/classes/names.ts'
import { yearAfter } from '../../../contract/classes/years.ts'
import { addDays, dateOf, today } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { changeMembership } from '../../classes/members/membership.ts'
import { sampleSchool } from '../../testing.ts'

/** The next year has begun: 5-A has gone up into "new 6-A", the others not yet, and the classes of both years are open. */

const { store, as, classNamed } = sampleSchool()
const begins = addDays(today(), -9)
/**
 * Moves on by one in each case, so no case meets the roll calls of another; the four run from
 * eight to five days ago.
 */
let day = begins
const classes = () => store.find(Classes, { schoolID: 'GRN', typeOfClass: 'Main' })
const nextYear = () => yearAfter(store.need(Schools, 'GRN'))

beforeAll(async () => {
  await store.change(() => {
    for (const { _id } of store.find(AttendanceDays)) store.remove(AttendanceDays, _id)
    const made = { schoolID: 'GRN', typeOfClass: 'Main', year: nextYear(), class1: '6', section: 'A' }
    // Has to come before the promotion, which names this class by its id as its target.
    changeMembership(store, rolls => rolls.create({ ...made, validStDt: dateOf(begins) }))
  })
  const idSelected = classNamed('5')._id
  const up = { schoolID: 'GRN', idSelected, toClass: `GRN-${nextYear()}-6-A`, allStd: true, joinDate: dateOf(begins) }
  await (await as('principal')).call('stdPromoGroup', up)
})

// `over` is whichever of 5-A and new 6-A doesn't count that day: it is expected neither among the
// given nor among the missed.
test.each<[string, { calling: string[]; given: string[]; over: string }]>([
  ['has called the children', { calling: ['new 6-A', '5-B'], given: ['new 6-A', '5-B'], over: '5-A' }],
  ['has yet to call the children', { calling: ['5-B'], given: ['5-B'], over: '5-A' }],
  [
    'has called them, and last year’s as well by mistake',
    { calling: ['5-A', 'new 6-A', '5-B'], given: ['new 6-A', '5-B'], over: '5-A' },
  ],
  ['has not, but last year’s by mistake', { calling: ['5-A', '5-B'], given: ['5-A', '5-B'], over: 'new 6-A' }],
])('where the new class %s, each child counts once', async (_, { calling, given, over }) => {
  const { call } = await as('attendance')
  day = addDays(day, 1)
  const nameOf = (aClass: Classyear) => `${aClass.year === nextYear() ? 'new ' : ''}${className(aClass)}`
  // `calling` only filters, so the rolls are called in the order of the store, not of the row.
  for (const { _id: classId } of classes().filter(each => calling.includes(nameOf(each)))) {
    const { aList } = await call('absCheck', 'GRN', classId, day, 'None', 'None')
    // The first child of each list is marked false, the rest true.
    const marks = aList.map(({ _id }, at) => marked(_id, at > 0))
    await call('absRecord', 'GRN', classId, day, marks, 'None', 'None')
  }
  const { rDet } = await call('schlAbs2', 'GRN', day, day)
  // A name with next year in brackets gets "new " in front, another just loses its brackets, to
  // match `nameOf`.
  const named = (names: string[]) =>
    names
      .map(name => name.replace(/(.*) \((.*)\)/, (_, own, year) => (year === nextYear() ? `new ${own}` : own)))
      .sort()
  const missed = classes()
    .map(nameOf)
    .filter(name => name !== over && !given.includes(name))
  expect([rDet[0]!.given, rDet[0]!.missed].map(named)).toEqual([given, missed].map(each => each.sort()))
  const { dataTotal } = (await call('schlAbs5', 'GRN', day, day, false)).absDetail5![0]!.data[0]!
  const children = store.count(Students, { schoolID: 'GRN', 'currClasses.type': 'Main' })
  // In the third case three rolls were called, yet both class figures have to be 2.
  expect(dataTotal).toMatchObject({ ntot: children, nclsp: given.length, nclsa: given.length })
})
