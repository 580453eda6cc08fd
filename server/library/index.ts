/*
 * Gathers the library's modules into one list for the server.
 */
import * as catalogue from './catalogue.ts'
import * as gate from './gate.ts'
import * as lending from './lending.ts'
import * as reports from './reports.ts'

export default [catalogue, gate, lending, reports]
