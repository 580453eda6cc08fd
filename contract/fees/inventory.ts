import type { Doc } from '../collections.ts'

interface Stocked extends Doc {
  schoolID: string
  /** The item's code and description. */
  code: string
  desc?: string
}

/** How much of an item the school's store holds, and its value. */
export interface StockMaster extends Stocked {
  type: 'master'
  inStock: number
  inValue: number
}

/** Goods that came into the store, or left it for a student. */
export interface StockMovement extends Stocked {
  type: 'incoming' | 'outgoing'
  qty: number
  dt: Date
  /** What one piece cost. */
  rate?: number
  studentId?: string
  studentName?: string
  comment?: string
}
