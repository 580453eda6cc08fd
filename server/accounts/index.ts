/*
 * Collects the account modules into one array, so that a single default import hands over each
 * module as a namespace object with its exports.
 */
import * as analytics from './analytics.ts'
import * as classIds from './classIds.ts'
import * as openOwners from './openOwners.ts'
import * as operator from './operator.ts'
import * as reports from './reports.ts'
import * as requests from './requests.ts'
import * as roles from './roles.ts'
import * as rules from './rules.ts'
import * as signIn from './signIn.ts'
import * as userList from './userList.ts'

export default [signIn, analytics, classIds, openOwners, operator, reports, requests, roles, rules, userList]
