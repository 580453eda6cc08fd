import * as fees from './fees.ts'
import * as templates from './templates.ts'

export default [fees, templates]
