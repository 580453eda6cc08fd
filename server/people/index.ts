import * as contacts from './contacts.ts'
import * as employees from './employees.ts'
import * as exported from './export.ts'
import * as galleries from './galleries.ts'
import * as leaving from './leaving.ts'
import * as repositories from './repositories.ts'
import * as rules from './rules.ts'
import * as sheets from './sheets.ts'
import * as students from './students.ts'
import tags from './tags/index.ts'
import * as uploads from './uploads.ts'

export default [
  students,
  contacts,
  leaving,
  employees,
  galleries,
  repositories,
  rules,
  uploads,
  exported,
  ...tags,
  sheets,
]
