/*
 * Takes requests to a school's office from the first message to the answer. A request for access
 * either deals in access codes or is stored as 'in Progress', and it is completed once the roles
 * that were ticked have been given. The stored record carries the state: complete writes the
 * answer with who gave it and when, and both the limit on waiting requests and the handling of
 * later changes read those fields. The office is notified of news, and the publication shows an
 * administrator more than the asker's own requests.
 */
import { may, superAdmin } from '../../contract/access.ts'
import { Accounts, OfficeRequests } from '../../contract/accounts/kinds.ts'
import { accessProblem, requestsIn } from '../../contract/accounts/requests.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { kindOfRequest, type OfficeRequest, standingOf } from '../../contract/accounts/workflow.ts'
import { formatDay, today } from '../../contract/days.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { withId } from '../../contract/words.ts'
import { html, markupOf, paragraph, richText } from '../core/outgoing/markup.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import { codeWays } from '../core/outgoing/reach.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, refuseFor, signedIn, wrong } from '../core/rights/access.ts'
import { type Acting, created, writerOf } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { redeemCode, sendCode } from './accessCodes.ts'
import { openStudents, studentKeysOf } from './owners.ts'

/** Who raises a request, and when. */
export function raised(context: Context) {
  const { user, name } = writerOf(context)
  const [mail] = user.emails ?? []
  // Only the first address counts, and an unconfirmed one is marked so that the office doesn't
  // take it as proof of who is asking.
  const address = mail && (mail.verified ? mail.address : `${mail.address}, not confirmed`)
  // Whatever already serves as the name is left out, so an account known only by its username
  // doesn't show it twice.
  const contacts = [user.username, address].filter(each => each && each !== name)
  const lists = context.asker.role?.alist?.addInfo
  const children = lists?.parent ? `parent of ${lists.stdlist?.map(each => each.studentName).join(', ')}` : undefined
  return {
    ...created(context),
    rst: 'in Progress' as const,
    astr: markupOf(
      [`${name}${contacts.length ? ` (${contacts.join(', ')})` : ''}`, children].filter(Boolean).join(', '),
    ),
  }
}

/**
 * Gives the school or throws. A blocked school gets the same words as an unknown code.
 */
export function openSchool({ everything }: Context, code: string) {
  const school = everything.get(Schools, code)
  if (!school || school.blocked) throw wrong(`There is no school with the code ${code}.`)
  return school
}

/**
 * The number of unanswered requests one account may have at schools other than its own, and the
 * length of the free text in oreq.
 */
const most = { waiting: 5, letters: 50_000 }

/** Anybody can make an account and write to any school. What its office has to go through stays little. */
export function assertModest({ asker, everything }: Context, request: Partial<OfficeRequest>, isNew = true) {
  // Exempts the asker's own school and super administrators from both limits. An asker without a
  // role has no own school, so the limits hold wherever they write.
  if (asker.role?.schoolId === request.schoolID || may(asker.roles, superAdmin)) return
  if ((request.oreq?.length ?? 0) > most.letters) throw wrong('This request is too long. Please say it in fewer words.')
  // A changed request adds nothing to the number that wait, so only its length is checked.
  if (!isNew) return
  // Those at the own school are its own matter.
  const elsewhere = { schoolID: { $ne: asker.role?.schoolId }, creationId: asker.userId, rid: { $exists: false } }
  // A request without rid still waits, as complete sets that field. With four waiting a fifth goes
  // through; with five the next is refused.
  if (everything.count(OfficeRequests, elsewhere) >= most.waiting)
    throw wrong(`You have ${most.waiting} requests that wait for an answer. Please wait, or delete one of them.`)
}

/**
 * Continues a sentence that announce begins with the name of whoever asked, so it starts with a
 * verb.
 */
const newsOf = (request: OfficeRequest) =>
  request.wrkType === 'AccessReq' ? 'asks for access.' : `has sent a request: ${kindOfRequest(request)}`

/** Tells those who answer it. */
export function announce(store: Records, request: OfficeRequest, news = newsOf(request)) {
  const { _id: record, schoolID: schoolId, creationBy } = request
  const opens = { page: 'request', record } as const
  // Goes to the administrators of the school that the request is addressed to, which needn't be
  // the asker's own.
  notify(store, holdersOf(store, schoolId, ['admin']), { schoolId, text: `${creationBy} ${news}`, opens })
}

const subjectOf = (request: OfficeRequest) => request.rdesc || kindOfRequest(request)

/** What whoever asked is told of the answer. */
export const answerOf = (request: OfficeRequest) =>
  standingOf(request) === 'Not received'
    ? `Payment not received: ${subjectOf(request)}. ${request.wrkOj!.notReceived}`
    : `Your request has been answered: ${request.rst} (${subjectOf(request)})`

/**
 * The fields whose change counts as changed wording in keepAnswered. A change to others alone,
 * such as a contact number, neither touches the answer nor notifies the office.
 */
const words = ['rdesc', 'preq', 'treq', 'sreq', 'oreq'] as const

/** Whoever asked may change what was answered. The answer then keeps the words that it was about, and the office hears. */
export function keepAnswered({ everything: store }: Context, request: OfficeRequest, before: OfficeRequest) {
  // A missing field and an empty one count as the same, so saving a blank form field is no change.
  const changed = words.filter(field => (request[field] ?? '') !== (before[field] ?? ''))
  // Without rdt there has been no answer to keep. The empty object means that there is nothing
  // more to set.
  if (!before.rdt || !changed.length) return {}
  announce(store, request, `has changed a request that had been answered: ${subjectOf(request)}`)
  // Quotes only what was there before. If oreq goes from empty to "The younger one", it counts as
  // changed but leaves nothing to quote, and the note drops "It had said:".
  const replaced = changed.flatMap(field => before[field] || [])
  const since = `Answered before the request was changed on ${formatDay(today())}.${replaced.length ? ' It had said:' : ''}`
  const quoted = replaced.map(text => html`<blockquote>${richText(text)}</blockquote>`)
  // The former answer comes first and stays whole, so notes from repeated changes add up in order.
  return { rcom: markupOf([richText(before.rcom), paragraph(since), quoted]) }
}

/** What the office had said about it before stays. */
export const withAnswer = ({ rcom }: OfficeRequest, answer: string) => markupOf([richText(rcom), paragraph(answer)])

interface Completion {
  at?: Date
  /** Of a payment that hasn't come, why. */
  notReceived?: string
}

/** What was asked for has been done, or can't be. No earlier answer holds besides this one. */
export function complete(
  acting: Acting,
  request: OfficeRequest,
  answer: string,
  { at = new Date(), notReceived }: Completion = {},
) {
  const { user, name } = writerOf(acting)
  // These fields belong together: rid takes the request off the count in assertModest, and rdt
  // makes keepAnswered treat later edits as changes to something answered.
  acting.store.update(OfficeRequests, request._id, {
    set: {
      rst: 'Completed',
      rcom: withAnswer(request, answer),
      rid: user._id,
      rby: name,
      rdt: at,
      'wrkOj.notReceived': notReceived,
    },
  })
}

/** Whoever asked for access hears of it, by whatever road it was given, once it is all that was asked for. */
export function answerAccess(context: Context, role: UsrRole | undefined, before: UsrRole | undefined) {
  const { asker, everything: store } = context
  const peopleOf = (of: Partial<UsrRole> = {}) => [...studentKeysOf(of), ...(of.employee ? [of.employeeId] : [])]
  const known = peopleOf(before)
  // Goes on only if the new role reaches a child or employee that the old one didn't. From S1001
  // to S1001 and E110 it does; saving the same people again completes nothing.
  if (!asker.userId || !role || peopleOf(role).every(each => known.includes(each))) return
  const asked = { schoolID: role.schoolId, creationId: role.userId, wrkType: 'AccessReq' }
  for (const request of store.find(OfficeRequests, { ...asked, rst: { $ne: 'Completed' } })) {
    const { pchk, tchk, schk } = request
    // Each ticked box needs its role, and an unticked one asks for nothing. The whole new role is
    // looked at, so a parent role given earlier counts when the employee role follows.
    if ((!pchk || role.parent) && (!tchk || role.employee) && (!schk || role.student))
      complete({ asker, store }, request, 'You have access now.')
  }
}

/**
 * The school list asks for blocked not being true, so schools without that field are included, and
 * one without a name goes by its code.
 */
export const methods: Handlers = {
  schlList: signedIn(({ everything }) => ({
    schllist1: everything
      .find(Schools, { blocked: { $ne: true } }, { sort: { schoolName: 1 } })
      .map(({ _id, schoolName = _id }) => ({ value: _id, label: withId(schoolName, _id) })),
  })),

  codeWays: signedIn(({ everything, asker, isOwnStudent }) => {
    // Where an access has ended, the account may be that person's, who isn't to read the others' numbers.
    const ways = openStudents(everything, everything.need(Accounts, asker.userId)).flatMap(each =>
      isOwnStudent(each._id) ? codeWays(everything, each) : [],
    )
    // Children may share a contact. Keying by value offers each one once, in the place where it
    // first came up.
    return [...new Map(ways.map(way => [way.value, way])).values()]
  }),

  accessOne: signedIn((context, { _id, ...request }) => {
    // Checked before the three ways part, so neither codes nor requests work for an unknown or
    // blocked school.
    const school = openSchool(context, request.schoolID)
    refuseFor(accessProblem(request))
    // Both code ways return here, before the limits, and store no office request.
    if (request.optionType === 'opt2') return sendCode(context, request)
    if (request.optionType === 'opt1') return redeemCode(context, request)
    assertModest(context, request)
    // What raised gives comes after what was sent, so a status or asker description from the
    // caller is overwritten. The sent _id was taken out above and never reaches the record.
    context.everything.put(OfficeRequests, { ...request, ...raised(context), wrkType: 'AccessReq' })
    return `Your request is with ${school.schoolName}. You will see here what the school says.`
  }),
}

export const publications: Publishers = {
  wrkflw: signedIn(({ asker }, from, before, search) => {
    // Without from, even an administrator gets only the requests they made themselves.
    const all = !!from && may(asker.roles, ['admin'])
    const own = !all && { creationId: asker.userId }
    // The creator is spread last, so it narrows whatever the search asks for; for an administrator
    // it is false and adds nothing.
    return [records('WrkFlw', { ...requestsIn(from, before, search), ...own })]
  }),
}
