/*
 * Works out what students owe and have paid, and what stock a school holds, and writes the results
 * to the store. An account covers one student and one year, with feePay for what is asked and
 * feePaid for what came in. Building the accounts and booking a payment both end in the same
 * matching of paid lines to items, so open amounts are derived afresh from feePaid each time. The
 * handlers do the reading and writing; the functions below them only calculate.
 */
import type { StockMovement } from '../../contract/fees/inventory.ts'
import type { FeeTemplate, SchemaPaid, SchemaPay, StudentFee } from '../../contract/fees/records.ts'
import { minus, times, total } from '../../contract/money.ts'
import type { studentClsSchema } from '../../contract/people/student.ts'
import { rounded, sum } from '../../contract/sums.ts'
import { type Handlers, only, wrong } from '../core/access.ts'

export const methods: Handlers = {
  createFeeList: only(['finance', 'admin'])(({ store, school }) => {
    const { _id: schoolID } = school()
    const templates = store.find('FeeTemplate', { schoolID })
    const classes = new Map(store.find('Classyear', { schoolID }).map(each => [each._id, each]))
    const accounts = new Map(store.find('StudentFee', { schoolID }).map(each => [each.studentKey + each.year, each]))
    // A student's own template takes the place of those of the class.
    const templatesFor = ({ feeId, classId }: studentClsSchema) => {
      const codes = feeId ? [feeId] : (classes.get(classId!)?.feeTemplate ?? [])
      return templates.filter(template => codes.includes(template.code))
    }
    for (const student of store.find('Student', { schoolID, status: true }))
      for (const year of new Set(student.currClasses?.flatMap(each => each.year ?? []))) {
        const before = accounts.get(student._id + year)
        const ofYear = student.currClasses!.filter(each => each.year === year)
        const feePay = dues(ofYear, templatesFor, before)
        // Without an account or any items nothing is stored, but an existing account is rewritten
        // even when no items are left.
        if (!before && !feePay.length) continue
        // Spreading the old account first carries over feePaid and whatever else isn't set below,
        // so payments outlast a rebuild.
        store.put('StudentFee', {
          ...before,
          _id: before?._id ?? `${student._id}-${year}`,
          schoolID,
          studentID: student.studentID,
          studentKey: student._id,
          studentName: student.studentName ?? '',
          year,
          feePay,
          payNet: total(feePay, item => item.payIn),
          lastUpdPay: new Date(),
        })
      }
  }),

  addPayUpd: only(['admin'])(({ store }, id) => {
    const request = store.get('WrkFlw', id)
    const { studentFeeKey, paylist = [] } = (request && !request.type && request.wrkOj) || {}
    const account = store.get('StudentFee', studentFeeKey)
    if (!account) throw wrong('The fee account of this request no longer exists.')
    // withPayment stores the request's id as pref, so a second call for the same request stops
    // here.
    if (account.feePaid?.some(line => line.pref === id)) throw wrong('This payment has been booked already.')
    store.update('StudentFee', account._id, { set: withPayment(account, id, paylist) })
  }),

  calcInventory: only(['inventory', 'admin'])(({ store, school }) => {
    const { _id: schoolID } = school()
    const records = store.find('Inventory', { schoolID })
    const movements = records.flatMap(each => (each.type === 'master' ? [] : each))
    // Old totals go first, so a code that has left SchoolOther keeps none. The movements were
    // picked out above and stay stored.
    for (const { type, _id } of records) if (type === 'master') store.remove('Inventory', _id)
    for (const { code = '', desc } of store.find('SchoolOther', { schoolID, type: 'invid' }))
      store.put('Inventory', {
        _id: `${schoolID}-stock-${code}`,
        type: 'master',
        schoolID,
        code,
        desc,
        ...stock(movements.filter(each => each.code === code)),
      })
  }),
}

/** What a student owes for the classes of a year: the items of the templates and those that the office added by hand. */
export function dues(
  classes: studentClsSchema[],
  templatesFor: (of: studentClsSchema) => FeeTemplate[],
  { feePay = [], feePaid = [] }: Partial<StudentFee> = {},
): SchemaPay[] {
  // Together with classId, paycd ties payments to an item: item 3 of template T1 gets T1-3.
  // Another format would detach payments already booked.
  const asked = classes.flatMap(of =>
    templatesFor(of).flatMap(({ code, feeObj }) =>
      feeObj.map(item => ({ ...item, classId: of.classId!, paycd: `${code}-${item.uniqueId}` })),
    ),
  )
  // Template items are built anew, so one dropped from its template disappears; only the 'others'
  // are taken from the old feePay.
  return afterPaying([...asked, ...feePay.filter(item => item.classId === 'others')], feePaid)
}

/** The items with what is still open of each. */
const afterPaying = (items: Omit<SchemaPay, 'status'>[], feePaid: SchemaPaid[]) =>
  items.map(item => {
    const paid = feePaid.filter(line => line.cref && line.classId === item.classId && line.paycd === item.paycd)
    // On item lines amtToPay is the part paid and payIn the full price: 400 paid on 1000 leaves
    // 600 open.
    const outstandingToPay = minus(
      item.payIn,
      total(paid, line => line.amtToPay ?? line.payIn),
    )
    return { ...item, outstandingToPay, status: outstandingToPay === 0 }
  })

/** What a payment changes in an account: there is a line for the whole, which bears its reference, and one for each item. */
export function withPayment({ feePay = [], feePaid = [] }: Partial<StudentFee>, pref: string, paylist: SchemaPay[]) {
  const lastUpdPaid = new Date()
  const whole = total(paylist, item => item.amtToPay ?? 0)
  // Without the default of 0 for amtToPay, afterPaying would fall back to payIn and count the item
  // as paid in full.
  const paid: SchemaPaid[] = [
    ...feePaid,
    { pref, paidDt: lastUpdPaid, payIn: whole, amtToPay: whole, desc: 'Reported by the payer', payMode: 'Other' },
    ...paylist.map(({ classId, title, uniqueId, paycd, payIn, amtToPay = 0 }) => ({
      ...{ classId, title, uniqueId, paycd, payIn, amtToPay },
      cref: pref,
      paidDt: lastUpdPaid,
    })),
  ]
  // Item lines bear cref but no pref and count 0 here, as the whole contains them: items of 300
  // and 200 add 500, not 1000.
  const paidNet = total(paid, line => (line.pref ? line.payIn : 0))
  return { feePay: afterPaying(feePay, paid), feePaid: paid, paidNet, lastUpdPaid }
}

/** What is left of an item, valued at what its pieces cost on average. */
export function stock(movements: StockMovement[]) {
  const incoming = movements.filter(each => each.type === 'incoming')
  const bought = sum(incoming, each => each.qty)
  const inStock = rounded(bought - sum(movements, each => (each.type === 'outgoing' ? each.qty : 0)))
  const spent = total(incoming, each => times(each.rate ?? 0, each.qty))
  // Bought 10 at 2 and 10 at 4, with 5 gone out: 60 spent, 15 of 20 left, value 45. If more went
  // out than came in, inStock is negative and the value 0.
  return { inStock, inValue: inStock > 0 ? times(spent, inStock / bought) : 0 }
}
