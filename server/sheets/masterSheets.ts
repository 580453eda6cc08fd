/*
 * Loads and lists the subjects and the terms of a school. Each load looks its record up by code,
 * asks `meant` where a known record would come to say something else, and hands the answer to
 * `save`.
 */
import { meanings } from '../../contract/meant.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Subjects } from '../../contract/setup/kinds.ts'
import { called, type Sheets, save } from './sheets.ts'

export const sheets: Sheets = {
  subjects: {
    load(context, { action, ...subject }, { meant }) {
      const known = called(context.store, Subjects, 'code', subject.code)
      const why = known && subject.subject !== known.subject ? meant(meanings.subject) : undefined
      // A known subject keeps its code as it is stored; only a new one gets capitals.
      save(context, Subjects, known, { ...subject, code: known?.code ?? subject.code.toUpperCase() }, why)
    },
    rows: ({ store }) => store.find(Subjects, {}, { sort: { code: 1 } }),
  },

  terms: {
    load(context, { action, ...term }, { meant }) {
      const known = called(context.store, Terms, 'code', term.code)
      const why = known && term.desc !== undefined ? meant(meanings.term) : undefined
      save(context, Terms, known, { ...term, code: known?.code ?? term.code.toUpperCase() }, why)
    },
    rows: ({ store }) => store.find(Terms, {}, { sort: { code: 1 } }),
  },
}
