/*
 * Plays a series of states through `tellWhatHolds` and lists the notices left after each round.
 * The state told last is kept in the store, so the rounds build on one another.
 */
import { expect, test } from 'vitest'
import { Notices } from '../../../contract/messages/kinds.ts'
import { MemoryRecords } from '../../../test/memoryRecords.ts'
import { notify } from './notify.ts'
import { lastTold, tellWhatHolds } from './told.ts'

test('a family hears what holds once, and then only of what has changed since', () => {
  const store = new MemoryRecords()
  const child = { schoolId: 'GRN', whose: 'GRN-S1001', matter: '2026-12-01' }
  const reads = (...held: string[]) => {
    for (const holds of held) {
      const told = lastTold<string>(store, child) ?? 'here'
      tellWhatHolds(store, child, { holds, told }, about =>
        notify(store, ['user-parent'], { schoolId: 'GRN', text: `${holds}, not ${told}`, about }),
      )
    }
    return store.find(Notices).map(({ data }) => data.post!.msg)
  }
  expect(reads('here')).toEqual([])
  expect(reads('missing', 'missing')).toEqual(['missing, not here'])
  expect(reads('here')).toEqual(['here, not missing'])
  // "Missing" is told and then taken back by "here"; the second "here" changes nothing, so one
  // notice remains.
  expect(reads('missing', 'here', 'here')).toEqual(['here, not missing'])
})
