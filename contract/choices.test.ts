/*
 * Pins down which options a question offers, which answers fit them, and how a choice of several
 * is normalised.
 */
import { expect, test } from 'vitest'
import { fitsOptions, optionsOf, tidyChoice } from './choices.ts'

/**
 * The gap at 3 shows that positions stay fixed: Blue remains 4.
 */
const labels = { option1: 'Red', option2: 'Green', option4: 'Blue' }

test.each([
  [{ answerType: '1', ...labels }, ['1 Red', '2 Green']],
  [{ answerType: '1', option1: 'Agreed' }, ['1 Agreed']],
  [{ answerType: '1' }, ['1 Yes', '2 No']],
  [{ answerType: '2', ...labels }, ['1 Red', '2 Green', '4 Blue']],
  [{ answerType: '3', ...labels }, []],
])('the options of %j', (question, expected) => {
  expect(optionsOf(question).map(({ position, label }) => `${position} ${label}`)).toEqual(expected)
})

// An empty answer chooses nothing and fits, but "2," leaves an empty part that matches no option.
test.each([
  ['2', '4', true],
  ['2', '', true],
  ['2', '3', false],
  ['2', '1,2', false],
  ['1', '4', false],
  ['1', 'Yes', false],
  ['4', '4, 1', true],
  ['4', '2,x', false],
  ['4', '2,', false],
  ['4', '0', false],
])('a question of type %s takes "%s": %s', (answerType, answer, fits) => {
  expect(fitsOptions({ answerType, ...labels }, answer)).toBe(fits)
})

test('several choices are a set', () => {
  expect(tidyChoice('4, 1,4')).toBe('1,4')
})
