/*
 * Checks that correcting an employee's name reaches the plans of the same school and no others.
 */
import { expect, test } from 'vitest'
import { Employees } from '../../contract/people/kinds.ts'
import { Plans } from '../../contract/planning/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as } = sampleSchool()

test('a corrected name leaves alone who has the same one, and the same number, in another school', async () => {
  const { _id, teacherID: teacherId, teacherName } = store.need(Employees, 'GRN-E104')
  const plan = { teacherId, teacherName, classId: '', planType: 'Weekly', subject: 'ALL' } as const
  await store.change(() => {
    // Two plans with the same teacher number and name, differing only in their id and school.
    for (const schoolId of ['GRN', 'OWN']) store.withoutRules.put(Plans, { ...plan, _id: schoolId, schoolId })
  })
  await (await as('principal')).update(Employees, _id, { set: { teacherName: 'Anita Bose' } })
  // `teacherName` was read before the update, so the other school's plan must still have the old
  // name.
  expect(['GRN', 'OWN'].map(id => store.need(Plans, id).teacherName)).toEqual(['Anita Bose', teacherName])
})
