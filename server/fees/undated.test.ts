/*
 * Checks that daily restores the years missing from stored templates, and that createFeeList
 * refuses to run while no template prices a running class. Both tests work on one school and
 * store, so the second starts from what the first left there and removes the templates itself.
 */
import { expect, test } from 'vitest'
import { addMonths } from '../../contract/days.ts'
import { FeeTemplates, StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeTemplate } from '../../contract/fees/records.ts'
import { sampleSchool } from '../testing.ts'
import { feeOffice, quarters, setDay } from './testing.ts'
import { daily } from './undated.ts'

setDay('2026-12-26')
const school = sampleSchool()
const { store } = school

test('templates that don’t say for which year they are learn it from the accounts, which stay as they are', async () => {
  const office = await feeOffice(school)
  for (const child of ['Asha', 'Bela']) await office.admit(child)
  await office.passTo('2026-10-01')
  const winter = quarters(12_000, '2026-10-01', '2026').slice(0, 2)
  await office.setItems('JUNIOR', () => winter)
  for (const name of ['5A', 'R1']) await office.join('Asha', name, { stop: name === 'R1' ? 'ODD' : '' })
  await office.open()
  await office.passTo('2027-03-01')
  // The items now count to 2027, so what 2026 cost has to be found among the accounts once the
  // years are stripped.
  await office.setItems('JUNIOR', () => quarters(13_000, addMonths('2026-10-01', 12)))
  await office.join('Bela', '5A')

  // A template without earlier is compared as if it had an empty list, since daily writes that
  // list to each template it dates.
  const stateOf = () => [
    store.find(FeeTemplates).map(template => ({ earlier: [], ...template })),
    store.find(StudentFees),
  ]
  const before = stateOf()
  // Brings a template to the state that daily looks for: no item has a year, and nothing earlier
  // is listed.
  const withoutYear = ({ earlier: _, ...template }: FeeTemplate) =>
    ({ ...template, feeObj: template.feeObj.map(({ year: _, ...item }) => item) }) as FeeTemplate
  await store.change(() => {
    for (const template of store.find(FeeTemplates)) store.withoutRules.put(FeeTemplates, withoutYear(template))
  })
  await store.change(() => daily(store))
  await office.recalculate()
  expect(stateOf()).toEqual(before)
})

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
  // Items for 2027 are enough for the call to go through, though 2026 still has no price.
  await store.change(() => void store.withoutRules.put(FeeTemplates, next as FeeTemplate))
  await finance.call('createFeeList', 'GRN', '')
})
