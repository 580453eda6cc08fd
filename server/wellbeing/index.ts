import * as rules from './rules.ts'
import * as wellbeing from './wellbeing.ts'

export default [rules, wellbeing]
