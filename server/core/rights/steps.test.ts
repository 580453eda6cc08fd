/*
 * Passes one small table of steps to openSteps, which lists what can be done, and to takeStep,
 * which does it or throws.
 */
import { expect, it } from 'vitest'
import { openSteps, type Steps } from '../../../contract/steps.ts'
import { takeStep } from './steps.ts'

const steps = {
  confirm: { from: ['Open'], by: ['tailor'], to: 'Confirmed' },
  withdraw: { from: ['Open', 'Confirmed'], by: ['family', 'tailor'], to: 'Withdrawn' },
} as const satisfies Steps

it('offers the steps that it lets through', () => {
  expect(openSteps(steps, 'Open', ['parent', 'family'])).toEqual(['withdraw'])
  // No step names super-admin, who gets withdraw all the same; confirm is left out because it
  // starts from Open.
  expect(openSteps(steps, 'Confirmed', ['super-admin'])).toEqual(['withdraw'])
  expect(takeStep(steps, 'confirm', 'Open', ['tailor'])).toBe('Confirmed')
})

// `constructor` is inherited by plain objects, so the last row holds takeStep to the table's own
// keys.
it.each([
  ['confirm', 'Withdrawn', 'tailor', 'while the status is "Withdrawn"'],
  // Whose step it isn't learns nothing of the state.
  ['confirm', 'Withdrawn', 'family', 'not authorised'],
  ['constructor', 'Open', 'super-admin', 'not authorised'],
])('refuses to %s what is %s, asked by %s', (name, state, party, text) => {
  expect(() => takeStep(steps as Steps, name, state, [party])).toThrow(text)
})
