import { Terms } from '../../contract/results/kinds.ts'
import { Subjects } from '../../contract/setup/kinds.ts'
import { assertStillCalled, called, type Sheets, save } from './sheets.ts'

export const sheets: Sheets = {
  subjects: {
    load(context, { action, ...subject }, { was }) {
      const known = called(context.store, Subjects, 'code', subject.code)
      assertStillCalled(subject.code, subject.subject, known?.subject, was)
      save(context, Subjects, known, { ...subject, code: known?.code ?? subject.code.toUpperCase() })
    },
    rows: ({ store }) => store.find(Subjects, {}, { sort: { code: 1 } }),
  },

  terms: {
    load(context, { action, ...term }, { was }) {
      const known = called(context.store, Terms, 'code', term.code)
      assertStillCalled(term.code, term.desc, known?.desc, was)
      save(context, Terms, known, { ...term, code: known?.code ?? term.code.toUpperCase() })
    },
    rows: ({ store }) => store.find(Terms, {}, { sort: { code: 1 } }),
  },
}
