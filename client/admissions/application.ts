/*
 * Helpers for the admission screens: they look up a school's options, decide which form fields it
 * asks for, move an application to another step and send mail about it. Lookups read the client's
 * caches, while changes and mail go to the server through call.
 */
import type { Application, ApplicationField } from '../../contract/admissions/application.ts'
import { type MailName, mailOf } from '../../contract/admissions/mails.ts'
import { pairsOf, type StepName } from '../../contract/admissions/stages.ts'
import type { Methods } from '../../contract/index.ts'
import type { SchoolOpt as Options } from '../../contract/setup/switches.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { user } from '../core/person/session.ts'
import { School, SchoolOpt } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'

/**
 * Gives nothing until the options of that school are in the cache, so callers have to handle their
 * absence.
 */
export const optionsOf = (schoolId: string | undefined) => SchoolOpt.findOne({ schoolId })

/** The number holds the name of a class, which may hold anything. */
export const addressOf = (applicationID: string, id: string) => linkTo('/admissionOne/:id/:nt', applicationID, id)

/**
 * A field that isn't named here is asked by every school. Fields may share a switch:
 * salaryDetailsOpt turns the incomes of both parents on or off together.
 */
const switchedBy: Partial<Record<ApplicationField, keyof Options>> = {
  religion: 'religionDetailsOpt',
  cast: 'religionDetailsOpt',
  fatherAnnualIncome: 'salaryDetailsOpt',
  motherAnnualIncome: 'salaryDetailsOpt',
  hostelCheck: 'hostelDetailsOpt',
}

/**
 * While the options are unknown a switched field counts as not asked: religion gives false,
 * whereas a field without a switch gives true.
 */
function isAsked(field: ApplicationField, options: Options | undefined) {
  const by = switchedBy[field]
  return !by || !!options?.[by]
}

/** Of the fields under each title those that the school asks, and no title without any. */
export const asked = <F extends ApplicationField>(
  options: Options | undefined,
  titled: Record<string, readonly F[] | false | undefined>,
) =>
  Object.fromEntries(
    Object.entries(titled).flatMap(([title, fields]) => {
      // A group given as false or undefined becomes an empty list, so a caller can drop a whole
      // title with a condition.
      const left = fields ? fields.filter(field => isAsked(field, options)) : []
      return left.length ? [[title, left] as const] : []
    }),
  )

export function sendStep(
  { applicationID, _id }: Application,
  step: StepName,
  reason?: string,
  also: Parameters<Methods['updateStageStatus']>[8] = {},
) {
  // pairsOf gives one flat list: the first two items are the main field and value, and up to four
  // more fill the next positions of the call. Positions that a step doesn't use go out as
  // undefined, which keeps the last argument in ninth place, the index 8 of the type above.
  const [field, value, ...more] = pairsOf(step, reason, user.value?.username)
  return call('updateStageStatus', applicationID, _id, field, value, more[0], more[1], more[2], more[3], also)
}

/**
 * An empty name stands in when the school isn't in the cache.
 */
export const schoolOf = (of: Application) => School.findOne(of.schoolId)?.schoolName ?? ''

export async function sendMail(of: Application, mail: MailName) {
  // Checked before the call, so nothing is sent. As the function is async, the caller gets this as
  // a rejected promise.
  if (!of.contactEmail) throw new Error('The application has no contact e-mail.')
  await call('sendIntMail', mailOf(mail, of, schoolOf(of)))
}
