import * as accounts from './accounts.ts'
import * as analytics from './analytics.ts'
import * as classIds from './classIds.ts'
import * as operator from './operator.ts'
import * as reports from './reports.ts'
import * as requests from './requests.ts'
import * as roles from './roles.ts'
import * as rules from './rules.ts'
import * as ties from './ties.ts'
import * as userList from './userList.ts'

export default [accounts, analytics, classIds, operator, reports, requests, roles, rules, ties, userList]
