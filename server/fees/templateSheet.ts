/*
 * Loads fee templates from rows of one item each, and lists them in the same way. `load` checks
 * the row, finds the template by its code and puts the item into its list by `uniqueId`, so rows
 * with the same code build up one template. `rows` repeats the template's code, description and
 * total beside each item.
 */
import { FeeTemplates, SchemaFee1, templateId } from '../../contract/fees/records.ts'
import { checkRecord } from '../../contract/check.ts'
import { total } from '../../contract/money.ts'
import { wrong } from '../core/access.ts'
import { created } from '../core/writer.ts'
import { including, type Sheets, save } from '../setup/sheets.ts'

export const sheets: Sheets = {
  /** A row is one item of a template. Without a total of its own, the template costs what its items do. */
  5: {
    needs: ['code', 'title', 'id', 'payment', 'validFrom', 'validTo', 'payFrom', 'payTo'],
    load(context, row) {
      const { code } = row
      if (/\s/.test(code)) throw wrong('Code cannot have spaces!')
      if (row.validTo < row.validFrom || row.payTo < row.payFrom) throw wrong('A period ends before it starts.')
      // The sheet's valid days become paySt and payEn, and its pay days validSt and validEn;
      // `rows` must turn them back alike.
      const { value: item, problems } = checkRecord(SchemaFee1, {
        ...{ title: row.title, uniqueId: row.id, payIn: row.payment },
        ...{ paySt: row.validFrom, payEn: row.validTo, validSt: row.payFrom, validEn: row.payTo },
      })
      if (problems) throw wrong(problems.map(problem => problem.text).join('. '))
      const known = context.store.first(FeeTemplates, { code })
      const feeObj = including(known?.feeObj, 'uniqueId', item)
      // An empty or zero total gives way to the sum, so items of 500 and 700 make 1200.
      save(context, FeeTemplates, known, {
        ...(!known && { _id: templateId(context.school()._id, code), code, ...created(context) }),
        desc: row.desc || known?.desc,
        payNet: row.total || total(feeObj, each => each.payIn),
        feeObj,
      })
    },
    rows: ({ store }) =>
      store.find(FeeTemplates).flatMap(({ code, desc, payNet, feeObj }) =>
        feeObj.map(item => ({
          ...{ code, desc, total: payNet, title: item.title, id: item.uniqueId, payment: item.payIn },
          ...{ validFrom: item.paySt, validTo: item.payEn, payFrom: item.validSt, payTo: item.validEn },
        })),
      ),
  },
}
