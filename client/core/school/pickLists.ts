import dayjs from 'dayjs'
import { useEffect } from 'preact/hooks'
import { servingIn } from '../../../contract/classes/classyear.ts'
import type { PickList } from '../../../contract/fields.ts'
import { subjectCalled, subjectChoice } from '../../../contract/people/names.ts'
import type { PickEntry } from '../../../contract/setup/pickLists.ts'
import { school } from '../person/session.ts'
import { state } from '../person/state.ts'
import { Classyear, FeeTemplate, Vehicle } from '../service/caches.ts'
import { account, question } from '../service/connection.ts'
import { groundLData } from '../service/deviceStore.ts'
import { completed } from './completion.ts'

/**
 * The lists from which forms choose. The device keeps them for each school, so that a form offers them at once and
 * without a connection, and asks the service for them anew when a form shows them.
 */

const helplists = {
  stdlist: 'stdList',
  teachlist: 'teachList',
  teachListKey: 'teachListKey',
  classlist: 'classList',
  sublist: 'subList',
  termlist: 'termList',
  loclist: 'locList',
  badgelist: 'badgeList',
} as const
const masters = {
  clsCat: 'getClsCat',
  empCat: 'getEmpCat',
  schlDept: 'getSchlDept',
  schlLoc: 'getSchlLoc',
} as const

type Helplist = keyof typeof helplists
type Kept = Helplist | keyof typeof masters

const isHelplist = (cat: Kept): cat is Helplist => cat in helplists
const keptRecord = (cat: Kept) => groundLData.findOne({ cat, school: state.school })
const kept = (cat: Kept) => keptRecord(cat)?.alist

const none: PickEntry[] = [{ value: 'NA', label: 'NA' }]
const classInContext = () => Classyear.findOne(state.class)

/** Lists that are made of others, of the caches or of the calendar. */
const made: Partial<Record<PickList, () => PickEntry[]>> = {
  clsCat: () => Object.entries<string>(kept('clsCat') ?? { NA: 'NA' }).map(([value, label]) => ({ value, label })),
  empDsg: () => (kept('empCat')?.empDsg.length ? kept('empCat').empDsg : none),
  empCat: () => (kept('empCat')?.empCat.length ? kept('empCat').empCat : none),
  schlDept: () => kept('schlDept')?.dept ?? [],
  schlLoc: () => kept('schlLoc')?.loc ?? [],
  // What is written to the management belongs to no class.
  approvals: () => [{ value: state.school!, label: 'School Management' }, ...pickList('classlist')],
  busRoutes: () => pickList('classlist').filter(one => one.valuel === 'BusRoute'),
  houses: () => pickList('badgelist').filter(badge => badge.type === 'House'),
  years: () =>
    [-1, 0, 1].map(step => String(Number(school()?.currYear) + step)).map(year => ({ value: year, label: year })),
  feeTemplates: () =>
    FeeTemplate.find({ schoolID: state.school }).map(({ code, desc }) => ({ value: code, label: `${code} ${desc}` })),
  vehicles: () =>
    Vehicle.find({ schoolID: state.school }).map(({ _id, vCode, registrationNo, make, model }) => ({
      value: _id,
      label: [vCode, registrationNo, make, model].filter(Boolean).join(' '),
    })),
  classStops: () =>
    (classInContext()?.busStop ?? []).map(({ code = '', stopName }) => ({ value: code, label: stopName ?? code })),
  classSubjects: () =>
    (classInContext()?.subList ?? []).map(each => ({ value: each.subId, label: subjectChoice(each) })),
  classTerms: () => (classInContext()?.termList ?? []).map(({ termId, desc }) => ({ value: termId, label: desc })),
  classElectives: () =>
    (classInContext()?.subList ?? [])
      .filter(each => each.elective)
      .map(each => `${each.subId}-${subjectCalled(each)}`)
      .map(value => ({ value, label: value })),
  classTeachers: () =>
    servingIn(classInContext()).map(({ teacherID, teacherName }) => ({
      value: teacherID,
      label: `${teacherID} ${teacherName}`,
    })),
}
const madeOf: Partial<Record<PickList, Kept>> = {
  empDsg: 'empCat',
  approvals: 'classlist',
  busRoutes: 'classlist',
  houses: 'badgelist',
}

/** What can be chosen from a list now. */
export const pickList = (name: PickList): PickEntry[] => made[name]?.() ?? kept(name as Helplist) ?? []

/** The pages on which the school makes what its forms offer, as menus call them. */
const makers: [of: PickList[], page: string, name: string][] = [
  [['stdlist'], '/studentupdate', 'Manage Students'],
  [['teachlist', 'teachListKey'], '/teacher', 'Manage Employees'],
  [['classlist'], '/classupdate', 'Manage Groups'],
  [['sublist'], '/schoolsubject', 'Manage Subjects'],
  [['termlist'], '/schoolterm', 'Manage Terms'],
  [['badgelist', 'houses'], '/schoolbadge', 'Manage Badges'],
  [['empCat', 'empDsg'], '/school11', 'School Options'],
  [['schlDept'], '/schooldept', 'Manage Department'],
  [['schlLoc'], '/schoolloc', 'Manage Location'],
  [['feeTemplates'], '/feetemplate', 'Fee Template'],
  [['loclist'], '/maps', 'Manage Stops'],
  [['busRoutes', 'classStops'], '/gpsaAdmin', 'Manage Routes'],
  [['vehicles'], '/manageVehicles', 'Manage Vehicles'],
  [['classSubjects', 'classElectives'], '/class6', 'Subjects in Class'],
  [['classTerms'], '/class7', 'Terms for Class'],
  [['classTeachers'], '/class2', 'Staff in Class'],
]

/** Where to make what is offered, if a list is known to offer nothing. */
export function whereToAdd(name: PickList) {
  const cat = madeOf[name] ?? name
  const isKnown = !(cat in helplists || cat in masters) || !!keptRecord(cat as Kept)
  if (!isKnown || pickList(name).some(each => each !== none[0])) return undefined
  return makers.find(([of]) => of.includes(name))
}

/** Keeps the lists that a form shows up to date. */
export function useFreshPickLists(...names: (PickList | undefined)[]) {
  const cats = new Set(names.map(name => (name && madeOf[name]) ?? name))
  useEffect(() => {
    for (const cat of cats) {
      if (!state.school || !cat || !(cat in helplists || cat in masters) || isFresh(cat as Kept)) continue
      refreshPickList(cat as Kept).catch(error => console.warn(`The kept ${cat} stays:`, error))
    }
  }, [[...cats].join(), state.school])
}

const underway = new Map<string, Promise<void>>()

/** Asks the service for a list anew. Whoever asks meanwhile shares the answer; without one, the kept list stays. */
export function refreshPickList(cat: Kept): Promise<void> {
  const key = `${state.school} ${cat}`
  const asked = underway.get(key) ?? fetchList(cat, state.school!).finally(() => underway.delete(key))
  underway.set(key, asked)
  return asked
}

async function fetchList(cat: Kept, school: string) {
  const person = account.value
  const before = keptRecord(cat)
  const { a: alist, version } = isHelplist(cat)
    ? await question(helplists[cat], school, before?.version)
    : { a: await question(masters[cat]) }
  // The lists name pupils: they are for nobody who signs in on this device later.
  if (account.value !== person) return
  await groundLData.insert({ ...before, cat, school, ...(alist && { alist, version }), dt: new Date() })
}

let outdated = 0

/** Something has changed of which lists are made: the next form that shows one asks for it anew. */
export function outdatePickLists() {
  outdated = Date.now()
}

/** Lists change during the day, but not while somebody fills a form. */
export function isFresh(cat: Kept) {
  const dt = keptRecord(cat)?.dt
  // The clock of the device may have been ahead when the list came.
  if (!dt || +dt <= outdated || +dt > Date.now()) return false
  return cat === 'teachListKey' ? dayjs().isSame(dt, 'day') : dayjs().diff(dt, 'minute') < 1
}

/** For forms of classes and students: completes what was chosen with what the lists say about it. */
export const fromPickLists = (values: Record<string, unknown>, stored: Record<string, unknown>) =>
  completed(values, stored, pickList, state.school!)
