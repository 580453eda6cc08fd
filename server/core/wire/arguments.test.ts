/*
 * Checks how raw call arguments are turned into what a handler receives, by the shapes that a
 * method declares. Tables of shapes with given values cover what is accepted and what is refused;
 * single tests cover the number of arguments, the school of a call, the types for callers and
 * names declared twice.
 */
import { expect, expectTypeOf, test } from 'vitest'
import * as a from '../../../contract/args.ts'
import { lines, number, record, required, text } from '../../../contract/fields.ts'
import { joined } from '../../../contract/joined.ts'
import { checkedArguments } from './arguments.ts'

/**
 * Only the title is required, so a form without pages or blurb can still pass.
 */
const Book = record({ title: required(text()), pages: number(), blurb: lines() })
const check = (shapes: a.Shape[], ...given: unknown[]) => checkedArguments(a.method(shapes), given)

test.each<[string, a.Shape, unknown, unknown]>([
  ['an id in any script', a.id, 'GRN-2026-कक्षा ५-A.1', 'GRN-2026-कक्षा ५-A.1'],
  ['null for what is optional', a.optional(a.day), null, undefined],
  ['nothing of what is unheeded', a.unheeded, 'The Principal', undefined],
  ['only named entries', a.object({ id: a.id, by: a.unheeded }), { id: 'x', admin: true }, { id: 'x' }],
  ['a form as its schema wants it', a.form(Book), { title: ' Kim ', pages: '5', x: 1 }, { title: 'Kim', pages: 5 }],
])('a handler receives %s', (_, shape, given, received) => {
  // For the form, " Kim " is trimmed, "5" becomes the number 5 and the unknown x is dropped.
  // toEqual takes a property that is undefined for one that is absent.
  expect(check([shape], given).args).toEqual([received])
})

// Messages count arguments from 1 but list entries from 0: "Argument 1, 1.on" is the second entry
// of the first argument.
test.each<[a.Shape, unknown, string]>([
  [a.id, 'GRN-S1\0x', 'Argument 1: This is not an id.'],
  [a.school, '', 'not an id'],
  [a.text, 5, 'not a text'],
  [a.text, 'x'.repeat(501), 'at most 500'],
  [a.count, '5', 'not a number'],
  [a.count, -1, 'below 0'],
  [a.number, Number.NaN, 'not a number'],
  [a.day, '2026-02-31', 'Date is incorrect'],
  [a.moment, new Date(Number.NaN), 'not a date'],
  [a.object({ page: a.optional(a.count) }), [], 'not a record'],
  [a.listOf(a.object({ on: a.yesNo })), [{ on: true }, { on: 1 }], 'Argument 1, 1.on: This is neither yes nor no.'],
  [a.form(Book), { pages: 'many' }, 'Title is missing. Pages is not a number'],
  [a.form(Book), { title: 'x'.repeat(2001) }, 'Title must have at most 2000'],
  [a.form(Book), { title: 'Kim', _id: 'a\0b' }, 'its id'],
])('wrong argument %# is refused', (shape, given, error) => {
  // A string given to toThrow needs to be only a part of the message, so most rows name just the
  // telling words.
  expect(() => check([shape], given)).toThrow(error)
})

test('arguments are neither too few nor too many', () => {
  expect(() => check([a.id, a.text], 'x')).toThrow('Argument 2')
  expect(() => check([a.id], 'x', 'y')).toThrow('too many')
})

test('the school of a call is found wherever it stands, and is one', () => {
  // A value of this shape is let through without becoming the school of the call.
  expect(check([a.anySchool], 'OWN').school).toBeUndefined()
  expect(check([a.optional(a.object({ code: a.school }))], { code: 'GRN' }).school).toBe('GRN')
  // Two different schools in one call are refused, even when one of them stands inside an object.
  expect(() => check([a.school, a.object({ code: a.school })], 'GRN', { code: 'OWN' })).toThrow('one school')
})

test('callers may leave out the optional arguments at the end, and only those', () => {
  // The first argument is optional too, but a required one follows it: callers must pass undefined
  // in its place. Only the last two can be left out.
  const { args } = a.method([a.optional(a.id), a.count, a.optional(a.text), a.optional(a.yesNo)])
  // Compared by the type checker alone; at run time this line checks nothing.
  expectTypeOf<a.PassedTo<typeof args>>().toEqualTypeOf<[string | undefined, number, string?, boolean?]>()
})

test('a name can be declared once', () => {
  const part = { methods: { lend: a.method([]) } }
  expect(() => joined([part, part], 'methods')).toThrow('lend is declared twice')
})
