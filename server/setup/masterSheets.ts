/*
 * Loads rows of subjects and terms into the store and lists them sorted by code. The code is put
 * in capitals before the lookup, so a row with `eng2` is saved over the subject `ENG2`.
 */
import { Terms } from '../../contract/results/terms.ts'
import { Subjects } from '../../contract/setup/masters.ts'
import { type Sheets, save } from './sheets.ts'

export const sheets: Sheets = {
  subjects: {
    load(context, { action, ...subject }) {
      const code = subject.code.toUpperCase()
      save(context, Subjects, context.store.first(Subjects, { code }), { ...subject, code })
    },
    rows: ({ store }) => store.find(Subjects, {}, { sort: { code: 1 } }),
  },

  terms: {
    load(context, { action, ...term }) {
      const code = term.code.toUpperCase()
      save(context, Terms, context.store.first(Terms, { code }), { ...term, code })
    },
    rows: ({ store }) => store.find(Terms, {}, { sort: { code: 1 } }),
  },
}
