/*
 * Runs applyChange on one shared record and looks at three things: the record that comes out,
 * which parts of it are still the same objects, and which changes are refused. Two tables feed one
 * test body each, with a change beside its outcome. The shared record is frozen throughout, so no
 * case can spoil it for the next.
 */
import { describe, expect, it } from 'vitest'
import { applyChange, type Change } from './change.ts'

/**
 * Inner values are frozen before the value that holds them. Modules run in strict mode, so a write
 * to the input throws here instead of passing unnoticed.
 */
const frozen = <T>(value: T): T => {
  if (value && typeof value === 'object') for (const each of Object.values(value)) frozen(each)
  return Object.freeze(value)
}

const student = frozen({
  _id: 'GRN-S1',
  name: 'Anil',
  house: { badgeId: 'RED', badgeDesc: 'Red House' },
  contact: [{ name: 'Mohan', mobileNo: '1' }, { name: 'Usha' }],
  tags: ['a'],
  since: [new Date(0)],
})

describe('applyChange', () => {
  // The last column names only the top-level fields that differ from the student. An undefined
  // there means that the field is gone, since toEqual treats both alike.
  it.each<[string, Change, object]>([
    ['sets and unsets', { set: { name: 'Sunil' }, unset: ['tags'] }, { name: 'Sunil', tags: undefined }],
    ['reaches into records', { set: { 'house.badgeId': 'BLUE' } }, { house: { ...student.house, badgeId: 'BLUE' } }],
    [
      'reaches into lists',
      { set: { 'contact.1.mobileNo': '2' } },
      { contact: [student.contact[0], { name: 'Usha', mobileNo: '2' }] },
    ],
    ['adds an entry right after the last', { set: { 'tags.1': 'b' } }, { tags: ['a', 'b'] }],
    [
      'makes what leads to a new value',
      { set: { 'profile.place.loc': '1,2' } },
      { profile: { place: { loc: '1,2' } } },
    ],
    ['unsets within a record', { unset: ['house.badgeDesc', 'nothing.there'] }, { house: { badgeId: 'RED' } }],
    ['adds to lists, also new ones', { push: { tags: 'a', notes: 'x' } }, { tags: ['a', 'a'], notes: ['x'] }],
    [
      'adds to a set only what it lacks',
      { addToSet: { tags: 'a', since: new Date(0), contact: { name: 'Usha' }, readl: 'u1' } },
      { readl: ['u1'] },
    ],
  ])('%s', (_, change, expected) => {
    expect(applyChange(student, frozen(change))).toEqual({ ...student, ...expected })
  })

  it('shares what it leaves alone', () => {
    const next = applyChange(student, { set: { 'contact.0.name': 'Ravi', name: 'Anil' }, addToSet: { tags: 'a' } })
    expect(next).not.toBe(student)
    expect(next.contact[1]).toBe(student.contact[1])
    expect(next.house).toBe(student.house)
    expect(next.tags).toBe(student.tags)
    // When each edit yields what stood there before, every level hands back its own holder, so the
    // very same record comes out.
    expect(applyChange(student, { set: { name: 'Anil' }, unset: ['gone'] })).toBe(student)
  })

  it.each<[string, Change]>([
    ['a field of a text', { set: { 'name.first': 'A' } }],
    ['a field of a list', { set: { 'tags.first': 'A' } }],
    ['a place beyond the end of a list', { set: { 'tags.7': 'A' } }],
    ['a hole in a list', { unset: ['tags.0'] }],
    ['an entry for what is no list', { push: { name: 'A' } }],
    ['what all objects share', { set: { '__proto__.admin': true } }],
    ['what all objects share, by another way', { set: { 'constructor.prototype.admin': true } }],
    ['a command', { set: { $where: '1' } }],
  ])('refuses %s', (_, change) => {
    expect(() => applyChange(student, change)).toThrow(/list|can't be changed/)
    // A throw might still come after the harm was done, so a new object is asked whether it
    // inherited anything.
    expect({}).not.toHaveProperty('admin')
  })
})
