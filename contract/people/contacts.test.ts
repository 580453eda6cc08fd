/*
 * Checks how a change to one child's contacts reaches the record of a brother or sister. `renewed`
 * pairs the former and the new list by `_id`, but finds the person on the other record by a shared
 * number or address and by what they are called.
 */
import { expect, test } from 'vitest'
import { renewed } from './contacts.ts'
import type { ContactSchema } from './student.ts'

const [former, next, mothers] = ['9848022330', '9848022331', '9848022332']
const father: ContactSchema = { _id: 'f', name: 'Mohan Rao', relation: 'Father', mobileNo: former }
const mother: ContactSchema = { _id: 'm', name: 'Usha Rao', relation: 'Mother', mobileNo: mothers }

// One agreeing name or relation is enough, and so is having neither. "Of the mother" keeps the
// father's former number because both her name and her relation differ from his.
test.each<[string, wanted: string | undefined, of: ContactSchema]>([
  [
    'written otherwise, beside a mail address',
    next,
    { ...father, mobileNo: '+91 98480-22330', mailID: 'm@rao.example' },
  ],
  ['as one of two', `${mothers}, ${next}`, { ...father, mobileNo: `${mothers}, ${former}` }],
  ['of somebody with another name, as the father', next, { ...father, name: 'M. Rao' }],
  ['without a name', next, { mobileNo: former }],
  ['of the mother', former, { ...mother, mobileNo: former }],
  ['of another family', mothers, { ...father, mobileNo: mothers }],
  ['not at all', undefined, { name: 'Mohan Rao', relation: 'Father' }],
])('a father’s former number %s becomes %s', (_, wanted, contact) => {
  const { contact: now } = renewed({ contact: [contact] }, [father, mother], [{ ...father, mobileNo: next }, mother])
  expect(now).toEqual([{ ...contact, ...(wanted && { mobileNo: wanted }) }])
})

test('a corrected name is corrected there too, and a child’s own number follows the parent’s unless the other parent has it', () => {
  const changed = { ...father, name: 'Mohan V. Rao', mobileNo: next }
  const own = { studentMobileNo: former }
  // Once the father's entry has the new number, no contact holds the former one, so the child's
  // own number follows.
  expect(renewed({ ...own, contact: [father] }, [father], [changed])).toMatchObject({
    studentMobileNo: next,
    contact: [changed],
  })
  // Here the mother still has the former number after the change, so the child's own stays.
  const shared = { ...mother, mobileNo: former }
  expect(renewed({ ...own, contact: [father, shared] }, [father, shared], [changed, shared])).toMatchObject({
    studentMobileNo: former,
    contact: [changed, shared],
  })
})
