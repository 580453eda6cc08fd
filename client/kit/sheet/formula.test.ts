/*
 * Puts each formula in a third row below two fixed ones and reckons it there, so A3 always means
 * the formula itself. Results must match exactly, failures by their message.
 */
import { expect, test } from 'vitest'
import { columnName, reckoner } from './formula.ts'

const rows = [
  ['Asha', 42, '58', '', { formula: '=B1+C1' }],
  ['Ben', 7.5, 'absent', 'x', { formula: '=E1*2' }],
]

// “58” is a text but counts as 58, while a range skips “absent”: SUM(B1:C2) is 42 + 58 + 7.5 =
// 107.5.
test.each([
  ['1+2*3^2', 19],
  ['-(2+3)*2', -10],
  ['0.1+0.2', 0.3],
  ['15%*200', 30],
  ['B1+C1', 100],
  ['$E$2/4', 50],
  ['SUM(B1:C2)', 107.5],
  ['average(b1:b2)', 24.75],
  ['MAX(B1:C2)-MIN(B1,B2)', 50.5],
  ['ROUND(1.005,2)', 1.01],
  ['IF(B2>=40,"Pass","Fail")', 'Fail'],
  ['IF(D1="",0,1/D1)', 0],
  ['A1&" "&UPPER(A2)', 'Asha BEN'],
  ['LEFT("5-A",1)&MID("5-A",3,1)&RIGHT("5-A",2)', '5A-A'],
  ['"say ""yes"""', 'say "yes"'],
  ['AND(B1>1,NOT(A1="asha"))', false],
])('=%s comes to %j', (formula, result) => {
  expect(reckoner([...rows, [{ formula: `=${formula}` }]])(2, 0)).toBe(result)
})

test.each([
  ['C2*2', /“absent” is not a number/],
  ['1/D1', /divided/],
  ['A3', /own result/],
  ['SUM(A1:A3)', /own result/],
  ['1+', /not complete/],
  ['1 2', /goes on/],
  ['SUM(A1:ZZ99999999)', /range/],
  ['NOW()', /no function NOW/],
  ['CONSTRUCTOR("globalThis.ran=1")()', /no function/],
  ['[]["at"]["constructor"]("globalThis.ran=1")()', /not complete/],
])('=%s says why it comes to nothing', (formula, reason) => {
  expect(() => reckoner([...rows, [{ formula: `=${formula}` }]])(2, 0)).toThrow(reason)
  // A formula could run code and still throw, so the message alone proves too little.
  expect(globalThis).not.toHaveProperty('ran')
})

test('columns go by letters', () => {
  // 702 ends in A, as 702 % 26 is 0, after columnName(26), which is AA.
  expect([0, 25, 26, 42, 702].map(columnName)).toEqual(['A', 'Z', 'AA', 'AQ', 'AAA'])
})
