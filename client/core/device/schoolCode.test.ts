/*
 * Pins how the third dotted part of an application id alone becomes a school code.
 */
import { expect, test } from 'vitest'
import { schoolCodeFromAppId } from './schoolCode.ts'

// The table is asked in exact case, and being a Map it finds nothing inherited under
// "constructor".
test.each([
  ['com.orbilane.grn', 'GRN'],
  ['com.orbilane.grn.beta', 'GRN'],
  ['com.orbilane', undefined],
  ['com.orbilane.palvorette', 'QX'],
  ['com.orbilane.Palvorette', 'PALVORETTE'],
  ['com.orbilane.borell', 'ZB'],
  ['com.orbilane.constructor', 'CONSTRUCTOR'],
])('%s is the application of %s', (id, code) => {
  expect(schoolCodeFromAppId(id)).toBe(code)
})
