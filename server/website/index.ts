/*
 * Gathers the website's news, access rules and public calls into one list.
 */
import * as news from './news.ts'
import * as rules from './rules.ts'
import * as website from './website.ts'

export default [news, rules, website]
