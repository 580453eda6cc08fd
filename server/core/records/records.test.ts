/*
 * Tries the record methods (`put`, `update`, `find`, `attempt`, `atEnd`) on a real `Store` in a
 * temporary folder. The tests that run code each take a fresh store from one helper, so none sees
 * another's writes. Writes go through `store.change`, and what it rejects or rolls back is then
 * read from memory. One test concerns only the compiler.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, expectTypeOf, onTestFinished, test } from 'vitest'
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { Terms } from '../../../contract/results/kinds.ts'
import { Subjects } from '../../../contract/setup/kinds.ts'
import type { SchlCourse } from '../../../contract/setup/masters.ts'
import type { Records } from './records.ts'
import { Store } from './store.ts'

/**
 * Subjects and terms share the cache `SchoolOther`, and the code ART is given to one of each, so a
 * lookup that forgot the kind would return both. The account has no school and is accepted all the
 * same; a subject like that is refused.
 */
async function filled() {
  const folder = mkdtempSync(join(tmpdir(), 'orbilane-'))
  const store = new Store(folder)
  // Runs also when a test fails. The store is closed before its folder goes, since the database
  // still has files open in it.
  onTestFinished(async () => {
    await store.close()
    rmSync(folder, { recursive: true })
  })
  await store.change(() => {
    for (const code of ['ART', 'ENG', 'MAT', 'SCI']) store.put(Subjects, { _id: code, schoolID: 'GRN', code })
    store.put(Terms, { _id: 'term', schoolID: 'GRN', code: 'ART' })
    store.put(Accounts, { _id: 'of no school yet', createdAt: new Date() })
  })
  return store
}

test('a kind reaches only its own records, and gives them its tag', async () => {
  const store = await filled()
  // Nobody passed `type`: `put` adds what the kind implies, and `find` adds the same tag to the
  // conditions, which leaves out the term with this code.
  expect(store.find(Subjects, { code: 'ART' })).toEqual([{ _id: 'ART', type: 'course', schoolID: 'GRN', code: 'ART' }])
  // The name of a cache adds no tag, so ART counts twice, as subject and as term.
  expect([store.count('SchoolOther', { code: 'ART' }), store.count(Terms)]).toEqual([2, 1])
  // The record is found by its id and then dropped by `isFrom`; `need` turns that `undefined` into
  // an error.
  expect(store.get(Subjects, 'term')).toBeUndefined()
  expect(() => store.need(Subjects, 'term')).toThrow('This record no longer exists.')
  expectTypeOf(store.first('SchoolOther', { type: 'course' })).toEqualTypeOf<SchlCourse | undefined>()
})

// Each row has a title, a write and a part of the expected message. The last row gets another
// message than the two before it because `update` looks the record up with `need` first, while
// `put` and `remove` get as far as comparing the kind of what is there.
test.each<[string, (store: Records) => unknown, string]>([
  ['a record of no kind', store => store.put('SchoolOther', { type: 'x', schoolID: 'GRN' } as never), 'no kind'],
  ['a record without its school', store => store.put(Subjects, { code: 'HIS' }), 'which school'],
  ['losing the school', store => store.update(Subjects, 'ART', { unset: ['schoolID'] }), 'which school'],
  [
    'replacing one of another kind',
    store => store.put(Subjects, { _id: 'term', schoolID: 'GRN', code: 'X' }),
    'another kind',
  ],
  ['removing one of another kind', store => store.remove(Subjects, 'term'), 'another kind'],
  ['changing one of another kind', store => store.update(Subjects, 'term', { set: { code: 'X' } }), 'no longer'],
])('refuses %s', async (_, write, text) => {
  const store = await filled()
  await expect(store.change(() => write(store))).rejects.toThrow(text)
})

// The journal is undone from its end: the added SCI is deleted, then ENG and MAT are put back as
// they were. Lookups by code must follow each of these steps.
test('indexes go back with a change that fails, also one that was built meanwhile', async () => {
  const store = await filled()
  const ids = (code: string) => store.find(Subjects, { code }).map(subject => subject._id)
  const failing = store.change(() => {
    store.update(Subjects, 'MAT', { set: { code: 'NEW' } })
    // This is the first lookup by code in this store, and it comes halfway through the change, so
    // whatever it sets up has to go back as well.
    expect(ids('NEW')).toEqual(['MAT'])
    store.remove(Subjects, 'ENG')
    // Without an `_id` this becomes a second record with the code SCI, not a replacement. The
    // single SCI at the end shows that it is gone.
    store.put(Subjects, { schoolID: 'GRN', code: 'SCI' })
    throw new Error('Not now')
  })
  await expect(failing).rejects.toThrow('Not now')
  expect(['NEW', 'MAT', 'ENG', 'SCI'].map(ids)).toEqual([[], ['MAT'], ['ENG'], ['SCI']])
})

test('the compiler refuses what a record has no place for', () => {
  expectTypeOf((store: Records) => {
    // @ts-expect-error no such field
    store.find('SchoolOther', { tpye: 'coruse' })
    // @ts-expect-error no such kind
    store.find('SchoolOther', { type: 'coruse' })
    // @ts-expect-error a field of another kind
    store.find(Subjects, { stopName: 'Mill Road' })
    // @ts-expect-error no such field, beside a right one and within alternatives
    store.find(Students, { $or: [{ status: true, stauts: true }] })
    // @ts-expect-error no such first step
    store.find(Students, { 'contcat.name': 'Usha' })
    // @ts-expect-error a value of another type
    store.count(Students, { status: { $in: ['true'] } })
    // @ts-expect-error no such field to sort by
    store.find(Students, {}, { sort: { nmae: 1 } })
    // @ts-expect-error no such field to set
    store.update(Students, 'id', { set: { studnetName: 5 } })
    // @ts-expect-error no student does without it
    store.update(Students, 'id', { unset: ['studentID'] })
    // @ts-expect-error no list
    store.update(Students, 'id', { push: { studentName: 'A' } })
    // @ts-expect-error fields are missing
    store.put(Students, { schoolID: 'GRN' })
  }).toBeFunction()
})

test('what is left for the end of a change sees all of it, once, and nothing of what failed', async () => {
  const store = await filled()
  const seen: string[][] = []
  // Has to be one function for all calls: `conclude` groups by the function itself, and a new
  // closure for each code would run once for each.
  const look = (records: Records, codes: string[]) => {
    seen.push(codes.filter(_id => !records.get(Subjects, _id)))
  }
  const lose = (code: string) => {
    // Left before the removal on purpose. Done at once, `look` would still find the record and
    // note nothing.
    store.atEnd(look, code)
    store.remove(Subjects, code)
  }
  await store.change(() => {
    lose('ART')
    expect(() =>
      store.attempt(() => {
        // The failing attempt puts ENG back and cuts the list for the end to its former length,
        // which was one, for ART.
        lose('ENG')
        throw new Error('Not this one')
      }),
    ).toThrow()
    lose('MAT')
    expect(seen).toEqual([])
  })
  // One inner list means one call, with the codes in the order they were left.
  expect(seen).toEqual([['ART', 'MAT']])
})
