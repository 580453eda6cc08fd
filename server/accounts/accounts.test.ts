/*
 * Checks which children and classes a parent’s role list names, with a store made of three
 * functions over plain arrays. The last change that is written is kept, and the test reads the
 * result from it.
 */
import { expect, test } from 'vitest'
import type { UsrRole } from '../../contract/accounts/user.ts'
import type { Change } from '../../contract/change.ts'
import type { Cache } from '../../contract/collections.ts'
import { type Selector, select } from '../../contract/query.ts'
import type { Records } from '../core/store.ts'
import { rebuildRoleList } from './accounts.ts'

test('a family reaches the classes in which the child is, but none that the school hides from families', () => {
  const inClass = { schoolID: 'GRN', status: true, studentList: [{ _id: 'GRN-S1' }] }
  // One class of the four is expected in the list: Reading is hidden, Chess has a `dol` of 1970
  // for the child, and 3-A holds another child.
  const records: Partial<Record<Cache, object[]>> = {
    Student: [{ _id: 'GRN-S1', schoolID: 'GRN', studentName: 'Diya' }],
    Classyear: [
      { _id: 'GRN-2026-2-A', ...inClass },
      { _id: 'GRN-2026-Reading', ...inClass, hideClass: true },
      { _id: 'GRN-2026-Chess', ...inClass, studentList: [{ _id: 'GRN-S1', dol: new Date(0) }] },
      { _id: 'GRN-2026-3-A', ...inClass, studentList: [{ _id: 'GRN-S2' }] },
    ],
  }
  let change: Change | undefined
  const store = {
    find: (cache: Cache, selector: Selector) => select(records[cache]!, selector),
    get: (cache: Cache, _id: string) => select(records[cache]!, { _id })[0],
    update: (_cache: Cache, _id: string, made: Change) => {
      change = made
    },
  }
  // Without `asListed` the teacher flag stays as it is, so `assignRoles`, which needs more
  // functions than this store has, isn’t called.
  const role: UsrRole = { _id: 'r', userId: 'u', schoolId: 'GRN', oDate: new Date(), parent: true, parentOf: ['S1'] }
  rebuildRoleList(store as unknown as Records, role)
  expect(change!.set!['alist.addInfo']).toMatchObject({ stdlistKey: ['GRN-S1'], classlistKey: ['GRN-2026-2-A'] })
})
