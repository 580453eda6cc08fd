/*
 * Answers calls, feeds live queries for a school's web pages and its classes, and states who may
 * update a school. A publication returns the queries to follow, each with its cache and selector;
 * those on classes also carry a `show`, which trims a record by the roles of the asker. Search
 * runs on the server's store and drops secrets from its hits before they go out.
 */
import { management, may, staff, type Who } from '../contract/access.ts'
import type { Classyear, StObj } from '../contract/records/classyear.ts'
import type { UsrRole } from '../contract/records/user.ts'
import { search, searchIndexes } from '../contract/search.ts'
import type { SetupMethods, SetupPublications } from '../contract/setup.ts'
import { type Asker, anyone, type Handlers, Refused, signedIn, wrong } from './core/access.ts'
import { type Publishers, withoutSecrets } from './core/live.ts'
import type { WriteRules } from './core/writes.ts'
import { settings } from './settings.ts'

/** Who may search the whole school for what. */
const searchers = { Student: staff, Teacher: staff, LibBooks: 'signedIn' } as const satisfies Record<string, Who>

export const methods: Handlers<SetupMethods> = {
  'connectivity.ping': anyone((_, clientTime) => clientTime),
  gapu: signedIn(() => settings.mapsKey),
  search: signedIn(({ store, asker }, index, text, props) => {
    // The caller chooses `index`, so the table's own keys alone count. An inherited name such as
    // `toString` gives `undefined` and is refused on the next line.
    const one = Object.hasOwn(searchIndexes, index) ? searchIndexes[index] : undefined
    if (one?.on !== 'server') throw wrong('There is nothing to search here.')
    if (!may(asker.roles, searchers[one.cache])) throw new Refused()
    const found = search(index, store.find(one.cache), String(text), props, asker.role?.schoolId)
    return { ...found, hits: found.hits.map(record => withoutSecrets(one.cache, record)) }
  }),
}

const about = (school: string) =>
  [
    { cache: 'School', selector: { _id: school }, open: true },
    { cache: 'SchoolOpt', selector: { schoolId: school }, open: true },
    { cache: 'SklWeb', selector: { sklID: school }, open: true },
  ] as const

/** Families see who else is in a class, but not where the others live or get on the bus. */
const classes = ({ role, roles }: Asker) => ({
  cache: 'Classyear' as const,
  // Spreads into a new record with a new list, so that the record handed in stays whole for staff.
  show: (one: Classyear) =>
    may(roles, staff)
      ? one
      : { ...one, studentList: one.studentList?.map(each => (isOwn(role, each) ? each : nameOnly(each))) },
})
const isOwn = (role: UsrRole | undefined, { _id = '' }: StObj) => !!role?.alist?.addInfo?.stdlistKey?.includes(_id)
/**
 * Names the fields that are let through. A field added to a student's line stays hidden from other
 * families until it is listed here.
 */
const nameOnly = ({ _id, studentID, studentName, rollNo, doj, dol }: StObj): StObj => ({
  _id,
  studentID,
  studentName,
  rollNo,
  doj,
  dol,
})

export const publications: Publishers<SetupPublications> = {
  sklweb: anyone((_, school) => [
    ...about(school),
    {
      cache: 'SchoolNews',
      selector: { schoolId: school },
      order: { sort: { creationDate: -1 }, limit: 50 },
      open: true,
    },
  ]),
  sklwebmini: anyone((_, school) => [...about(school)]),
  schools: signedIn(() => [{ cache: 'School', selector: {} }]),
  classes1: signedIn(({ asker }) => {
    const lists = asker.role?.alist?.addInfo
    const own = [...(lists?.classlistKey ?? []), ...(lists?.classtlistKey ?? [])]
    // The empty selector gives management every class. Others get the classes in either list of
    // their role; without lists, `$in` is empty and matches none.
    return [{ ...classes(asker), selector: may(asker.roles, management) ? {} : { _id: { $in: own } } }]
  }),
  classesone: signedIn(({ asker, classOf }, classId) => [
    { ...classes(asker), selector: { _id: classOf(classId)._id } },
  ]),
}

export const writes: WriteRules = {
  School: { update: { who: management } },
}
