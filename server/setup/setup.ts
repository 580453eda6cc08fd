/*
 * Lets signed-in people search, lets a super admin found, list and delete schools, and publishes
 * the schools' own records. A new school goes from `insScl` through `addSchool`, which writes the
 * school, its web page, the first account with its roles and the figures, and hands back the
 * account whose name goes into the message to the first address. `deleteSchool` goes the other
 * way, through all collections. What `sklweb` and `sklwebmini` publish is put together by `about`
 * and needs no sign-in.
 */
import { isOperator, schoolside, type Who } from '../../contract/access.ts'
import type { User } from '../../contract/accounts/user.ts'
import { type Cache, collections } from '../../contract/collections.ts'
import { schoolOf } from '../../contract/kinds.ts'
import type { Selector } from '../../contract/query.ts'
import { holdsText, search, searchIndexes } from '../../contract/search.ts'
import { onFromTheStart } from '../../contract/setup/features.ts'
import { Figures, SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import type { NewSchool } from '../../contract/setup/newSchool.ts'
import type { School } from '../../contract/setup/school.ts'
import { WebPages } from '../../contract/website/kinds.ts'
import { addAccount } from '../accounts/credentials.ts'
import { allOffices, assignRoles } from '../accounts/roleLists.ts'
import { sendToken } from '../accounts/signIn.ts'
import type { Records } from '../core/records/records.ts'
import { anyone, type Handlers, managers, Refused, signedIn, superAdmin, wrong } from '../core/rights/access.ts'
import { seen } from '../core/rights/reads.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { settings } from '../settings.ts'
import { figuresOf } from './figures.ts'

/** Who may search the whole school for what. */
const searchers: Record<string, Who> = { Student: schoolside, Teacher: schoolside, LibBooks: 'signedIn' }

export const methods: Handlers = {
  'connectivity.ping': anyone((_, clientTime) => clientTime),
  gapu: signedIn(() => settings.mapsKey),
  search: signedIn((context, index, text, props) => {
    // `index` chooses the collection, the fields and the place of the search. An index whose place
    // isn't the server is turned away before any record is read.
    const { on, cache, fields } = searchIndexes[index]
    if (on !== 'server') throw wrong('There is nothing to search here.')
    // The `!` only quiets the type checker: an index that is searched on the server needs its
    // collection in `searchers`.
    if (!context.is(searchers[cache]!)) throw new Refused()
    // Searched as the asker sees them: what is found would tell of what isn't shown.
    const candidates = context.store.find(cache).filter(holdsText(index, text))
    // `seen` may give nothing for a record; the empty array then makes `flatMap` drop it, so
    // `search` doesn't meet it.
    const all = candidates.flatMap(record => seen(context, cache, record, fields) ?? [])
    const found = search(index, all, text, props, context.asker.role?.schoolId)
    return { ...found, hits: found.hits.map(({ _id }) => context.store.need(cache, _id)) }
  }),

  insScl: superAdmin((context, school) => {
    // Comes first: a code that is taken throws here, before a message goes out, and the text needs
    // the username.
    const { username } = addSchool(context.everything, school)
    sendToken(context, school.adminEmail[0]!, 'reset', {
      subject: `${school.schoolName} is ready`,
      path: '/reset-password',
      text: `Your sign-in name is ${username}. Open this address to choose your password. It works for one day.`,
    })
  }),

  deleteSchool: superAdmin(({ everything, school }) => {
    const { _id: code } = school()
    // Ownership is decided record by record through `schoolOf`, so a new collection is gone
    // through as soon as `collections` lists it. Operators stay even if they belong to the school.
    for (const cache of Object.keys(collections) as Cache[])
      for (const record of everything.find(cache))
        if (schoolOf(cache, record) === code && !isOperator(record as User)) everything.remove(cache, record._id)
  }),

  schlListNew: superAdmin(({ everything }) => ({
    schllist: everything
      .find(Schools, {}, { sort: { _id: 1 } })
      .map(({ _id, schoolName = '' }) => ({ value: _id, label: `${_id} - ${schoolName}` })),
  })),
}

/**
 * What a new school has switched on. What shows more of the children than their families and class teachers need, and what
 * costs people time, waits for the school to decide.
 */
const atFirst: (keyof School)[] = [
  ...(Object.keys(onFromTheStart) as (keyof typeof onFromTheStart)[]),
  'optSklFee',
  'optSklLib',
  'optSklEnroll',
  'ptmlink',
  'optSklPStudentInfo',
  'optSklPStudentPickInfo',
  'optSklStudentPickInfo',
  'optSklPhotoUpd',
  'optSklStudentReview',
  'optSklStudentAcheive',
  'optSklStudentResults',
  'optSklStudentAttendence',
  'optSklMsgParentTeacher',
  'optSklMsgParentSchool',
  'optSklMsgParentComment',
  'optSklMsgStudentTeacher',
  'optSklMsgStudentSchool',
  'optSklMsgStudentComment',
]

/** A school as its first administrator finds it: everything is still to be set up, and everything shows. */
function addSchool(store: Records, { schoolID, schoolName, adminName, adminPhone, adminEmail, year }: NewSchool) {
  // `grn` and `GRN` are one code: both become `GRN`, and the second is refused before anything is
  // written. The code then serves as the id of the school and of its page, and gives the username,
  // here `GRNAdmin`.
  const code = schoolID.toUpperCase()
  if (store.get(Schools, code)) throw wrong(`There is a school ${code} already.`)
  store.put(Schools, {
    _id: code,
    schoolName,
    status: '1',
    currYear: year,
    optSklAllowTeacherCreateId: false,
    ...Object.fromEntries(atFirst.map(name => [name, true])),
    contact: [
      { mainContact: adminName, role: 'Admin', mainContactMobile: adminPhone, mailID: adminEmail[0], type: 'Main' },
    ],
  })
  store.put(WebPages, { _id: code, sklID: code, sklNameShort: schoolName, sklNameLong: schoolName })
  const profile = { userName: adminName, mobileNo: adminPhone }
  const user = addAccount(store, { username: `${code}Admin`, emails: adminEmail, profile }, true)
  assignRoles(store, { userId: user._id, schoolId: code, oDate: new Date(), ...allOffices })
  // Counted last, from a store that already holds the school, its page, its first account and the
  // roles.
  store.put(Figures, figuresOf(store, store.need(Schools, code)))
  return user
}

const open = { open: true }

/**
 * One school code is sought under three names: `_id` in `Schools`, `schoolId` in `SchoolOptions`
 * and `sklID` in `WebPages`. The last is why `addSchool` writes the code into the page twice.
 */
const about = (school: string) => [
  records(Schools, { _id: school }, open),
  records(SchoolOptions, { schoolId: school }, open),
  records(WebPages, { sklID: school }, open),
]

export const publications: Publishers = {
  sklweb: anyone((_, school) => [...about(school), records('SchoolNews', { schoolId: school }, open)]),
  sklwebmini: anyone((_, school) => about(school)),
  schools: signedIn(() => [records(Schools)]),
  schools1: signedIn(() => [records(Schools)]),
  schoolsother: signedIn((_, _school, type) => {
    const selector: Selector = { type }
    return [records('SchoolOther', selector)]
  }),
  adminSchool: superAdmin(() => [records(Schools), records(SchoolOptions)]),
  admindsh: managers(() => [records(Figures)]),
}
