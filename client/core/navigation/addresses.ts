import { isStrangerTo, signOutHere } from '../person/session.ts'
import { Classwork, School, StudentOther } from '../service/caches.ts'
import { Subs } from '../service/subscriptions.ts'
import { toast } from '../work/notices.ts'
import { type Place, type Route, schoolIn } from './route.ts'

/** Addresses that name a record: how they are written, and what has to be looked up before they open. */

/** The one way in which ids get into an address, for one may be "2024/002": `linkTo('/stdHome/:id', id)`. */
export const linkTo = (path: string, ...ids: (string | number)[]) =>
  path.replace(/:\w+/g, () => encodeURIComponent(ids.shift()!))

/** The student of the report card, note or check-up that the address names. */
export function studentOfRecord({ params: { _id = '' } }: Place) {
  if (Subs.subscribe('studentotherS', _id).ready.value) return StudentOther.findOne(_id)?.studentID ?? null
}

export function classOfWork({ params: { _id = '' } }: Place) {
  if (Subs.subscribe('classworkone', _id).ready.value) return Classwork.findOne(_id)?.classID ?? null
}

/** Only the way in counts: whoever signs in at such a page, or in another tab meanwhile, stays signed in. */
let admitted: Place | undefined

/**
 * For the pages whose address names a school. They are for visitors and for its own people: whoever comes signed in to
 * another school is signed out, and stays at the address. A slip of the finger signs nobody out.
 */
export const ofNamedSchool = (route: Route): Route => ({
  ...route,
  show: at => {
    const code = schoolIn(at)
    if (!isStrangerTo(code)) admitted = at
    if (admitted === at) return route.show(at)
    if (!Subs.subscribe('sklwebmini', code).ready.value) return undefined
    if (School.findOne(code)) return void signOutHere()
    toast.error(`There is no school with the code ${code}.`, 'Error!')
    return '/'
  },
})
