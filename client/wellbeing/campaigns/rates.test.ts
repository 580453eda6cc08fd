/*
 * Pins how `groupsOf` gathers targets under their group names, with a repeated name and a missing
 * list of classes.
 */
import { expect, test } from 'vitest'
import { groupsOf } from './rates.ts'

test('a target counts once in each of its groups, and numbered groups come first', () => {
  const targets = [['B', '10', 'B'], undefined, ['07', '9', 'B']].map((classes, index) => ({
    _id: `S${index}`,
    name: '',
    type: 'Student' as const,
    classes,
  }))
  const counted = groupsOf(targets).map(group => `${group.name}: ${group.targets.map(each => each._id)}`)
  // '07' isn't written as a plain integer key, so it keeps its place after 'B'.
  expect(counted).toEqual(['9: S2', '10: S0', 'B: S0,S2', '07: S2'])
})
