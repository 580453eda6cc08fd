import {
  canAccessClass,
  isOperator,
  isOwnStudent,
  isShutOut,
  looksAfter,
  management,
  may,
  membershipsWith,
  type Role,
  rolesOf,
  servesClass,
  staff as staffRoles,
  type Who,
} from '../../../contract/access.ts'
import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../../contract/accounts/user.ts'
import type { OfficeRequest } from '../../../contract/accounts/workflow.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import type { Cache, Doc } from '../../../contract/collections.ts'
import type { RecordId } from '../../../contract/ids.ts'
import type { Answer, Method, MethodArguments } from '../../../contract/index.ts'
import { schoolOf } from '../../../contract/kinds.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import type { Student } from '../../../contract/people/student.ts'
import type { Selector } from '../../../contract/query.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import type { School } from '../../../contract/setup/school.ts'
import { type Records, View } from '../records/records.ts'
import type { Connection } from '../wire/connection.ts'
import { Refused } from './refusals.ts'
import type { Rulebook } from './rules.ts'

export { assertPeriod, Refused, refuseFor, wrong } from './refusals.ts'

/** Who asks, as the session knows it. Nothing that a client sends is believed about this. */
export interface Asker {
  userId: string | undefined
  /** An operator is an administrator of every school: this is of the one that the call is about. */
  role: UsrRole | undefined
  /** Undefined for visitors. */
  roles: Role[] | undefined
}

export interface Context {
  asker: Asker
  connection: Pick<
    Connection,
    | 'address'
    | 'device'
    | 'zone'
    | 'pressedAt'
    | 'press'
    | 'countsBefore'
    | 'signIn'
    | 'signOut'
    | 'signOutElsewhere'
    | 'reachAt'
    | 'wasDone'
    | 'settle'
  >
  rules: Rulebook
  /** The records of the school that the call is about. Others can neither be read nor written through it. */
  store: Records
  /** All schools: for accounts and public pages. */
  everything: Records
  /** The code of the school that the call is about: the asker's own, or the one that an operator names. */
  schoolId: string | undefined
  /** That school. Refuses who has none. */
  school(): School
  /** Whether the asker is among these. */
  is(who: Who): boolean
  /** Whether the asker is this employee, named by the id of the record. */
  isEmployee(employeeId: RecordId | undefined): boolean
  /** Whether the asker is this student, or a parent. */
  isOwnStudent(studentId: RecordId | undefined): boolean
  /** Whether the record is in `store`. */
  reaches(cache: Cache, record: Doc): boolean
  /** Whether the asker may open the class, group or route; as staff, whether the asker works with it. */
  opensClass(classId: string | undefined, as?: 'staff'): boolean
  /** Whether the asker may open the student's home: as family, or looking after the student at school. */
  opensStudent(studentId: RecordId | undefined, as?: 'staff'): boolean
  /** These two answer the record, or refuse. */
  classOf(classId: string | undefined, as?: 'staff'): Classyear
  studentOf(studentId: RecordId | undefined, as?: 'staff'): Student
}

/** A handler with nothing to say mustn't be given a promise either, which plain `void` would let pass. */
// biome-ignore lint/suspicious/noConfusingVoidType: that is what the union is for
type Result<R> = [R] extends [void] ? void | undefined : R

/**
 * Runs whole or not at all, and therefore never waits. Slow work such as hashing comes before, in `prepare`, which can only
 * read and answers the work that changes records; or after, by `store.afterwards`.
 */
export type Handler<A extends unknown[], R> = { who: Who } & (
  | { run(context: Context, ...args: A): R }
  | { prepare(context: Context, ...args: A): Promise<(context: Context) => R> }
)

/** Handlers of declared methods, each typed by its declaration. */
export type Handlers = { [M in Method]?: Handler<MethodArguments<M>, Result<Answer<M>>> }

/** Handlers for the holders of these roles only. */
export const only = (who: Who) =>
  Object.assign(<A extends unknown[], R>(run: (context: Context, ...args: A) => R): Handler<A, R> => ({ who, run }), {
    prepared: <A extends unknown[], R>(
      prepare: (context: Context, ...args: A) => Promise<(context: Context) => R>,
    ): Handler<A, R> => ({ who, prepare }),
  })

export const anyone = only('anyone')
export const signedIn = only('signedIn')
export const staff = only(staffRoles)
export const managers = only(management)
export const admin = only(['admin'])
export const superAdmin = only([])

/** Whether this account is the asker's, or was the same employee's before it was deleted and made anew. */
export const isOwn = ({ asker, store }: Context, userId: string | undefined) =>
  !!userId &&
  (userId === asker.userId || !!store.get(Employees, asker.role?.alist?.addInfo?.empIdf)?.formerIds?.includes(userId))

/** For a grant: the asker made the record. */
export const wrote = (context: Context, { creationId }: { creationId?: string }) => isOwn(context, creationId)

/**
 * Works something out once for a call or a subscription, however many records a rule is then asked about. The same for a record,
 * which never changes: it is replaced by another.
 */
export function once<T, Of extends object = Context>(work: (of: Of) => T) {
  const known = new WeakMap<Of, T>()
  return (of: Of): T => {
    if (!known.has(of)) known.set(of, work(of))
    return known.get(of) as T
  }
}

/** The student’s memberships of the classes, groups and routes that the asker works with (`membershipsWith`). */
export const sharedClassesOf = ({ asker, store }: Context, studentId: RecordId | undefined) =>
  membershipsWith(asker.role, store.get(Students, studentId))

function askerOf(records: Records, userId: string | undefined, school: string | undefined): Asker {
  const user = records.get(Accounts, userId)
  const own = user && records.find(RoleRecords, { userId: user._id }).find(each => !isShutOut(each))
  const held = own ? rolesOf(own) : []
  // The people of a blocked school are served like visitors, and so is whoever has to choose a new password first.
  const isShut = !isOperator(user) && !!records.get(Schools, own?.schoolId)?.blocked
  const role = own && isOperator(user) ? { ...own, schoolId: school ?? own.schoolId, admin: true } : own
  const roles: Role[] = isOperator(user) ? ['super-admin', ...held] : held
  return { userId: user?._id, role, roles: user && !isShut && !user.profile?.resetpwd ? roles : undefined }
}

export type Caller = Context['connection'] & { userId: string | undefined }

/** An operator's keeps to one school as everybody's does, unless it is for what concerns them all. */
export const contextOf = (records: Records, rules: Rulebook, connection: Caller, school?: string, ofAll = false) =>
  contextFor(askerOf(records, connection.userId, school), records, rules, connection, school, ofAll)

/** For what the server tells somebody of its own accord: what that one may see. */
export const inPlaceOf = ({ everything, rules, connection }: Context, userId: string) =>
  contextFor(askerOf(everything, userId, undefined), everything, rules, connection, undefined, false)

const signsNobodyIn = () => {
  throw new Error('There is nobody to sign in or out.')
}

/** The server at work by itself: at night, in the sample, for what others report to it. It may do all, and is nobody. */
export const itself = (rules: Rulebook) => (records: Records) =>
  contextFor({ userId: undefined, role: undefined, roles: ['super-admin'] }, records, rules, {
    address: 'itself',
    device: undefined,
    zone: undefined,
    countsBefore: false,
    press: undefined,
    get pressedAt() {
      return new Date()
    },
    signIn: signsNobodyIn,
    signOut: signsNobodyIn,
    signOutElsewhere: signsNobodyIn,
    reachAt: signsNobodyIn,
    wasDone: () => false,
    settle() {},
  })

function contextFor(
  asker: Asker,
  records: Records,
  rules: Rulebook,
  connection: Context['connection'],
  school?: string,
  ofAll = true,
): Context {
  const { userId, role, roles } = asker
  const isEverywhere = !!roles?.includes('super-admin')
  const code = school ?? role?.schoolId
  if (code !== role?.schoolId && !isEverywhere) throw new Refused()

  // Who has no school yet has an account, and requests.
  const reaches = (cache: Cache, record: Doc) =>
    (isEverywhere && (ofAll || !code)) ||
    (!!code && schoolOf(cache, record) === code) ||
    (cache === 'Users' && record._id === userId) ||
    (cache === 'WrkFlw' && !!userId && (record as OfficeRequest).creationId === userId)
  const is = (who: Who) => may(roles, who)

  const opensClass: Context['opensClass'] = (classId, as) =>
    is(management) ? !!store.get(Classes, classId) : (as ? servesClass : canAccessClass)(role, classId)
  const opensStudent: Context['opensStudent'] = (studentId, as) => {
    if (!as && isOwnStudent(role, studentId)) return true
    const student = store.get(Students, studentId)
    if (!student || is(management)) return !!student
    const school = store.get(Schools, student.schoolID)
    return membershipsWith(role, student).some(({ classId }) =>
      looksAfter(role?.alist?.addInfo?.empIdf, store.need(Classes, classId!), school),
    )
  }
  const context = {
    asker,
    connection,
    rules,
    is,
    reaches,
    opensClass,
    opensStudent,
    schoolId: code,
    isOwnStudent: studentId => isOwnStudent(role, studentId),
    isEmployee: employeeId => !!employeeId && employeeId === role?.alist?.addInfo?.empIdf,
    school: () => granted(store.get(Schools, code)),
    classOf: (classId, as) => granted(opensClass(classId, as) && store.get(Classes, classId)),
    studentOf: (studentId, as) => granted(opensStudent(studentId, as) && store.get(Students, studentId)),
  } as Context
  // What is written through these is kept in the asker's name.
  const store = new Reached(records, context)
  return Object.assign(context, { store, everything: new View(records, context) })
}

/** The record, for whoever may have it. Refuses others, and what isn't there. */
export function granted<T>(record: T | false | undefined): T {
  if (!record) throw new Refused()
  return record
}

/** Some of the records, as if there were no others. */
class Reached extends View {
  declare readonly by: Context

  override *matching(cache: Cache, selector: Selector) {
    for (const record of this.all.matching(cache, selector)) if (this.by.reaches(cache, record)) yield record
  }

  override read(cache: Cache, id: string | undefined) {
    const record = this.all.read(cache, id)
    return record && this.by.reaches(cache, record) ? record : undefined
  }

  override write(cache: Cache, id: string, after: Doc | undefined) {
    const touched = [this.all.read(cache, id), after].filter(record => !!record)
    if (!touched.length || !touched.every(record => this.by.reaches(cache, record))) throw new Refused()
    this.all.write(cache, id, after)
  }
}
