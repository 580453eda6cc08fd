import * as rules from './rules.ts'
import * as website from './website.ts'

export default [rules, website]
