/*
 * The rule for terms: staff read them, admins write them, and a code is unique and fixed.
 */
import { staff } from '../../contract/access.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { rule } from '../core/rights/rules.ts'
import { correctTerm } from '../setup/misspelt.ts'

export const rules = [
  rule(Terms, { read: staff, write: ['admin'], unique: 'code', fixed: ['code'], follow: correctTerm }),
]
