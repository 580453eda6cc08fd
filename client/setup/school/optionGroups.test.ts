/*
 * Checks the option groups against the form's schema, so that no field is forgotten.
 */
import { expect, test } from 'vitest'
import { SchemasschoolForm } from '../../../contract/setup/school.ts'
import { optionGroups } from './optionGroups.ts'

test('every field of the school that has no screen of its own is among the options, once', () => {
  const elsewhere = ['schoolName', 'address', 'location', 'contact', 'announce', 'schooltime', 'schooldress']
  // Worked out by the server.
  const derived = ['nextYear']
  const offered = Object.values(optionGroups).flatMap(groups => Object.values(groups).flat())
  // Sorting makes the order irrelevant but keeps duplicates, so a field listed under two headings
  // fails just as a missing or unknown one does.
  expect([...offered, ...elsewhere, ...derived].sort()).toEqual(Object.keys(SchemasschoolForm.entries).sort())
})
