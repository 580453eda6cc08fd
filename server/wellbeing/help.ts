import type { Role } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { formatDay, today } from '../../contract/days.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { cacheOf } from '../../contract/people/person.ts'
import type { HelpAction, HelpNote, HelpRequest, HelpSubject } from '../../contract/wellbeing/help.ts'
import { CheckIns, HelpActions, HelpNotes, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import type { CheckInRecord } from '../../contract/wellbeing/records.ts'
import type { AnsweredBy } from '../../contract/wellbeing/reports.ts'
import { counsellors } from '../../contract/wellbeing/roles.ts'
import { askersClock } from '../core/outgoing/clock.ts'
import { familyOf, holdersOf, usersOfEmployee } from '../core/outgoing/notify.ts'
import { notifyOnce, takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, isOwn, only, Refused, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { createdByEmployee, modifiedByEmployee } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'

type Entry = HelpNote | HelpAction

export const counsellor = only(counsellors)

type Subject = Pick<HelpSubject, 'recType' | 'recId'>

/** What a child says of home reaches nobody of that home, whatever else that person is at the school. */
export const mayHear = ({ isOwnStudent }: Context, { recType, recId }: Subject) =>
  recType === 'Staff' || !isOwnStudent(recId)

/** Whose words it is: a father may speak for his child. Nobody knows once the account is gone. */
export const answeredBy = ({ store }: Context, { recType, userId }: CheckInRecord): AnsweredBy | undefined => {
  if (recType === 'Staff') return recType
  const role = store.first(RoleRecords, { userId })
  return role && (role.student ? 'Student' : 'Parent')
}

const helpers = { who: counsellors, if: mayHear }
const itsWriter = {
  who: counsellors,
  if: (context: Context, entry: Entry) => isOwn(context, entry.creationUId) && mayHear(context, entry),
}

/**
 * A notice may show on a locked phone, so it says neither who it is nor why. It goes to somebody else than who asks, and to
 * nobody of a child's family: the wish may be about them. Answers whether there is anybody else.
 */
export function tellOfWish(store: Records, request: HelpRequest, helpers: readonly Role[]) {
  const { _id: id, schoolId, recType, recId, latestReqDt } = request
  const own = recType === 'Student' ? familyOf(store, recId) : usersOfEmployee(store, recId)
  const others = holdersOf(store, schoolId, helpers, own)
  notifyOnce(store, others, {
    schoolId,
    text: `${recType === 'Student' ? 'A student' : 'An employee'} has asked for help in the check-in of ${formatDay(latestReqDt)}.`,
    opens: { page: 'helpAsked', record: id },
    about: { cache: HelpRequests.cache, id },
  })
  return others.length > 0
}

/** Whoever has the wishes in hand may have left, or not be there today. */
export function passOnWishes(store: Records, { schoolID: schoolId, status }: Teacher, deserted: readonly Role[]) {
  if (!deserted.includes('counsellor')) return
  const open = store.find(HelpRequests, { schoolId, status: { $ne: 'Closed' } })
  for (const request of open) if (!status || !request.status) tellOfWish(store, request, counsellors)
}

/** A wish that nobody takes up within the day is for all who may help. */
const tellOfOpenWish = (store: Records, request: HelpRequest) =>
  tellOfWish(store, request, request.latestReqDt < today() ? counsellors : ['counsellor'])

export function daily(store: Records) {
  for (const request of store.find(HelpRequests)) if (!request.status) tellOfOpenWish(store, request)
}

/** What holds for notes and actions alike. */
const entries = {
  read: [helpers],
  insert: [helpers],
  remove: [itsWriter],
  fixed: ['recId', 'recType', 'name'],
  check({ store }: Context, { recType, recId }: Entry, before: Entry | undefined) {
    if (!before && !store.get(cacheOf[recType], recId)) throw wrong('The school has no such person.')
  },
  stamp: (context: Context, _: Entry, before: Entry | undefined) =>
    before ? modifiedByEmployee(context) : createdByEmployee(context),
  follow({ store }: Context, entry: Entry | undefined, before: Entry | undefined) {
    if (entry) takeUp(store, entry, before)
    else if (before) putBack(store, before)
  },
} as const

/**
 * A request is in progress from the first note or action that is written about the person after the wish. It is closed only
 * once all actions are, so another one takes it up again.
 */
export function takeUp(store: Records, entry: Entry, before?: Entry) {
  const { recId, recType, modiDate: lastUpdDt } = entry
  const request = store.first(HelpRequests, { recId, recType })
  if (!request) return
  const { status, takenUpDt = lastUpdDt } = request
  const isTaken = !before && (!status || (status === 'Closed' && 'status' in entry && entry.status === 'Open'))
  const taken = isTaken ? { status: 'InProgress' as const, takenUpDt: status ? takenUpDt : lastUpdDt } : {}
  store.update(HelpRequests, request._id, { set: { lastUpdDt, ...taken } })
}

/** Where nothing is left of what took a request up, it was written about the wrong person: the wish waits again. */
function putBack(store: Records, { recId, recType }: Entry) {
  const request = store.first(HelpRequests, { recId, recType, status: 'InProgress' })
  if (!request) return
  const since = { recId, recType, creationDate: { $gte: request.takenUpDt ?? new Date(0) } }
  if (!store.first(HelpNotes, since) && !store.first(HelpActions, since))
    tellOfOpenWish(store, store.update(HelpRequests, request._id, { unset: ['status', 'takenUpDt'] }))
}

export const rules = [
  rule(HelpRequests, {
    read: [helpers],
    update: [{ ...helpers, fields: ['status'] }],
    stamp: (_, { status }) => ({ lastUpdDt: new Date(), ...(status === 'Closed' && { closedDt: new Date() }) }),
    follow({ everything }, request, before) {
      if (before && request?.status !== before.status) takeBackNews(everything, before._id)
    },
  }),
  rule(HelpNotes, { ...entries, update: [itsWriter] }),
  rule(HelpActions, {
    ...entries,
    update: [itsWriter, { ...helpers, fields: ['doneByDt', 'status', 'statusComment'] }],
  }),
]

const helpAsked = { Yes1: 'From school', Yes2: 'From external counsellor', No: 'No' }

export const methods: Handlers = {
  getgdfDataOne: counsellor((context, _school, { recId, recType }) => {
    if (!mayHear(context, { recId, recType })) throw new Refused()
    return context.store
      .find(CheckIns, { feedbackForId: recId, recType }, { sort: { creationDate: -1 } })
      .map(each => ({
        dt: each.regDate,
        timeTaken: askersClock(context)(each.creationDate, 'h:mm a'),
        by: answeredBy(context, each),
        state: each.happyState,
        reason: each.happyDueTo,
        reasonDesc: each.happyReason,
        help: each.help && helpAsked[each.help],
      }))
  }),
}

export const publications: Publishers = {
  gdfhappyhelp: counsellor(() => [records(HelpRequests)]),
  gdfhappyhelpOne: counsellor((_, { recId, recType }) => [
    records(HelpNotes, { recId, recType }),
    records(HelpActions, { recId, recType }),
  ]),
}
