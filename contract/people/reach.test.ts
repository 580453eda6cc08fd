/*
 * Fixes how contact fields typed by hand are read, and which numbers and addresses a family is
 * then reached by. The tables give single fields to the parsers and the column checks. The last
 * tests go through `familyReach`, which builds on the same parsers, so a changed rule for
 * splitting or comparing can fail in both places.
 */
import { expect, test } from 'vitest'
import { addressesIn, familyReach, holdsAddresses, holdsNumbers, numbersIn } from './reach.ts'

// Results are in the form that compares: "9848022338 / 919848022338" loses the 91 in its second
// piece and collapses to one number, while 0044 turns into +44.
test.each([
  ['98480 22338', ['9848022338']],
  ['\u202a+91 98480 22338\u202c', ['9848022338']],
  ['+91 98480-22338, 098480 22339', ['9848022338', '9848022339']],
  ['9848022338 / 919848022338', ['9848022338']],
  ['9848022338 or 040 2345 6789', ['9848022338', '4023456789']],
  ['0044 20 7946 0958', ['+442079460958']],
  ['NA', []],
  ['-', []],
  ['98480', []],
  [undefined, []],
])('the numbers in %j', (field, numbers) => {
  expect(numbersIn(field)).toEqual(numbers)
})

test.each([
  ['Asha.Rao@School.example ; office@school.example', ['asha.rao@school.example', 'office@school.example']],
  ['NA', []],
  ['asha@home', []],
  ['asha rao@school.example', []],
])('the addresses in %j', (field, addresses) => {
  expect(addressesIn(field)).toEqual(addresses)
})

// "2345678" passes as a number within a town, though `numbersIn` finds nothing in it; nine digits
// fit neither rule. The slash at an end leaves an empty piece, which is passed over.
test.each([
  [holdsNumbers, ['98480 22338, 040-23456789', '2345678', 'N/A', '98480 22338 /'], ['Ravi', '984802233', '9.848E+09']],
  [holdsAddresses, ['asha@school.example; office@school.example', 'NA'], ['asha@home', '9848022338']],
])('%s tells what stands in the wrong column', (holds, right, amiss) => {
  expect([right.map(holds), amiss.map(holds)]).toEqual([right.map(() => true), amiss.map(() => false)])
})

test('a family is reached by the first number that can be one, and by all addresses', () => {
  const people = [
    { mobileNo: 'NA', mailID: '-' },
    { mobileNo: '98480 22338', mailID: 'asha@school.example' },
    { mobileNo: '9848022339', mailID: 'ravi@school.example' },
  ]
  expect(familyReach({ contact: people })).toEqual({
    mails: ['asha@school.example', 'ravi@school.example'],
    mobiles: ['9848022338'],
  })
  // What others have entered waits for the office, but a number is better than none.
  const proposals = [{ contact: people }]
  expect(familyReach({ contact: [{ mobileNo: '9848022330' }], proposals })).toEqual({
    mails: [],
    mobiles: ['9848022330'],
  })
  // Without contacts the proposals lend their number, but their mail addresses still stay out.
  expect(familyReach({ proposals })).toEqual({ mails: [], mobiles: ['9848022338'] })
})

test('whose access has ended gets nothing, also where another has the same address', () => {
  const family = { mailID: 'both@home.example' }
  const contact = [
    { _id: 'father', ...family, mobileNo: '9848022338' },
    { _id: 'mother', ...family, mobileNo: '9848022339' },
  ]
  expect(familyReach({ contact, accessEnded: ['father'] })).toEqual({ mails: [], mobiles: ['9848022339'] })
})
