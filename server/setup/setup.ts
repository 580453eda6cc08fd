import { isDeepStrictEqual } from 'node:util'
import { isOwnStudent, management, may, servesClass, staff, type Who } from '../../contract/access.ts'
import type { User } from '../../contract/accounts/user.ts'
import { type Cache, collections, type Doc } from '../../contract/collections.ts'
import { schoolOf } from '../../contract/kinds.ts'
import type { Student, studentClsSchema } from '../../contract/people/student.ts'
import { search, searchIndexes } from '../../contract/search.ts'
import { type Classyear, className, type StObj } from '../../contract/setup/classyear.ts'
import type { NewSchool } from '../../contract/setup/newSchool.ts'
import { addAccount, assignRoles, isPast, sendToken } from '../accounts/accounts.ts'
import {
  type Asker,
  anyone,
  type Context,
  type Handlers,
  managers,
  only,
  Refused,
  signedIn,
  superAdmin,
  wrong,
} from '../core/access.ts'
import { type Publishers, withoutSecrets } from '../core/live.ts'
import type { Store } from '../core/store.ts'
import type { WriteRules } from '../core/writes.ts'
import { asColleague, foundStudent } from '../people/people.ts'
import { settings } from '../settings.ts'

/** Who may search the whole school for what, and what they see of each. */
const searches = {
  Student: { who: staff, show: foundStudent },
  Teacher: { who: staff, show: () => asColleague },
  LibBooks: { who: 'signedIn', show: () => (book: Doc) => book },
} as const satisfies Record<string, { who: Who; show: (context: Context) => (record: any) => Doc }>

export const methods: Handlers = {
  'connectivity.ping': anyone((_, clientTime) => clientTime),
  gapu: signedIn(() => settings.mapsKey),
  search: signedIn((context, index, text, props) => {
    const { store, asker } = context
    const one = searchIndexes[index]
    if (one.on !== 'server') throw wrong('There is nothing to search here.')
    const { who, show } = searches[one.cache]
    if (!may(asker.roles, who)) throw new Refused()
    // Searched as the asker sees them: what is found would tell of what isn't shown.
    const seen: (record: any) => Doc = show(context)
    const found = search(index, store.find(one.cache).map(seen), text, props, asker.role?.schoolId)
    return { ...found, hits: found.hits.map(record => withoutSecrets(one.cache, record)) }
  }),

  insScl: superAdmin(async (context, school) => {
    const { username } = await context.everything.change(() => addSchool(context.everything, school))
    await sendToken(context, school.adminEmail[0]!, 'reset', {
      subject: `${school.schoolName} is ready`,
      path: '/reset-password',
      text: `Your sign-in name is ${username}. Open this address to choose your password. It works for one day.`,
    })
  }),

  deleteSchool: superAdmin(({ everything, schoolBy }, { schoolId }) => {
    const { _id: code } = schoolBy(schoolId)
    for (const cache of Object.keys(collections) as Cache[])
      for (const record of everything.find(cache))
        if (schoolOf(cache, record) === code && !isOperator(record)) everything.remove(cache, record._id)
  }),

  updStdCurrCls: only(['admin'])(({ store, schoolBy }, code) => {
    const { _id: schoolID } = schoolBy(code)
    const current = new Map<string, studentClsSchema[]>()
    const classes = store.find('Classyear', { schoolID, status: true })
    for (const of of classes.sort((a, b) => Number(isMain(b)) - Number(isMain(a))))
      for (const place of of.studentList ?? [])
        if (place._id && !isPast(place.dol))
          current.set(place._id, [...(current.get(place._id) ?? []), membership(of, place)])
    for (const student of store.find('Student', { schoolID })) {
      const lists = classLists(student, current.get(student._id) ?? [])
      if (!isDeepStrictEqual(lists.currClasses, student.currClasses))
        store.update('Student', student._id, { set: lists })
    }
  }),

  createNotificationListSklOn: only(['admin'])(({ store, schoolBy }, code) => {
    const { _id: schoolId } = schoolBy(code)
    for (const { _id } of store.find('NotiMaster', { schoolId })) store.remove('NotiMaster', _id)
    for (const { _id, studentName, contact } of store.find('Student', { schoolID: schoolId, status: true })) {
      // Short messages go to the parent named first, who may have several numbers.
      const mobileNos = (contact?.[0]?.mobileNo ?? '').split(',').flatMap(number => number.trim() || [])
      if (mobileNos.length) store.put('NotiMaster', { _id, schoolId, studentName, mobileNos })
    }
  }),
}

/** A school as its first administrator finds it: everything is still to be set up, and everything shows. */
function addSchool(store: Store, { schoolID, schoolName, adminName, adminPhone, adminEmail, year }: NewSchool) {
  const code = schoolID.toUpperCase()
  if (store.get('School', code)) throw wrong(`There is a school ${code} already.`)
  store.put('School', {
    _id: code,
    schoolName,
    status: '1',
    currYear: year ?? String(new Date().getFullYear()),
    optSklAllowTeacherCreateId: false,
    contact: [
      { mainContact: adminName, role: 'Admin', mainContactMobile: adminPhone, mailID: adminEmail[0], type: 'Main' },
    ],
  })
  store.put('SklWeb', { _id: code, sklID: code, sklNameShort: schoolName, sklNameLong: schoolName })
  const user = addAccount(store, {
    username: `${code}Admin`,
    emails: adminEmail,
    profile: { userName: adminName, mobileNo: adminPhone },
  })
  assignRoles(store, { userId: user._id, schoolId: code, oDate: new Date(), admin: true })
  return user
}

const isOperator = (record: object) =>
  'roles' in record && (record as User).roles?.some(each => each.role === 'super-admin' && !each.scope)

const isMain = (of: Classyear) => of.typeOfClass === 'Main'

/** The place in a class as the student's own record has it. */
export const membership = (of: Classyear, place?: StObj): studentClsSchema => ({
  classId: of._id,
  class1: of.class1,
  cls: className(of),
  type: of.typeOfClass,
  status: true,
  section: of.section,
  year: of.year,
  feeId: place?.feeId,
  classDescription: of.classDescription,
  showHide: !!of.hideClass,
})

/** The student's classes, with those that no longer have the student among the old ones. */
function classLists({ currClasses = [], oldClasses = [] }: Student, now: studentClsSchema[]) {
  const isIn = (list: studentClsSchema[], { classId }: studentClsSchema) => list.some(each => each.classId === classId)
  const left = currClasses.filter(each => !isIn(now, each) && !isIn(oldClasses, each))
  return { currClasses: now, oldClasses: [...oldClasses, ...left.map(each => ({ ...each, status: false }))] }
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
  show: (one: Classyear) =>
    may(roles, management) || servesClass(role, one._id)
      ? one
      : { ...one, studentList: one.studentList?.map(each => (isOwnStudent(role, each._id) ? each : nameOnly(each))) },
})
const nameOnly = ({ _id, studentID, studentName, rollNo, doj, dol }: StObj): StObj => ({
  _id,
  studentID,
  studentName,
  rollNo,
  doj,
  dol,
})

export const publications: Publishers = {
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
    return [{ ...classes(asker), selector: may(asker.roles, management) ? {} : { _id: { $in: own } } }]
  }),
  classesone: signedIn(({ asker, classOf }, classId) => [
    { ...classes(asker), selector: { _id: classOf(classId)._id } },
  ]),
  schoolsother: only(staff)((_, school, kind) => [
    { cache: 'SchoolOther', selector: { schoolID: school, type: kind } },
  ]),
  adminSchool: superAdmin(() => [
    { cache: 'School', selector: {} },
    { cache: 'SchoolOpt', selector: {} },
  ]),
  admindsh: managers(() => [{ cache: 'AdminDash', selector: { type: 'B' } }]),
}

export const writes: WriteRules = {
  School: { update: { who: management } },
  // The operator's alone.
  SchoolOpt: { insert: { who: [] }, update: { who: [] } },
}
