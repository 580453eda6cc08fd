export { InventoryCodes, StockMovements, Stocks } from './inventory.ts'
export { FeeTemplates, StudentFees } from './records.ts'
