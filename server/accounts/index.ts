import * as accounts from './accounts.ts'
import * as requests from './requests.ts'
import * as roles from './roles.ts'
import * as rules from './rules.ts'

export default [accounts, requests, roles, rules]
