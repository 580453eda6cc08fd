/*
 * Describes an assessment term and ties it to `SchoolOther` with type "termid". The type
 * `SchlTerm` is taken from the kind, not the bare record.
 */
import { code } from '../codes.ts'
import { hidden, record, text } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

export const SchlTerm = record({
  schoolID: text('', hidden),
  code: code('Assessment/Term Id'),
  desc: text('Assessment/Term Description'),
  applicableFor: text('Applicable for Classes'),
})
export const Terms = kind('SchoolOther', { type: 'termid' }, 'schoolID', SchlTerm)
export type SchlTerm = RecordOfKind<typeof Terms>
