// @vitest-environment jsdom
import { render } from 'preact'
import { expect, test } from 'vitest'
import { handed } from '../core/navigation/printing.ts'
import StdBonafide from './stdBonafide.tsx'

// The cases cover both spellings, a leading space, a capital letter, and the two ways to end at
// "He/She": another word and none.
test.each([
  ['S/o.', 'He'],
  ['son of', 'He'],
  ['D/o.', 'She'],
  [' Daughter of', 'She'],
  ['Ward of', 'He/She'],
  ['', 'He/She'],
])('after "%s" the certificate says %s', (relation, pronoun) => {
  // The order must match the one in which StdBonafide takes the lines apart.
  handed.value = ['2030-01-05', 'Kim Rao', relation, 'Ila Rao', '2020-03-16', '5 A', '2029']
  const page = document.createElement('div')
  render(<StdBonafide />, page)
  expect(page.textContent).toContain(`2029 . ${pronoun} is studying in 5 A.`)
})
