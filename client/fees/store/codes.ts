/*
 * Sets up the inventory codes as master data, shared by their list and detail pages.
 */
import { InventoryCodes } from '../../../contract/fees/inventory.ts'
import { master } from '../../kit/masters/master.ts'

export const codes = master(InventoryCodes, {
  create: { title: 'Create Inventory Code' },
  update: {},
  deleted: 'Inventory has been deleted.',
})
