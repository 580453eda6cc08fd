/*
 * Keeps the stock of goods by their movements and prints its status. The number of pieces is
 * stored for each school and code, and `follow` carries it forward with a movement, while the
 * value is worked out from all movements when it is asked for. Goods enter and leave through
 * `move`, which checks the quantity, the student and what is in stock before it stores anything.
 * Where a stored figure is missing or has no last serial, `restock` counts it afresh.
 */
import { dateOf, daysBetween } from '../../contract/days.ts'
import type { StockMovement } from '../../contract/fees/inventory.ts'
import { InventoryCodes, Packs, StockMovements, Stocks } from '../../contract/fees/kinds.ts'
import { keepers } from '../../contract/fees/roles.ts'
import { plus, times } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { groupBy, rounded, sum } from '../../contract/sums.ts'
import { heading, markupOf, table } from '../core/outgoing/markup.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { amounts } from './reports.ts'

const keeper = only(keepers)

type Moved = Pick<StockMovement, 'type' | 'qty' | 'rate' | 'dt' | 'serial'>

/**
 * By day first, then by serial. The sort is stable, so movements of one day without a serial keep
 * the order in which they were handed in.
 */
const inTurn = (one: Moved, other: Moved) => daysBetween(other.dt, one.dt) || (one.serial ?? 0) - (other.serial ?? 0)

const pieces = (movements: Moved[], type: Moved['type']) =>
  rounded(sum(movements, each => (each.type === type ? each.qty : 0)))

/**
 * What is left of an item. Pieces leave at the average cost of those in stock on their day, and come at it where no rate is
 * entered: what is brought back, or delivered before its bill.
 */
export function stock(movements: Moved[]) {
  const inOrder = movements.toSorted(inTurn)
  let [inStock, inValue] = [0, 0]
  // The first rate in order of days serves until there is stock with a cost of its own. If 2
  // pieces come without a rate and 2 more at 95, the first two count at 95 as well, and the value
  // is 380.
  let usual = inOrder.find(each => each.rate !== undefined)?.rate ?? 0
  for (const { type, qty, rate } of inOrder) {
    // After 10 pieces at 5 and 30 at 9, the 40 in stock are worth 320. When 15 leave, 25 are left,
    // worth 320 × 25 / 40 = 200.
    const left = rounded(type === 'incoming' ? inStock + qty : inStock - qty)
    // Taken before the movement changes the value, and kept while the stock is empty. So a piece
    // bought at 95, issued and then brought back comes in at 95 again.
    if (inStock > 0) usual = inValue / inStock
    // An empty or overdrawn stock has no value. This also keeps the division below from meeting 0,
    // since pieces can only be left after an issue if there were some before.
    if (left <= 0) inValue = 0
    else if (type === 'outgoing') inValue = times(inValue, left / inStock)
    // What was issued before it was entered as bought is gone already.
    else inValue = plus(inValue, times(rate ?? usual, Math.min(qty, left)))
    // This may fall below 0 and stays there. If 4 are issued before 10 come at 20, the stock goes
    // from −4 to 6, and only those 6 are valued, at 120.
    inStock = left
  }
  return { inStock, inValue }
}

/**
 * The id is made from school and code, so there is one stock record for an item, reached without a
 * search.
 */
const stockId = (schoolID: string, code: string) => `${schoolID}-stock-${code}`

/** Brings the stock of one item up to its movements. An item without a code has none. */
function restock(store: Records, schoolID: string, code: string) {
  const _id = stockId(schoolID, code)
  const item = store.first(InventoryCodes, { schoolID, code })
  if (!item) return void (store.get(Stocks, _id) && store.remove(Stocks, _id))
  const moved = store.find(StockMovements, { schoolID, code })
  // Movements without a serial count as 0, so the first one entered through `move` gets 1.
  const last = moved.reduce((highest, { serial = 0 }) => Math.max(highest, serial), 0)
  return store.put(Stocks, { _id, schoolID, code, desc: item.desc, inStock: rounded(sum(moved, gain)), last })
}

const gain = ({ type, qty }: Moved) => (type === 'incoming' ? qty : -qty)

/** A sheet may hold a row for each student, so an entry changes the stock without a look at all the others. */
function follow({ store }: Context, movement: StockMovement | undefined, before: StockMovement | undefined) {
  // A new movement has no `before` and a deleted one no `movement`, but one of the two is there.
  const { schoolID, code } = (movement ?? before)!
  const known = store.get(Stocks, stockId(schoolID, code))
  // The full count replaces the step below. Adding the difference on top of it would count the
  // movement twice.
  if (known?.last === undefined) return void restock(store, schoolID, code)
  // If an entry of 5 incoming pieces is corrected to 8, the stock gains 8 − 5 = 3. If it is
  // deleted, it gains 0 − 5 = −5.
  const gained = (movement ? gain(movement) : 0) - (before ? gain(before) : 0)
  // Deleting the latest movement doesn't lower this, so its serial isn't given out again unless
  // the stock is counted afresh.
  const last = Math.max(known.last, movement?.serial ?? 0)
  store.put(Stocks, { ...known, inStock: rounded(known.inStock + gained), last })
}

/**
 * No running figure would do here: a movement entered later for an earlier day changes the average
 * cost of whatever left after it.
 */
const inValue = ({ store }: Context, { schoolID, code }: { schoolID: string; code: string }) =>
  stock(store.find(StockMovements, { schoolID, code })).inValue

export function itemOf(store: Records, schoolID: string, code: string) {
  const item = store.first(InventoryCodes, { schoolID, code: code.toUpperCase() })
  if (!item) throw wrong(`There is no inventory code ${code}.`)
  return { code: item.code, desc: item.desc }
}

export function quantity(qty: number) {
  // The range is negated as a whole so that NaN fails too. The second test refuses a quantity
  // finer than the rounding of the stock figures.
  if (!(qty > 0 && qty < 1e9) || rounded(qty) !== qty) throw wrong('The quantity has to be a number above 0.')
  return qty
}

type Moving = Omit<StockMovement, '_id'> & { _id?: string }

/** Enters goods that came or went. No more can leave than there is: `wanted` counts what else the same list names of them. */
export function move(store: Records, movement: Moving, wanted = movement.qty) {
  const { schoolID, type, studentId } = movement
  const item = itemOf(store, schoolID, movement.code)
  quantity(movement.qty)
  const student = studentId ? store.get(Students, `${schoolID}-${studentId}`) : undefined
  if (studentId && !student) throw wrong('No Student record')
  const known = store.get(Stocks, stockId(schoolID, item.code))
  const { inStock = 0, last = 0 } = (known?.last === undefined ? restock(store, schoolID, item.code) : known) ?? {}
  if (type === 'outgoing' && wanted > inStock) throw wrong(`Only ${inStock} of ${item.code} are in stock.`)
  // The order of the spreads matters. A serial that the movement brings replaces the next free
  // one, and the item comes after it, so the code is stored as the inventory spells it, together
  // with its description.
  store.put(StockMovements, { serial: last + 1, ...movement, ...item, studentName: student?.studentName })
}

export const rules = [
  rule(InventoryCodes, {
    read: keepers,
    write: keepers,
    unique: 'code',
    fixed: ['code'],
    follow({ store }, item, before) {
      const { schoolID, code } = (item ?? before)!
      // This check and the next concern deletion only, where `item` is undefined. A new or changed
      // item goes straight to `restock`, which carries its description into the stock record.
      const pack = !item && store.first(Packs, { schoolID, 'packContent.code': code })
      if (pack) throw wrong(`The pack ${pack.packCode} holds ${code}. Take it out of the pack first.`)
      const inStock = !item && store.get(Stocks, stockId(schoolID!, code))?.inStock
      if (inStock) throw wrong(`${inStock} of ${code} are still in stock.`)
      restock(store, schoolID!, code)
    },
  }),
  rule(StockMovements, { follow }),
  rule(Packs, { read: keepers }),
  rule(Stocks, { read: keepers, derived: { inValue } }),
]

export const methods: Handlers = {
  calcInventory: keeper(({ store }, schoolID) => {
    // Stock records are listed beside the codes so that one whose code is gone is visited as well,
    // and `restock` removes it.
    const known = [...store.find(Stocks, { schoolID }), ...store.find(InventoryCodes, { schoolID })]
    for (const code of new Set(known.map(each => each.code))) restock(store, schoolID, code)
  }),

  invOutEntry: keeper(({ store }, entries) => {
    if (!entries.length) throw wrong('No items are selected.')
    const waiting = entries.flatMap(({ schoolID, type, code, qty, dt, studentId, comment, lineId }): Moving[] => {
      // The id comes from the line of the list, so a list that is sent twice finds its entries
      // stored and issues nothing again.
      const _id = lineId && `${schoolID}-issue-${lineId}`
      const known = store.get(StockMovements, _id)
      // The list may still stand in a second tab.
      if (known && known.studentId !== studentId)
        throw wrong(`This list has been issued to ${studentCalled(known)} already. Clear it, and begin a new one.`)
      return known ? [] : [{ _id, schoolID, type, code, qty, dt: dateOf(dt), studentId, comment: comment.trim() }]
    })
    // The first entry of an item stands for all: either there is enough, or none of them is issued.
    for (const alike of groupBy(waiting, each => each.code).values())
      for (const [at, entry] of alike.entries()) move(store, entry, at ? entry.qty : pieces(alike, entry.type))
  }),

  invMaster: keeper(({ store }, { school: schoolID }) => {
    const moved = groupBy(store.find(StockMovements, { schoolID }), each => each.code)
    const rows = store.find(InventoryCodes, { schoolID }, { sort: { code: 1 } }).map(item => {
      const own = moved.get(item.code) ?? []
      return { ...item, ...stock(own), own }
    })
    return markupOf(
      heading('Stock Status'),
      table(rows, [
        ['Code', row => row.code, { foot: 'Total' }],
        ['Description', row => row.desc],
        ['Received', row => pieces(row.own, 'incoming')],
        ['Issued', row => pieces(row.own, 'outgoing')],
        ['In Stock', row => row.inStock],
        amounts('Value', rows, row => row.inValue),
      ]),
    )
  }),
}

export const publications: Publishers = { invMaster: keeper((_, schoolID) => [records(Stocks, { schoolID })]) }
