/*
 * Gathers the modules of this folder into one list for the program to take in. Most entries are
 * whole module namespaces, with exports such as `methods`, `rules` or `publications`; `tags` is a
 * list itself and is spread.
 */
import * as contacts from './contacts.ts'
import * as employees from './employees.ts'
import * as exported from './export.ts'
import * as galleries from './galleries.ts'
import * as leaderboards from './leaderboards.ts'
import * as leaving from './leaving.ts'
import * as places from './places.ts'
import * as repositories from './repositories.ts'
import * as sheets from './sheets.ts'
import * as siblings from './siblings.ts'
import * as studentRules from './studentRules.ts'
import * as students from './students.ts'
import tags from './tags/index.ts'
import * as uploads from './uploads.ts'

export default [
  students,
  siblings,
  contacts,
  places,
  leaving,
  employees,
  leaderboards,
  galleries,
  repositories,
  studentRules,
  uploads,
  exported,
  ...tags,
  sheets,
]
