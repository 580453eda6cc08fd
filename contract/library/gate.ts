/*
 * Describes one visit at the gate as a schema, from which the type of the stored entry follows
 * too. The value of `person` decides which other fields apply: students and parents point to a
 * student, staff to an employee, and parents and others are described in words. `GateEntries` ties
 * the schema to its collection, with `schoolID` as the school's field, and `GateReport` holds
 * entries in four lists by kind.
 */
import type { Doc } from '../collections.ts'
import { past } from '../days.ts'
import { choice, hidden, moment, type RecordOf, record, required, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

export const personKinds = ['Student', 'Staff', 'Parent', 'Others'] as const
export type PersonKind = (typeof personKinds)[number]

/**
 * Spread into a field's options, it ties the field to `person`: `of('Staff')` gives `{ when: {
 * person: { $in: ['Staff'] } } }`.
 */
const of = (...kinds: PersonKind[]) => ({ when: { person: { $in: kinds } } })
const visitors = of('Parent', 'Others')
const searched = { input: 'search', placeholder: 'Select' } as const

export const GateSchema = record({
  schoolID: required(text('schoolID', hidden)),
  type: text('', hidden),
  /** The day by the clock at the gate. */
  regDate: required(text('Date', hidden)),
  creationDate: moment('', hidden),
  person: required(choice('Person', personKinds, { input: 'radio', missing: 'Problem in entered details' })),
  gateNo: required(choice('Gate No', ['1', '2', '3', 'Other'], { input: 'radio' })),
  /** Of a parent: the child's. */
  studentID: text('Student ID', {
    ...searched,
    ...of('Student', 'Parent'),
    choices: { pick: 'stdlist' },
    missing: 'Please choose the student.',
  }),
  staffID: text('Staff ID', {
    ...searched,
    ...of('Staff'),
    choices: { pick: 'teachlist' },
    missing: 'Please choose the employee.',
  }),
  desc: text('Information', {
    ...visitors,
    placeholder: 'Name, Other Identification',
    missing: 'Name details not entered',
  }),
  tomeet: text('To Meet', { ...visitors, placeholder: 'Purpose of Visit', missing: 'To meet details not entered' }),
  contact: text('Contact', { ...visitors, placeholder: 'Contact Number', missing: 'Contact details not entered' }),
  allowedInside: required(choice('Allowed to enter?', ['Yes', 'No'], of(...personKinds))),
  action: text('Comment', of(...personKinds)),
  leftAt: moment('Left At', past),
})

/** Somebody who has come to the gate. */
export interface GateEntry extends Doc, RecordOf<typeof GateSchema> {
  /**
   * Both names stand outside the schema, which knows a student or employee only by id.
   */
  studentName?: string
  teacherName?: string
}

export const GateEntries = kind('GateRegister', {}, 'schoolID', shaped<GateEntry>(GateSchema))

/** What can be said anew once somebody is in. */
export const laterFields = ['desc', 'tomeet', 'contact', 'allowedInside', 'action', 'leftAt'] as const

/**
 * The keys differ from `personKinds` in case, and 'Others' becomes `other`, so an entry's `person`
 * can't serve as key unchanged.
 */
export type GateReport = Record<'student' | 'staff' | 'parent' | 'other', GateEntry[]>
