/*
 * Checks that createFeeList refuses with a message while no template prices a running class, and
 * goes through once a template holds items for the year of one.
 */
import { expect, test } from 'vitest'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import type { FeeTemplate } from '../../contract/fees/records.ts'
import { sampleSchool } from '../testing.ts'
import { quarters, setDay } from './testing.ts'

// Set before the school is built, so that whatever is dated while building it falls on this day.
setDay('2026-12-26')
const school = sampleSchool()
const { store } = school

test('the office hears that no template has fees of a running class, in place of a job that does nothing', async () => {
  await store.change(() => {
    for (const { _id } of store.find(FeeTemplates)) store.withoutRules.remove(FeeTemplates, _id)
  })
  const finance = await school.as('finance')
  await expect(finance.call('createFeeList', 'GRN', '')).rejects.toThrow('No fee template says yet what 2026 costs')

  // A school may begin with the next year's.
  const principal = await school.as('principal')
  await principal.call('insClass', { schoolID: 'GRN', year: '2027', class1: '5', section: 'A', typeOfClass: 'Main' })
  const next = { _id: 'GRN-NEXT', schoolID: 'GRN', code: 'NEXT', desc: 'Next', feeObj: quarters(100, '2027-06-01') }
  // Stored past the rules, and enough for the call although 2026 still has no price.
  await store.change(() => void store.withoutRules.put(FeeTemplates, next as FeeTemplate))
  await finance.call('createFeeList', 'GRN', '')
})
