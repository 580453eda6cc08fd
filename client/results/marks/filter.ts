/*
 * Declares the form by which marks sheets are filtered and the test that applies its values to a
 * sheet.
 */
import { choice, type RecordOf, record, required, text } from '../../../contract/fields.ts'
import type { ClassResults } from '../../../contract/results/records.ts'

export const all = 'ALL'

/**
 * Every field is required, so "no restriction" needs a value of its own, 'ALL'. Terms and subjects
 * have no choices here, as they depend on the class; the page supplies them.
 */
export const SheetFilter = record({
  cid: required(
    choice('By Creation Id', [
      { value: all, label: 'All Ids' },
      { value: 'Mine', label: 'My Records' },
    ]),
  ),
  cterm: required(text('By Term', { input: 'select' })),
  csubject: required(text('By Subject', { input: 'select' })),
  ctype: required(
    text('By Type', {
      input: 'select',
      choices: [
        { value: all, label: 'All Types' },
        'Draft',
        'Final',
        'Summary',
        { value: 'FinalSummary', label: 'Final Summary' },
      ],
    }),
  ),
})
export type SheetFilter = RecordOf<typeof SheetFilter>

/** A sheet that spans several terms or subjects names them all. */
const names = (codes: string, wanted: string) => wanted === all || codes.toLowerCase().includes(wanted.toLowerCase())

/**
 * All four conditions must hold. Status is compared exactly, so 'Final' doesn't let 'FinalSummary'
 * through, whereas a term or subject need only occur in the sheet's code, whatever its case: 't1'
 * is found in 'T1,T2'.
 */
export const passes = (sheet: ClassResults, { cid, cterm, csubject, ctype }: SheetFilter, userId: unknown) =>
  (ctype === all || sheet.status === ctype) &&
  (cid === all || sheet.creationId === userId) &&
  names(sheet.termId, cterm) &&
  names(sheet.subId, csubject)
