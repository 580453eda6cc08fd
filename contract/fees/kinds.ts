export { InventoryCodes, Packs, StockMovements, Stocks } from './inventory.ts'
export { FeeDeletions, GatewayPayments, PayOrders } from './payments.ts'
export { FeeTemplates, Repricings, StudentFees } from './records.ts'
export { Measurements, UniformItems, UniformOrders } from './uniform.ts'
