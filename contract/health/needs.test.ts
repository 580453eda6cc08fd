/*
 * Pins which wordings `needsOf` takes for nothing and which for a need, with no check-ups given.
 */
import { expect, test } from 'vitest'
import { needsOf } from './needs.ts'

test.each([
  [
    'none',
    [
      '',
      ' ',
      '-',
      'None',
      'nil.',
      'N/A',
      'Normal',
      'Fit',
      'No known allergies',
      'No allergy',
      'N.A.',
      'Not applicable',
      'Nill',
      '0',
    ],
  ],
  [
    'some',
    [
      'Peanuts',
      'No nuts',
      'Not allowed to run',
      'Allergy: Codeine',
      'Normal, but no penicillin',
      'Known epileptic',
      'Wheelchair',
      'Normal, food allergy',
      'Fit. Drug allergy',
      'Not well',
      'Fit problem',
      'No issues but asthma',
      'मूंगफली',
      'வேர்க்கடலை',
    ],
  ],
])('words that tell of %s', (which, texts) => {
  // `splAbled` is left out, so `any` hangs on the text alone. Gathering the misjudged texts lets
  // one failure name them all.
  const wrong = texts.filter(allergies => needsOf({ allergies }, []).any !== (which === 'some'))
  expect(wrong).toEqual([])
})

test('what was written counts no more once the question is answered with “No”', () => {
  // `false` puts '' in place of the text before filtering; an undefined `splAbled` would let
  // 'Peanuts' count.
  expect(needsOf({ splAbled: false, allergies: 'Peanuts' }, [])).toEqual({ any: false, details: '' })
})
