/*
 * Checks how records are matched to kinds by their tags, and what follows from the match. The
 * first tests ask the assembled registry for a record's kind and school, the next builds small
 * registries from pairs of tags, and the last passes inserts and updates through `checkWrite`.
 */
import { expect, test } from 'vitest'
import { checkWrite } from './checkWrite.ts'
import type { Cache, Doc } from './collections.ts'
import { byCache, kind, shaped, type Tag } from './kind.ts'
import { kindOf, schoolOf } from './kinds.ts'
import { Subjects } from './setup/kinds.ts'

// The kind picks the field, so `schoolId` wins over `schoolID` in the first row. A missing
// `profile` or a list gives undefined, with no fallback to the id.
test.each<[Cache, object, string | undefined]>([
  ['SchoolOpt', { _id: 'OWN', schoolID: 'MINI', schoolId: 'GRN' }, 'GRN'],
  ['School', { _id: 'GRN', schoolID: 'MINI' }, 'GRN'],
  ['Users', { _id: 'GRN-1', profile: { schoolID: 'OWN' } }, 'OWN'],
  ['Users', { _id: 'GRN-1' }, undefined],
  ['Student', { _id: 'GRN-1', schoolID: ['GRN'] }, undefined],
  ['SchoolOther', { _id: 'GRN-1', type: 'unheard of', schoolID: 'GRN' }, undefined],
])('in %s, %j belongs to %s', (cache, record, school) => {
  expect(schoolOf(cache, record)).toBe(school)
})

test('a record with the tags of two kinds is of neither', () => {
  expect(kindOf('TeacherOther', { type: 'timetable' })).toBeDefined()
  expect(kindOf('TeacherOther', { type: 'timetable', msgType: 'Appreciation' })).toBeUndefined()
})

test.each<[Tag, Tag, boolean]>([
  [{ type: 'a' }, { type: 'a' }, true],
  [{ type: ['a', 'b'] }, { type: ['b', 'c'] }, true],
  [{}, { type: 'a' }, true],
  [{ type: 'a', part: 'x' }, { type: 'a' }, true],
  [{ type: 'a' }, { type: 'b' }, false],
  [{ type: undefined }, { type: 'a' }, false],
  [{ type: 'a' }, { msgType: 'a' }, false],
])('%j and %j claim the same records: %s', (one, other, clash) => {
  // `byCache` compares both ways: `{ type: 'a', part: 'x' }` doesn't claim `{ type: 'a' }`, but
  // the reverse holds. Tags on different fields pass here, which leaves a record bearing both to
  // `kindOf`.
  const join = () => byCache([one, other].map(tag => kind('TempStore', tag, '_id', shaped<Doc>())))
  if (clash) expect(join).toThrow('Two kinds')
  else expect(join).not.toThrow()
})

test('a write is checked by its kind, and keeps its tag', () => {
  const subject = { _id: 'GRN-ART', ...Subjects.tag, schoolID: 'GRN', code: 'ART' }
  const insert = (record: object) => checkWrite('SchoolOther', { insert: { ...subject, ...record } }, undefined)
  // `stopName` is dropped without a problem being reported.
  expect(insert({ stopName: 'Mill Road' }).value).toEqual({ insert: subject })
  expect(insert({ code: 'A B' }).problems).toMatchObject([{ path: 'code' }])
  expect(insert({ type: 'coruse' }).problems?.[0]?.text).toMatch('no kind')

  const retag = { update: 'id', change: { set: { type: 'badge' } } }
  // Here the new tag is dropped and an empty change remains, whereas the `WrkFlw` updates below
  // are refused.
  expect(checkWrite('SchoolOther', retag, subject).value).toEqual({ update: 'id', change: {} })
  expect(checkWrite('WrkFlw', retag, { type: 'studentLeave' }).problems?.[0]?.text).toMatch('another kind')
  const untag = { update: 'id', change: { unset: ['type'] } }
  expect(checkWrite('WrkFlw', untag, { type: 'studentLeave' }).problems).toBeDefined()
})
