import { dateOf, dayOf, isDay } from '../../contract/days.ts'
import { isAdded, others } from '../../contract/fees/account.ts'
import { InventoryCodes, Packs, type StockMovement, StockMovements, Stocks } from '../../contract/fees/inventory.ts'
import { type FeeTemplate, FeeTemplates, type SchemaFee1, templateId } from '../../contract/fees/records.ts'
import { feeOffice, keepers, tailors } from '../../contract/fees/roles.ts'
import { Measurements, UniformItems } from '../../contract/fees/uniform.ts'
import { readAmount, total } from '../../contract/money.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import { created } from '../core/rights/writer.ts'
import { remove } from '../core/rights/writes.ts'
import { byCode, found, including, type Row, type Sheets, save, studentNumbered } from '../setup/sheets.ts'
import { accountAtDesk, adhoc } from './desk.ts'
import { itemOf, move, quantity, restock } from './inventory.ts'
import { type Item, withItems } from './ledger.ts'
import { keepMeasures, measurementId, measuresIn } from './uniform.ts'

function amountIn(cell: string) {
  const amount = readAmount(cell)
  if (amount === undefined) throw wrong(`“${cell}” is not an amount.`)
  return amount
}

function dayIn(cell: string) {
  if (!isDay(cell)) throw wrong(`“${cell}” is not a date like 2026-05-31.`)
  return dateOf(cell)
}

/** A row with an internal code corrects or deletes that entry; one without is new, unless its very like is there. */
function loadMovement(
  { store, school }: Context,
  row: Row<52 | 53>,
  more: Pick<StockMovement, 'type' | 'rate' | 'studentId'>,
) {
  const { _id: schoolID } = school()
  const known = row.internalCode ? store.get(StockMovements, row.internalCode) : undefined
  const lowest = Math.min(0, store.first(Stocks, { code: known?.code ?? '' })?.inStock ?? 0)
  if (row.internalCode || row.action === 'D') {
    const { _id, code } = found(known?.type === more.type ? known : undefined, 'entry with this internal code')
    store.remove(StockMovements, _id)
    restock(store, schoolID, code)
  }
  if (row.action !== 'D') {
    const { code } = itemOf(store, schoolID, row.code)
    const entry = { ...more, schoolID, code, qty: Number(row.quantity), dt: dayIn(row.date), comment: row.comment }
    const said = ({ qty, dt, rate, studentId, comment = '' }: Omit<StockMovement, '_id'>) =>
      JSON.stringify([qty, dayOf(dt), rate, studentId, comment])
    if (
      !known &&
      store.find(StockMovements, { code }).some(each => each.type === more.type && said(each) === said(entry))
    )
      throw wrong('This entry is there already. Give a second one a comment of its own.')
    move(store, { ...entry, ...(known && { _id: known._id, serial: known.serial }) })
  }
  if (known && (store.first(Stocks, { code: known.code })?.inStock ?? 0) < lowest)
    throw wrong(`More of ${known.code} has been issued than would be left.`)
}

const movements = ({ store }: Context, type: StockMovement['type']) =>
  store
    .find(StockMovements, {}, { sort: { dt: 1 } })
    .filter(each => each.type === type)
    .map(({ _id, qty, dt, studentId, studentName, code, desc, rate, comment }) => ({
      ...{ internalCode: _id, quantity: qty, date: dt, studentID: studentId, name: studentName },
      ...{ code, desc, rate, comment },
    }))

/** By the template's code: a sheet may state the total in one of its rows only. */
const totalsStated = once(() => new Map<string, string>())
const sumOf = (items: readonly SchemaFee1[]) => total(items, item => item.payIn)
const ownTotal = (known: FeeTemplate | undefined) =>
  known && known.payNet !== sumOf(known.feeObj) ? known.payNet : undefined

export const sheets: Sheets = {
  // A row for each instalment.
  5: {
    needs: ['code', 'title', 'id', 'payment', 'validFrom', 'validTo', 'payFrom', 'payTo'],
    load(context, row) {
      const known = context.store.first(FeeTemplates, { code: row.code })
      const item = {
        ...{ title: row.title, uniqueId: row.id, payIn: amountIn(row.payment) },
        ...{ paySt: dayIn(row.validFrom), payEn: dayIn(row.validTo) },
        ...{ validSt: dayIn(row.payFrom), validEn: dayIn(row.payTo) },
      }
      const feeObj = including(known?.feeObj ?? [], item, each => each.uniqueId === row.id)
      const stated = totalsStated(context)
      if (row.total) stated.set(row.code, row.total)
      const { _id: schoolID } = context.school()
      save(context, FeeTemplates, known, {
        ...(!known && { _id: templateId(schoolID, row.code), schoolID, code: row.code, ...created(context) }),
        desc: row.desc || known?.desc,
        payNet: stated.get(row.code) ?? ownTotal(known) ?? sumOf(feeObj),
        feeObj,
      })
    },
    rows: ({ store }) =>
      store.find(FeeTemplates).flatMap(({ code, desc, payNet, feeObj }) =>
        feeObj.map(({ title, uniqueId, payIn, paySt, payEn, validSt, validEn }) => ({
          ...{ code, desc, total: payNet, title, id: uniqueId, payment: payIn },
          ...{ validFrom: paySt, validTo: payEn, payFrom: validSt, payTo: validEn },
        })),
      ),
  },

  // Fines and discounts. One of the same description and last day is corrected, not added again.
  11: {
    who: feeOffice,
    needs: ['year', 'studentID', 'desc', 'payBy', 'amount'],
    load(context, row) {
      const account = accountAtDesk(context.store, studentNumbered(context, row.studentID)._id, row.year)
      const { feePay = [] } = account
      const fresh = { ...adhoc(account, row.desc, dayIn(row.payBy), amountIn(row.amount)), classId: row.cls || others }
      const alike = feePay.filter(each => isAdded(each) && each.title === row.desc && dayOf(each.validEn) === row.payBy)
      if (alike.some(each => each.payIn === fresh.payIn)) return
      if (alike.length > 1) throw wrong(`There are several of ${row.desc} for that day. Correct them under Manage Fee.`)
      const [known] = alike
      const items = including<Item>(feePay, known ? { ...known, payIn: fresh.payIn } : fresh, each => each === known)
      context.store.put('StudentFee', withItems(account, items))
    },
    rows: ({ store }) =>
      store.find('StudentFee').flatMap(({ year, studentID, studentName: name, feePay = [] }) =>
        feePay.filter(isAdded).map(item => ({
          year,
          studentID,
          name,
          cls: item.classId,
          desc: item.title,
          payBy: item.validEn,
          amount: item.payIn,
        })),
      ),
  },

  51: {
    who: keepers,
    needs: ['code'],
    key: byCode,
    load(context, { action, ...item }) {
      const code = item.code.toUpperCase()
      const known = context.store.first(InventoryCodes, { code })
      if (action === 'D') remove(context, InventoryCodes, found(known, `inventory code ${code}`)._id)
      else save(context, InventoryCodes, known, { ...item, code })
    },
    rows: ({ store }) => store.find(InventoryCodes, {}, { sort: { code: 1 } }),
  },

  52: {
    who: keepers,
    needs: ['code', 'quantity', 'date'],
    load(context, row) {
      const rate = row.rate ? amountIn(row.rate) : undefined
      if (rate && rate < 0) throw wrong('The rate can’t be below 0.')
      loadMovement(context, row, { type: 'incoming', rate })
    },
    rows: context => movements(context, 'incoming'),
  },

  53: {
    who: keepers,
    needs: ['code', 'quantity', 'date'],
    load: (context, row) => loadMovement(context, row, { type: 'outgoing', studentId: row.studentID || undefined }),
    rows: context => movements(context, 'outgoing'),
  },

  // A row for each item of a pack. The pack goes with its last item.
  54: {
    who: keepers,
    needs: ['packId', 'code'],
    load({ store, school }, row) {
      const { _id: schoolID } = school()
      const [packCode, code] = [row.packId.toUpperCase(), row.code.toUpperCase()]
      const known = store.first(Packs, { packCode })
      const before = known?.packContent ?? []
      const named = before.find(each => each.code === code)
      if (row.action === 'D') found(named, `item ${code} in the pack ${packCode}`)
      const packContent =
        row.action === 'D'
          ? before.filter(each => each !== named)
          : including(
              before,
              { ...itemOf(store, schoolID, code), qty: quantity(Number(row.quantity)) },
              each => each === named,
            )
      if (!packContent.length) return store.remove(Packs, known!._id)
      store.put(Packs, { _id: known?._id, schoolID, packCode, packDesc: row.packDesc || known?.packDesc, packContent })
    },
    rows: ({ store }) =>
      store.find(Packs).flatMap(({ _id, packCode, packDesc, packContent }) =>
        packContent.map(({ code, desc, qty }) => ({
          internalCode: _id,
          packId: packCode,
          packDesc,
          code,
          desc,
          quantity: qty,
        })),
      ),
  },

  61: {
    who: tailors,
    needs: ['code'],
    key: byCode,
    load(context, { action, ...item }) {
      const code = item.code.toUpperCase()
      const known = context.store.first(UniformItems, { code })
      if (action !== 'I') found(known, `dress code ${code}`)
      if (action === 'D') remove(context, UniformItems, known!._id)
      else save(context, UniformItems, known, { ...item, code })
    },
    rows: ({ store }) => store.find(UniformItems, {}, { sort: { code: 1 } }),
  },

  // An empty cell leaves that measure as it is, and a row that changes none leaves the date.
  62: {
    who: tailors,
    needs: [],
    load(context, row) {
      const { store } = context
      const student = row.studentID
        ? studentNumbered(context, row.studentID)
        : found(store.get('Student', row.studentKey), `student ${row.studentKey}`)
      if (row.studentKey && row.studentKey !== student._id)
        throw wrong('StudentKey and Student ID name different students.')
      const known = store.get(Measurements, measurementId(student._id))
      if (row.action === 'D') return store.remove(Measurements, found(known, 'such measurement')._id)
      const changed = measuresIn(measure => row[measure]).filter(([measure, value]) => value !== known?.[measure])
      if (changed.length) keepMeasures(store, student, changed)
    },
    rows: ({ store }) =>
      store.find(Measurements).map(taken => {
        const { studentID, studentName: name } = store.get('Student', taken.studentKey) ?? {}
        return { ...taken, studentID, name }
      }),
  },
}
