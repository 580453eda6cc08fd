/*
 * Checks how matching() orders the options for a typed text, and when named() takes a text for one
 * option alone.
 */
import { expect, test } from 'vitest'
import { matching, named } from './matching.ts'

const entries = (...labels: string[]) => labels.map(label => ({ value: label, label }))

const inClass = entries(
  'Asha Rao(Student Id:S1137 Roll No:1)',
  'Ravi Kumar Singh(Student Id:S1003 Roll No:2)',
  'Ravi Kumar(Student Id:S1012 Roll No:3)',
  'Meera Iyer(Student Id:S1007 Roll No:12)',
)
/**
 * The class of two students holds the very number that is the third one's own. For "12", the
 * second label has it as a whole part and ranks 1; the others have it only as a word in their
 * class and rank 100.
 */
const atDesk = entries(
  '112 Asha Rao(Id:GRN-112 Class:12 A)',
  '12 Ravi Rao(Id:GRN-12 Class:5 A)',
  '120 Meera Rao(Id:GRN-120 Class:12 A)',
)

test.each([
  [inClass, '3', 'Ravi Kumar('],
  [inClass, '12', 'Meera Iyer'],
  [inClass, 's1012', 'Ravi Kumar('],
  [inClass, 'ravi kumar', 'Ravi Kumar('],
  [inClass, 'iy', 'Meera Iyer'],
  [atDesk, '12', '12 Ravi Rao'],
  [atDesk, 'meera rao', '120 Meera Rao'],
  [entries('11 A, 2026', '1 A, 2026'), '1a', '1 A'],
  [entries('Class 11-A', 'Class 1-A'), '1 a', 'Class 1-A'],
  [entries('Asha Rao(RollNo:13)', 'Ravi Rao(RollNo:3)'), '3', 'Ravi Rao'],
  [entries('José Dsouzani(Id:S1)', 'José D’Souza(Id:S2)'), "jose d'souza", 'José D’Souza'],
])('what is typed as a whole comes first: %#', (options, typed, first) => {
  // The bracket in "Ravi Kumar(" matters: without it, Ravi Kumar Singh would pass too.
  expect(matching(options, typed)[0]!.label).toContain(first)
})

test('a name left behind is taken only where it can mean one alone', () => {
  const twins = entries('Asha Rao(Student Id:S1)', 'Asha Rao(Student Id:S2)', 'Asha Raodev(Student Id:S3)')
  expect(['asha', 'asha rao', 's2', 'asha raodev'].map(typed => named(twins, typed))).toEqual([
    undefined,
    undefined,
    twins[1]!.value,
    twins[2]!.value,
  ])
  // Accents and case are ignored at first, so "jose" fits two labels and gives nothing; an exactly
  // equal label settles it.
  const alike = entries('Jose', 'José', "O'Neill", 'ONeill')
  expect(['José', 'Jose', 'jose', 'ONeill'].map(typed => named(alike, typed))).toEqual([
    'José',
    'Jose',
    undefined,
    'ONeill',
  ])
})
