import { code } from '../codes.ts'
import type { Doc } from '../collections.ts'
import type { CalendarDate } from '../days.ts'
import { hidden, record, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import { times } from '../money.ts'

interface Stocked extends Doc {
  schoolID: string
  /** The item's code and description. */
  code: string
  desc?: string
}

/** How much of an item the school's store holds, and its value. */
interface StockMaster extends Stocked {
  type: 'master'
  inStock: number
  /** Worked out for each who sees it, and not stored. */
  inValue?: number
  /** The serial of its newest entry. Older records lack it. */
  last?: number
}
export const Stocks = kind('Inventory', { type: 'master' }, 'schoolID', shaped<StockMaster>())

/** Goods that came into the store, or left it for a student. */
export interface StockMovement extends Stocked {
  type: 'incoming' | 'outgoing'
  qty: number
  dt: CalendarDate
  /** Counts the entries of an item, and so orders those of one day. */
  serial?: number
  /** What one piece cost. */
  rate?: number
  studentId?: string
  studentName?: string
  comment?: string
}
export const StockMovements = kind('Inventory', { type: ['incoming', 'outgoing'] }, 'schoolID', shaped<StockMovement>())

const SchlInvCode = record({
  schoolID: text('', hidden),
  code: code('Inventory Id'),
  desc: text('Inventory Description'),
  applicableFor: text('Applicable for'),
})
export const InventoryCodes = kind('SchoolOther', { type: 'invid' }, 'schoolID', SchlInvCode)

/** Items that are handed out together. */
export interface SchlPack extends Doc {
  type: 'packId'
  schoolID: string
  packCode: string
  packDesc?: string
  packContent: { code: string; desc?: string; qty: number }[]
}
export const Packs = kind('SchoolOther', { type: 'packId' }, 'schoolID', shaped<SchlPack>())

/** What so many pieces are worth, at the average cost of those in stock. */
export const worth = (qty: number, stock: StockMaster | undefined) =>
  stock && stock.inStock > 0 ? times(stock.inValue ?? 0, qty / stock.inStock) : 0
