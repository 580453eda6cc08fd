import {
  canAccessClass,
  isOwnStudent,
  looksAfter,
  management,
  may,
  type Role,
  servesClass,
  staff as staffRoles,
  type Who,
} from '../../contract/access.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import type { OfficeRequest } from '../../contract/accounts/workflow.ts'
import type { Cache, Doc } from '../../contract/collections.ts'
import type { Answer, Method, MethodArguments } from '../../contract/index.ts'
import { schoolOf } from '../../contract/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Selector } from '../../contract/query.ts'
import type { Classyear } from '../../contract/setup/classyear.ts'
import type { School } from '../../contract/setup/school.ts'
import type { Connection } from './connection.ts'
import { Refused } from './refusals.ts'
import { Records, type Store } from './store.ts'

export { Refused, wrong } from './refusals.ts'

/** Who asks, as the session knows it. Nothing that a client sends is believed about this. */
export interface Asker {
  userId: string | undefined
  role: UsrRole | undefined
  /** Undefined for visitors. */
  roles: Role[] | undefined
}

export interface Context {
  asker: Asker
  connection: Connection
  /** The records of the asker's own school. Others can neither be read nor written through it. */
  store: Records
  /** All schools: for accounts and public pages. */
  everything: Store
  /** The school, if it is the asker's own; an operator's are all. */
  schoolBy(code: string): School
  /** The class, group or route, if the asker may open it; as staff, if the asker works with it. */
  classOf(classId: string, as?: 'staff'): Classyear
  /** The student, if the asker may open the student's home: as family, or looking after the student at school. */
  studentOf(studentId: string, as?: 'staff'): Student
}

export interface Handler<A extends unknown[], R> {
  who: Who
  run(context: Context, ...args: A): R | Promise<R>
}

/** Handlers of declared methods, each typed by its declaration. */
export type Handlers = { [M in Method]?: Handler<MethodArguments<M>, Answer<M>> }

/** Handlers for the holders of these roles only. */
export const only =
  (who: Who) =>
  <A extends unknown[], R>(run: Handler<A, R>['run']): Handler<A, R> => ({ who, run })

export const anyone = only('anyone')
export const signedIn = only('signedIn')
export const staff = only(staffRoles)
export const managers = only(management)
export const superAdmin = only([])

export function contextOf(everything: Store, connection: Connection): Context {
  const user = everything.get('Users', connection.userId)
  const role = user && everything.first('UsrRole', { userId: user._id })
  const held = (user?.roles ?? []).filter(each => !each.scope || each.scope === role?.schoolId).map(each => each.role)
  // The people of a blocked school are served like visitors.
  const isShut = !held.includes('super-admin') && !!everything.get('School', role?.schoolId)?.blocked
  const roles = user && !isShut ? held : undefined
  const asker = { userId: user?._id, role, roles }
  const store = roles?.includes('super-admin') ? everything : new SchoolRecords(everything, role?.schoolId, user?._id)
  return {
    asker,
    connection,
    store,
    everything,
    schoolBy(code) {
      const found = store.get('School', code)
      if (!found) throw new Refused()
      return found
    },
    classOf(classId, as) {
      const found = store.get('Classyear', classId)
      const mayOpen = as ? servesClass : canAccessClass
      if (!found || !(may(roles, management) || mayOpen(role, classId))) throw new Refused()
      return found
    },
    studentOf(studentId, as) {
      const found = store.get('Student', studentId)
      if (!found) throw new Refused()
      const classes = found.currClasses?.flatMap(each => store.get('Classyear', each.classId) ?? []) ?? []
      const isAllowed =
        may(roles, management) ||
        (!as && isOwnStudent(role, found._id)) ||
        looksAfter(role, found, store.get('School', found.schoolID), classes)
      if (!isAllowed) throw new Refused()
      return found
    },
  }
}

/** The records of one school, and the asker's own account and requests: who has no school yet has those. */
class SchoolRecords extends Records {
  constructor(
    readonly all: Store,
    readonly school: string | undefined,
    readonly userId: string | undefined,
  ) {
    super()
  }

  #own(cache: Cache, record: Doc | undefined) {
    if (!record) return false
    if (cache === 'Users' && record._id === this.userId) return true
    if (cache === 'WrkFlw' && this.userId && (record as OfficeRequest).creationId === this.userId) return true
    return !!this.school && schoolOf(cache, record) === this.school
  }

  *matching(cache: Cache, selector: Selector) {
    for (const record of this.all.matching(cache, selector)) if (this.#own(cache, record)) yield record
  }

  read(cache: Cache, id: string | undefined) {
    const record = this.all.read(cache, id)
    return this.#own(cache, record) ? record : undefined
  }

  write(cache: Cache, id: string, after: Doc | undefined) {
    const touched = [this.all.read(cache, id), after].filter(record => !!record)
    if (!touched.length || !touched.every(record => this.#own(cache, record))) throw new Refused()
    this.all.write(cache, id, after)
  }

  afterwards(work: () => void) {
    this.all.afterwards(work)
  }
}
