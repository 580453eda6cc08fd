/*
 * Checks which user ids lose what let them in when a student's contact list changes. A row gives
 * the new list, and `usha, mohan` is where they all start. Both functions read the ids of the
 * record before the change: `outdated` by number and address, `loosened` also by the owner's name
 * and place on the list.
 */
import { expect, test } from 'vitest'
import type { ContactSchema, Student } from './student.ts'
import { loosened, outdated } from './userIds.ts'

const usha = { _id: 'usha', name: 'Usha', mobileNo: '98480 22330', mailID: 'usha@home.example' }
const mohan = { _id: 'mohan', name: 'Mohan', mailID: 'mohan@home.example' }
/**
 * The third id has no owner, so any contact's number keeps it; it goes only when usha, the one
 * contact with a number, is off the list.
 */
const ids = [
  { userId: '1', username: 'by mail', type: 'usha', way: 'usha@home.example' },
  { userId: '2', username: 'by the office', type: 'mohan' },
  { userId: '3', username: 'nobody’s', type: '', way: '9848022330' },
]
const child = (...contact: ContactSchema[]) => ({ _id: 'S1', contact, idWithAccess: ids }) as unknown as Student

test.each<[string, ContactSchema[], string[], string[]]>([
  ['nothing', [usha, mohan], [], []],
  ['the order', [mohan, usha], [], []],
  ['how a number is written', [{ ...usha, mobileNo: '+91 9848022330' }, mohan], [], []],
  ['an address', [{ ...usha, mailID: 'new@home.example' }, mohan], ['by mail'], []],
  [
    'whose an address is',
    [
      { ...usha, mailID: '' },
      { ...mohan, mailID: usha.mailID },
    ],
    ['by mail'],
    [],
  ],
  ['a name', [usha, { ...mohan, name: 'Arun' }], [], ['by the office']],
  ['who is on the list', [mohan], ['by mail', 'nobody’s'], []],
])('who changes %s reads which user ids that leaves without what let them in', (_, now, ways, owners) => {
  const namesOf = (some: typeof ids | ReturnType<typeof outdated>) => some.map(each => each.username)
  const [before, after] = [child(usha, mohan), child(...now)]
  expect(namesOf(outdated(before, after))).toEqual(ways)
  // No row fills both lists, so joining them can't disturb the order of the ids.
  expect(namesOf(loosened(before, after))).toEqual([...ways, ...owners])
})
