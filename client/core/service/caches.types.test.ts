// @vitest-environment jsdom
import { expectTypeOf, test } from 'vitest'
import type { SchlBadge } from '../../../contract/diary/badges.ts'
import type { SchlCourse } from '../../../contract/setup/masters.ts'
import { LibBooks, SchoolOther, Student } from './caches.ts'

test('asking for a tag gives the records of its kind', () => {
  expectTypeOf(SchoolOther.find({ type: 'course' })).toEqualTypeOf<SchlCourse[]>()
  expectTypeOf(SchoolOther.find({ type: { $in: ['course', 'badge'] } })).toEqualTypeOf<(SchlCourse | SchlBadge)[]>()
})

test('the compiler takes what is right and refuses what is wrong', () => {
  expectTypeOf(() => {
    SchoolOther.insert({ type: 'course', schoolID: 'GRN', code: 'ART', subject: 'Art' })
    Student.update('id', { set: { studentName: 'Anil', 'house.badgeId': 'RED' }, push: { electives: 'ART' } })
    // @ts-expect-error a field of another kind
    SchoolOther.insert({ type: 'course', stopName: 'Mill Road' })
    // @ts-expect-error no such field
    SchoolOther.find({ tpye: 'coruse' })
    // @ts-expect-error no such field, beside a right one
    SchoolOther.find({ type: 'course', cdoe: 'ART' })
    // @ts-expect-error no such field to set
    Student.update('id', { set: { studnetName: 5 } })
    // @ts-expect-error a value of another type
    Student.update('id', { set: { studentName: 5 } })
    // @ts-expect-error no such field to read
    LibBooks.findOne('x')?.tilte.foo()
  }).toBeFunction()
})
