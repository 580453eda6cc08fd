import { dateOf, dayAt, dayOf, formatDay } from '../../contract/days.ts'
import { isAdded, isFine, others } from '../../contract/fees/account.ts'
import type { StockMovement } from '../../contract/fees/inventory.ts'
import {
  FeeDeletions,
  FeeTemplates,
  InventoryCodes,
  Measurements,
  Packs,
  StockMovements,
  Stocks,
  StudentFees,
  UniformItems,
} from '../../contract/fees/kinds.ts'
import {
  type FeeTemplate,
  type SchemaFee1,
  type SchemaPay,
  type StudentFee,
  templateId,
} from '../../contract/fees/records.ts'
import { feeOffice, keepers, tailors } from '../../contract/fees/roles.ts'
import { chargeSameMonths, instalmentsAmong, leavesYearOpen } from '../../contract/fees/schedule.ts'
import { isSameId } from '../../contract/ids.ts'
import { total as totalOf } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import { created } from '../core/rights/writer.ts'
import { remove } from '../core/rights/writes.ts'
import {
  after,
  alike,
  assertStillCalled,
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
import { accountAtDesk, adhoc, enteredBy } from './desk.ts'
import { itemOf, move, quantity } from './inventory.ts'
import { type Item, withItems } from './ledger.ts'
import { keepMeasures, measurementId, measuresIn, storedMeasures } from './uniform.ts'

/** A row with an internal code corrects or deletes that entry; one without is new, unless its very like is there. */
function loadMovement(
  context: Context,
  { internalCode, action, quantity: qty, date, comment, ...row }: Row<'incoming'> | Row<'outgoing'>,
  type: StockMovement['type'],
) {
  const { store, school } = context
  const { _id: schoolID } = school()
  const known = internalCode ? store.get(StockMovements, internalCode) : undefined
  const lowest = Math.min(0, store.first(Stocks, { code: known?.code ?? '' })?.inStock ?? 0)
  if (internalCode || action === 'D') {
    const { _id } = found(known?.type === type ? known : undefined, 'entry with this internal code')
    store.remove(StockMovements, _id)
  }
  if (action !== 'D') {
    const { code } = found(called(store, InventoryCodes, 'code', row.code), `inventory code ${row.code}`)
    const student =
      'studentID' in row ? read(row.studentID, id => studentNumbered(context, id, row.name).studentID) : undefined
    const entry = {
      type,
      schoolID,
      code,
      qty: Number(qty),
      dt: dateOf(date),
      comment: after(comment, known?.comment),
      rate: 'rate' in row ? after(read(row.rate, Number), known?.rate) : undefined,
      studentId: 'studentID' in row ? after(student, known?.studentId) : undefined,
    }
    if (entry.rate && entry.rate < 0) throw wrong('The rate can’t be below 0.')
    const said = ({ qty, dt, rate, studentId, comment = '' }: Omit<StockMovement, '_id'>) =>
      JSON.stringify([qty, dayOf(dt), rate, studentId, comment])
    const like = { type, code, qty: entry.qty, studentId: entry.studentId }
    if (!known && store.find(StockMovements, like).some(each => said(each) === said(entry)))
      throw wrong(
        'This entry is there already, and wasn’t added again. Only if as much was moved twice that day, say so in its comment.',
      )
    move(store, { ...entry, ...(known && { _id: known._id, serial: known.serial }) })
  }
  if (known && (store.first(Stocks, { code: known.code })?.inStock ?? 0) < lowest)
    throw wrong(`More of ${known.code} has been issued than would be left.`)
}

/** The day of another purchase, in the row of the last one. */
const movedAgain = <R extends Row<'incoming'> | Row<'outgoing'>>(row: R, was: R) =>
  row.action !== 'D' && row.date !== was.date ? { ...row, internalCode: undefined } : undefined

const movements = ({ store }: Context, type: StockMovement['type']) =>
  store
    .find(StockMovements, {}, { sort: { dt: 1 } })
    .filter(each => each.type === type)
    .map(({ _id, qty, dt, studentId, studentName, code, desc, rate, comment }) => ({
      internalCode: _id,
      quantity: qty,
      date: dt,
      studentID: studentId,
      name: studentName,
      code,
      desc,
      rate,
      comment,
    }))

/** By the template's code: a sheet may state the total in one of its rows only, and not two different ones. */
const totalsStated = once(() => new Map<string, string>())
/** What a template's instalments came to before the sheet. A row that still says so leaves the total to follow them. */
const sumsBefore = once(() => new Map<string, string | undefined>())
const sumOf = (items: readonly SchemaFee1[]) => totalOf(items, item => item.payIn)
const ownTotal = (known: FeeTemplate | undefined) =>
  known && known.payNet !== sumOf(known.feeObj) ? known.payNet : undefined

const instalment = (row: Row<'feeTemplates'>): SchemaFee1 => ({
  title: row.title,
  uniqueId: row.id,
  payIn: Number(row.payment),
  paySt: dateOf(row.validFrom),
  payEn: dateOf(row.validTo),
  validSt: dateOf(row.payFrom),
  validEn: dateOf(row.payTo),
})

/** Another plan for the same months, which is the whole fee by its own total, isn't asked for on top of the first. */
function assertNotBeside({ code, feeObj }: FeeTemplate, rows: readonly Row<'feeTemplates'>[]) {
  const own = rows.filter(row => isSameId(row.code, code))
  const items = own.map(instalment)
  const others = instalmentsAmong(feeObj).filter(
    ({ uniqueId }) => !items.some(item => isSameId(item.uniqueId, uniqueId)),
  )
  if (own.some(row => Number(row.total) === sumOf(items)) && chargeSameMonths(items, others))
    throw wrong(
      `${code} asks for the same months already, by ${others.map(each => each.uniqueId).join(', ')}. To replace these, write their ids, and delete under “Fee Template” what is too many.`,
    )
}

/** A sheet of measurements names a student by the number or by the key. */
const measured = ({ store }: Context, { studentID, studentKey }: Row<'measurements'>) =>
  studentID ? alike(store, Students, 'studentID', studentID) : store.get(Students, studentKey ?? undefined)

const isThis = ({ desc: title, payBy, amount }: Row<'fines'>) => isFine({ title, payBy, amount: Number(amount) })

/** Lists are kept and loaded again as a whole, also with what has been let off meanwhile. */
function assertNotDeleted(store: Records, { schoolID: schoolId, studentID, year }: StudentFee, row: Row<'fines'>) {
  const deleted = store
    .find(FeeDeletions, { schoolId, studentID, year })
    // Deleted payments are among them.
    .findLast(({ lines }) => lines.some(line => 'validEn' in line && isThis(row)(line as SchemaPay)))
  if (deleted)
    throw wrong(
      `${row.desc} was deleted on ${formatDay(dayAt(deleted.at))}: ${deleted.reason}. If it is owed after all, add it under Manage Fee.`,
    )
}

export const sheets: Sheets = {
  // A row for each instalment.
  feeTemplates: {
    corrects: ['id'],
    load(context, row, { was, rows }) {
      const known = called(context.store, FeeTemplates, 'code', row.code)
      if (known && !was) assertNotBeside(known, rows)
      const namesake = calledIn(known?.feeObj, 'uniqueId', row.id)
      const corrected = was ? calledIn(known?.feeObj, 'uniqueId', was.id) : namesake
      if (namesake && namesake !== corrected) throw wrong(`${row.code} has another instalment ${row.id}.`)
      const item = { ...instalment(row), uniqueId: namesake?.uniqueId ?? row.id }
      const feeObj = including(known?.feeObj ?? [], item, each => each === corrected)
      const [stated, sums] = [totalsStated(context), sumsBefore(context)]
      if (!sums.has(row.code)) sums.set(row.code, known && !ownTotal(known) ? String(known.payNet) : undefined)
      const said = row.total === sums.get(row.code) ? undefined : row.total
      const total = stated.get(row.code) ?? said
      if (said && said !== total) throw wrong(`Another row says that the total of ${row.code} is ${total}.`)
      const { _id: schoolID } = context.school()
      save(context, FeeTemplates, known, {
        ...(!known && { _id: templateId(schoolID, row.code), schoolID, code: row.code, ...created(context) }),
        desc: row.desc,
        payNet: total ?? (row.total === null ? undefined : ownTotal(known)) ?? sumOf(feeObj),
        feeObj,
      })
      if (total) stated.set(row.code, total)
    },
    redates(context, row) {
      const known = alike(context.store, FeeTemplates, 'code', row.code)
      const old = known?.feeObj.find(each => isSameId(each.uniqueId, row.id))
      if (!known || !old) return false
      const now = { ...instalment(row), uniqueId: old.uniqueId }
      return leavesYearOpen(
        known,
        including(known.feeObj, now, each => each === old),
      )
    },
    rows: ({ store }) =>
      store.find(FeeTemplates).flatMap(({ code, desc, payNet, feeObj }) =>
        feeObj.map(({ title, uniqueId, payIn, paySt, payEn, validSt, validEn }) => ({
          code,
          desc,
          total: payNet,
          title,
          id: uniqueId,
          payment: payIn,
          validFrom: paySt,
          validTo: payEn,
          payFrom: validSt,
          payTo: validEn,
        })),
      ),
  },

  // Fines and discounts.
  fines: {
    who: feeOffice,
    corrects: ['desc', 'payBy', 'amount'],
    added: (row, was) => (isSameId(row.desc, was.desc) && row.payBy === was.payBy ? undefined : row),
    load(context, row, { was }) {
      const account = accountAtDesk(context.store, studentNumbered(context, row.studentID, row.name)._id, row.year)
      const { feePay = [] } = account
      const signed = enteredBy(context)
      const fresh = {
        ...adhoc(account, row.desc, row.payBy, Number(row.amount)),
        classId: row.cls || others,
        ...signed,
      }
      const known = feePay.find(isThis(was ?? row))
      if (!known) assertNotDeleted(context.store, account, was ?? row)
      if (known && row.cls !== undefined && known.classId !== fresh.classId)
        throw wrong(
          `${row.desc} stands under ${known.classId}. Delete it under Manage Fee to add it for another class.`,
        )
      if (known && isThis(row)(known)) return
      const { title, payIn, paySt, payEn, validSt, validEn } = fresh
      const corrected: Item | undefined = known && { ...known, title, payIn, paySt, payEn, validSt, validEn, ...signed }
      const items = including<Item>(feePay, corrected ?? fresh, each => each === known)
      context.store.put(StudentFees, withItems(account, items))
    },
    rows: ({ store }) =>
      store.find(StudentFees).flatMap(({ year, studentID, studentName: name, feePay = [] }) =>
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

  inventory: {
    who: keepers,
    load(context, { action, ...item }, { was }) {
      const known = called(context.store, InventoryCodes, 'code', item.code)
      const code = known?.code ?? item.code.toUpperCase()
      if (action === 'D') return remove(context, InventoryCodes, found(known, `inventory code ${code}`)._id)
      assertStillCalled(code, item.desc, known?.desc, was)
      save(context, InventoryCodes, known, { ...item, code })
    },
    rows: ({ store }) => store.find(InventoryCodes, {}, { sort: { code: 1 } }),
  },

  incoming: {
    who: keepers,
    added: movedAgain,
    load: (context, row) => loadMovement(context, row, 'incoming'),
    rows: context => movements(context, 'incoming'),
  },

  outgoing: {
    who: keepers,
    added: movedAgain,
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
      if (!packContent.length) return store.remove(Packs, known!._id)
      store.put(Packs, {
        _id: known?._id,
        schoolID,
        packCode,
        packDesc: after(row.packDesc, known?.packDesc),
        packContent,
      })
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
    key: (row, context) => measured(context, row)?._id,
    load(context, row) {
      const { store } = context
      const student = row.studentID
        ? studentNumbered(context, row.studentID, row.name)
        : found(measured(context, row), `student ${row.studentKey ?? ''}`.trim())
      if (row.studentKey && row.studentKey !== student._id)
        throw wrong('StudentKey and Student ID name different students.')
      const known = store.get(Measurements, measurementId(student._id))
      if (row.action === 'D') return store.remove(Measurements, found(known, 'such measurement')._id)
      keepMeasures(
        store,
        student,
        measuresIn(measure => row[measure]),
      )
    },
    rows: ({ store }) =>
      store.find(Measurements).map(taken => {
        const student = store.get(Students, taken.studentKey)
        return { ...taken, studentID: student?.studentID, name: student && studentCalled(student) }
      }),
    stored({ store, schoolId }, { studentKey, studentID }) {
      const taken = store.get(Measurements, measurementId(studentKey ?? `${schoolId}-${studentID}`))
      return taken && storedMeasures(taken)
    },
  },
}
