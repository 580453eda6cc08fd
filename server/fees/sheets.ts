/*
 * Loads sheets of fees, stock and uniforms row by row, and lists what is stored as rows of the
 * same shape. A `load` looks up the record that its row names, by code, key or content, joins the
 * cells to it and stores or deletes it, or refuses the row by throwing; `rows` goes the other way,
 * with the columns' names in place of the fields'. Templates, accounts and packs hold lists and
 * take a row for each element, so a row builds on what earlier rows stored. A template's stated
 * total is also shared between rows, in a map kept for the context.
 */
import { isDeepStrictEqual } from 'node:util'
import { dateOf, dayOf, formatDay, today } from '../../contract/days.ts'
import { isAdded, isFine, others } from '../../contract/fees/account.ts'
import type { StockMovement } from '../../contract/fees/inventory.ts'
import {
  FeeTemplates,
  InventoryCodes,
  Measurements,
  Packs,
  StockMovements,
  Stocks,
  StudentFees,
  UniformItems,
} from '../../contract/fees/kinds.ts'
import { type FeeItem, type TemplateItem, templateId } from '../../contract/fees/records.ts'
import { feeOffice, keepers, tailors } from '../../contract/fees/roles.ts'
import { isSameId } from '../../contract/ids.ts'
import { meanings } from '../../contract/meant.ts'
import { formatAmount, total as totalOf } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { counted } from '../../contract/words.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import { created } from '../core/rights/writer.ts'
import { remove } from '../core/rights/writes.ts'
import {
  after,
  alike,
  called,
  calledIn,
  found,
  including,
  type Row,
  read,
  type Sheets,
  save,
  studentNumbered,
} from '../sheets/sheets.ts'
import { accountAtDesk, adhoc, auditItem } from './desk.ts'
import { itemOf, move, quantity } from './inventory.ts'
import { enteredBy, type Item, withItems } from './ledger.ts'
import { keepMeasures, measurementId, measuresIn } from './uniform.ts'

/** A row with an internal code corrects or deletes that entry; one without is new, unless its very like is there. */
function loadMovement(
  context: Context,
  { internalCode, action, quantity: qty, date, comment, ...row }: Row<'incoming'> & Row<'outgoing'>,
  type: StockMovement['type'],
) {
  const { store, school } = context
  const { _id: schoolID } = school()
  const known = internalCode ? store.get(StockMovements, internalCode) : undefined
  // Read before anything is removed, as the check at the end compares with it. Stock that is
  // already at -3 may stay at -3 but not sink further; stock of 6 may sink to 0.
  const lowest = Math.min(0, store.first(Stocks, { code: known?.code ?? '' })?.inStock ?? 0)
  // Deleting needs an internal code, and the entry must be of this sheet's type: an outgoing entry
  // can't be corrected or deleted through the incoming sheet. A correction also removes the entry
  // first, and `move` then enters it anew.
  if (internalCode || action === 'D') {
    const { _id } = found(known?.type === type ? known : undefined, 'entry with this internal code')
    store.remove(StockMovements, _id)
  }
  if (action !== 'D') {
    const { code } = found(called(store, InventoryCodes, 'code', row.code), `inventory code ${row.code}`)
    const student = read(row.studentID, id => studentNumbered(context, id, row.name).studentID)
    const entry = {
      type,
      schoolID,
      code,
      qty: Number(qty),
      dt: dateOf(date),
      comment: after(comment, known?.comment),
      rate: after(read(row.rate, Number), known?.rate),
      studentId: after(student, known?.studentId),
    }
    if (entry.rate && entry.rate < 0) throw wrong('The rate can’t be below 0.')
    // Two entries say the same if they agree in these five, with the time of day left out. A
    // missing comment counts as an empty one, and a missing rate as null, since JSON writes
    // undefined in an array as null.
    const said = ({ qty, dt, rate, studentId, comment = '' }: Omit<StockMovement, '_id'>) =>
      JSON.stringify([qty, dayOf(dt), rate, studentId, comment])
    const like = { type, code, qty: entry.qty, studentId: entry.studentId }
    // Only a new row is compared. The same row twice in one sheet is caught too, as the first is
    // stored by the time the second is loaded; another rate or comment makes it a different entry.
    if (!known && store.find(StockMovements, like).some(each => said(each) === said(entry)))
      throw wrong(
        'This entry is there already, and wasn’t added again. Only if as much was moved twice that day, say so in its comment.',
      )
    // A correction keeps the id and the serial, so that the entry stays in its place among those
    // of the same day. That order decides what the stock is worth.
    move(store, { ...entry, ...(known && { _id: known._id, serial: known.serial }) })
  }
  // With 10 received and 4 issued, deleting the 10 would leave -4, which is below 0 and refused.
  // The stock looked at is that of the entry's former code, even if the row names another.
  if (known && (store.first(Stocks, { code: known.code })?.inStock ?? 0) < lowest)
    throw wrong(`More of ${known.code} has been issued than would be left.`)
}

/**
 * These are the names that `loadMovement` takes, so a listed row that is loaded again corrects its
 * own entry by `internalCode`.
 */
const movementRow = once(({ _id, qty, dt, studentId, studentName, ...row }: StockMovement) => {
  return { ...row, internalCode: _id, quantity: qty, date: dt, studentID: studentId, name: studentName }
})

const movements = ({ store }: Context, type: StockMovement['type']) =>
  store.find(StockMovements, { type }, { sort: { dt: 1 } }).map(movementRow)

/**
 * Gives a test for items, so one row can be held against a whole account. The amount comes as text
 * from the sheet and is compared as a number.
 */
const isFineOf = ({ desc: title, payBy, amount }: Row<'fines'>) => isFine({ title, payBy, amount: Number(amount) })

/** What is there of that name and day, and not said in the list itself: maybe the row was to correct it. */
const namesakesOf = (row: Row<'fines'>, feePay: readonly FeeItem[], rows: readonly Row<'fines'>[]) =>
  feePay.filter(
    item =>
      item.payIn &&
      isFineOf({ ...row, amount: String(item.payIn) })(item) &&
      !rows.some(each => isSameId(each.studentID, row.studentID) && isFineOf(each)(item)),
  )

/** By the template's code: one of its rows may state the total for all. */
const totalsStated = once(() => new Map<string, string | null>())
const sumOf = (items: readonly TemplateItem[]) => totalOf(items, item => item.payIn)
/**
 * The names cross over: the sheet's validFrom and validTo become paySt and payEn, while its
 * payFrom and payTo become validSt and validEn. `rows` of the templates turns them back in the
 * same way, and the two must stay in step.
 */
const instalment = (row: Row<'feeTemplates'>): TemplateItem => ({
  title: row.title,
  uniqueId: row.id,
  payIn: Number(row.payment),
  year: row.year,
  paySt: dateOf(row.validFrom),
  payEn: dateOf(row.validTo),
  validSt: dateOf(row.payFrom),
  validEn: dateOf(row.payTo),
})

/** A sheet of measurements names a student by the number or by the key. */
const measured = ({ store }: Context, { studentID, studentKey }: Row<'measurements'>) =>
  studentID ? alike(store, Students, 'studentID', studentID) : store.get(Students, studentKey ?? undefined)

export const sheets: Sheets = {
  // A row for each instalment.
  feeTemplates: {
    load(context, row, { was, meant }) {
      if (was && !isSameId(was.id, row.id))
        throw wrong(
          `Id: what is charged for ${was.id} goes by it, so it can’t become ${row.id}. Another instalment takes a row of its own.`,
        )
      const known = called(context.store, FeeTemplates, 'code', row.code)
      // The stored item keeps its own spelling of the id, as charges go by it. It is replaced by
      // identity, so without a `before` nothing in the list matches and the item is added.
      const before = calledIn(known?.feeObj, 'uniqueId', row.id)
      const item = { ...instalment(row), uniqueId: before?.uniqueId ?? row.id }
      const feeObj = including(known?.feeObj ?? [], item, each => each === before)
      // Judged by the stored start, not by the row's, so moving the start to a later day doesn't
      // get round the question. An instalment that starts today has begun.
      const isBegun = !!before && dayOf(before.paySt) <= today()
      const why = isBegun && !isDeepStrictEqual(before, item) ? meant(meanings.fees) : undefined
      const stated = totalsStated(context)
      // Only undefined is passed over. A total stated in one row holds for the later rows of that
      // code, until another row states a different one.
      if (row.total !== undefined) stated.set(row.code, row.total)
      // Only a total of its own stays when the instalments change.
      const total = known && known.payNet !== sumOf(known.feeObj) ? known.payNet : undefined
      const { _id: schoolID } = context.school()
      // With instalments of 500 and 700 and a total of 1200, raising the second to 800 gives 1300,
      // as the old total was merely the sum. A total of 1100 was set apart from the sum and stays,
      // unless a row states another.
      const cells = {
        ...(!known && { _id: templateId(schoolID, row.code), schoolID, code: row.code, ...created(context) }),
        desc: row.desc,
        payNet: after(read(stated.get(row.code), Number), total) ?? sumOf(feeObj),
        feeObj,
      }
      save(context, FeeTemplates, known, cells, why)
    },
    rows: ({ store }) =>
      store.find(FeeTemplates).flatMap(({ code, desc, payNet: total, feeObj }) =>
        feeObj.map(({ title, uniqueId: id, payIn: payment, year, paySt: validFrom, payEn: validTo, ...window }) => {
          const { validSt: payFrom, validEn: payTo } = window
          return { code, desc, total, title, id, payment, validFrom, validTo, payFrom, payTo, year }
        }),
      ),
  },

  // Fines and discounts.
  fines: {
    who: feeOffice,
    load(context, row, { was, rows, note }) {
      const account = accountAtDesk(context.store, studentNumbered(context, row.studentID, row.name)._id, row.year)
      const { feePay = [] } = account
      // A changed row is looked up by what it said before, since its new amount or day would no
      // longer match. Any other row is looked up by itself, which is how one loaded twice finds
      // its own item.
      const known = feePay.find(isFineOf(was ?? row))
      const classId = after(row.cls, known?.classId) ?? others
      if (known && known.classId !== classId)
        throw wrong(
          `${row.desc} stands under ${known.classId}. Delete it under Manage Fee to add it for another class.`,
        )
      const entered = adhoc(account, row.desc, row.payBy, Number(row.amount), known && dayOf(known.validSt))
      // An item that is there keeps its id, code and start and end days; title, amount and date to
      // pay by come from the row.
      const { uniqueId, paycd, paySt, payEn } = known ?? entered
      const item = { ...known, ...entered, uniqueId, paycd, paySt, payEn, classId }
      if (known) {
        // Nothing changed, so nothing is audited or stored. The comparison comes before
        // `enteredBy` is added, or another person loading the same row would count as a change.
        if (isDeepStrictEqual(item, known)) return
        auditItem(context, account, known, 'Corrected in a list')
      }
      // This only tells the user, and the item is added all the same. The namesakes are sought
      // with their own amount in place of the row's, so a fine of 50 is found for a row that says
      // 60.
      for (const { payIn } of known ? [] : namesakesOf(row, feePay, rows))
        note(
          `“${row.desc}”, ${formatDay(row.payBy)}, is there already with another amount, and this adds one more. To correct it, choose “Load Application Data” and change its row:`,
          [`${account.studentName} ${formatAmount(payIn)}`],
        )
      const items = including<Item>(feePay, { ...item, ...enteredBy(context) }, each => each === known)
      context.store.put(StudentFees, withItems(account, items))
    },
    idle(rows) {
      // Seven rows give five names and a `more` of 2; three rows give -2, which adds nothing to
      // the sentence.
      const [names, more] = [
        rows.slice(0, 5).map(row => `${row.desc} for ${row.name ?? row.studentID}`),
        rows.length - 5,
      ]
      // Hides the imported `others` within this method.
      const others = more > 0 ? ` and ${counted(more, 'other')}` : ''
      return `There already, and not charged again: ${names.join(', ')}${others}. What is owed twice needs a description of its own.`
    },
    rows: ({ store }) =>
      store.find(StudentFees).flatMap(({ year, studentID, studentName: name, feePay = [] }) =>
        feePay.filter(isAdded).map(({ classId: cls, title: desc, validEn: payBy, payIn: amount }) => {
          return { year, studentID, name, cls, desc, payBy, amount }
        }),
      ),
  },

  inventory: {
    who: keepers,
    load(context, { action, ...item }) {
      const known = called(context.store, InventoryCodes, 'code', item.code)
      // A known code keeps its stored spelling, and a new one is put in capitals: “ink” becomes
      // INK.
      const code = known?.code ?? item.code.toUpperCase()
      if (action === 'D') return remove(context, InventoryCodes, found(known, `inventory code ${code}`)._id)
      save(context, InventoryCodes, known, { ...item, code })
    },
    rows: ({ store }) => store.find(InventoryCodes, {}, { sort: { code: 1 } }),
  },

  incoming: {
    who: keepers,
    load: (context, row) => loadMovement(context, row, 'incoming'),
    rows: context => movements(context, 'incoming'),
  },

  outgoing: {
    who: keepers,
    load: (context, row) => loadMovement(context, row, 'outgoing'),
    rows: context => movements(context, 'outgoing'),
  },

  // A row for each item of a pack. The pack goes with its last item.
  packs: {
    who: keepers,
    load({ store, school }, row) {
      const { _id: schoolID } = school()
      const known = called(store, Packs, 'packCode', row.packId)
      const before = known?.packContent ?? []
      const named = calledIn(before, 'code', row.code)
      // As elsewhere, stored spellings win and new codes are put in capitals, so “exam” and “EXAM”
      // lead to one pack.
      const [packCode, code] = [known?.packCode ?? row.packId.toUpperCase(), named?.code ?? row.code.toUpperCase()]
      if (row.action === 'D') found(named, `item ${code} in the pack ${packCode}`)
      const packContent =
        row.action === 'D'
          ? before.filter(each => each !== named)
          : including(
              before,
              { ...itemOf(store, schoolID, code), qty: quantity(Number(after(row.quantity, String(named?.qty)))) },
              each => each === named,
            )
      // Only a deletion can empty the list, and it needed an item found in a stored pack, so
      // `known` is there.
      if (!packContent.length) return store.remove(Packs, known!._id)
      const packDesc = after(row.packDesc, known?.packDesc)
      store.put(Packs, { _id: known?._id, schoolID, packCode, packDesc, packContent })
    },
    // The pack's id is listed for reading only: `load` finds the pack by `packId`.
    rows: ({ store }) =>
      store.find(Packs).flatMap(({ _id, packCode, packDesc, packContent }) =>
        packContent.map(({ qty, ...item }) => ({
          ...item,
          internalCode: _id,
          packId: packCode,
          packDesc,
          quantity: qty,
        })),
      ),
  },

  uniforms: {
    who: tailors,
    load(context, { action, ...item }) {
      const known = called(context.store, UniformItems, 'code', item.code)
      const code = known?.code ?? item.code.toUpperCase()
      if (action !== 'I') found(known, `dress code ${code}`)
      if (action === 'D') remove(context, UniformItems, known!._id)
      else save(context, UniformItems, known, { ...item, code })
    },
    rows: ({ store }) => store.find(UniformItems, {}, { sort: { code: 1 } }),
  },

  // A row that changes no measure leaves the date as it is.
  measurements: {
    who: tailors,
    // Gives the student's id whether the row has the number or the key, so both ways of naming a
    // student come to the same.
    key: (row, context) => measured(context, row)?._id,
    load(context, row) {
      const { store } = context
      const student = row.studentID
        ? studentNumbered(context, row.studentID, row.name)
        : found(measured(context, row), `student ${row.studentKey ?? ''}`.trim())
      // A row may have both, but the number decides who is meant and the key must agree.
      if (row.studentKey && row.studentKey !== student._id)
        throw wrong('StudentKey and Student ID name different students.')
      const known = store.get(Measurements, measurementId(student._id))
      if (row.action === 'D') return store.remove(Measurements, found(known, 'such measurement')._id)
      // Without a stored record each measure found in the row counts as changed. If none is left,
      // nothing is stored, so a row with only a name in it creates no empty record.
      const changed = measuresIn(measure => row[measure]).filter(([measure, value]) => value !== known?.[measure])
      if (changed.length) keepMeasures(store, student, changed)
    },
    rows: ({ store }) =>
      store.find(Measurements).map(taken => {
        // Measures whose student is no longer found are still listed, without number and name.
        const student = store.get(Students, taken.studentKey)
        return { ...taken, studentID: student?.studentID, name: student && studentCalled(student) }
      }),
  },
}
