import {
  type Application,
  admissionYear,
  beginning,
  type NewApplication,
} from '../../contract/admissions/application.ts'
import { Applications } from '../../contract/admissions/kinds.ts'
import { office } from '../../contract/admissions/roles.ts'
import { dayAt, isWithin } from '../../contract/days.ts'
import { SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { takesApplications } from '../../contract/setup/switches.ts'
import { newId, type Records } from '../core/records/records.ts'
import { anyone, assertPeriod, type Context, type Handlers, only, wrong } from '../core/rights/access.ts'
import { joinedBy } from '../core/signIn/devices.ts'
import { attemptFrom, countGuess } from '../core/signIn/limits.ts'
import { hashPassword, saltOf } from '../core/signIn/passwords.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { checkApplying, optionsOf } from './rules.ts'

export function isOpen(store: Records, schoolId: string) {
  const options = optionsOf(store, schoolId)
  return !!options?.optSchoolAdmissions && takesApplications(options) && !store.get(Schools, schoolId)?.blocked
}

export function assertOpen(store: Records, schoolId: string) {
  if (!isOpen(store, schoolId)) throw wrong('Admissions are closed.')
}

type Answers = Omit<NewApplication, 'formPass' | 'applicationID' | 'applicationStatus'> &
  Pick<Application, 'formPass' | 'devices'>

/** A new draft, under a number that no other application has. */
export function addDraft(store: Records, answers: Answers, createdAT = new Date(), chance = Math.random): Application {
  const { _id: schoolId, currYear = '' } = store.need(Schools, answers.schoolId)
  const begun = beginning(schoolId, currYear, answers, chance, dayAt(createdAT))
  if (store.first(Applications, { applicationID: begun.applicationID }))
    return addDraft(store, answers, createdAT, chance)
  const admitYear = optionsOf(store, schoolId)?.admitYear
  return store.put(Applications, { ...answers, ...begun, admitYear, _id: newId(), createdAT })
}

export const hasAddress = (of: Application, address: string) =>
  of.contactEmail?.toLowerCase() === address.trim().toLowerCase()

const earliestFirst = (store: Records, schoolId: string) =>
  store.find(Applications, { schoolId }, { sort: { createdAT: 1 } })

/**
 * The salt for another application under a mail address. Anybody can make some up under a family's; as all share the salt of
 * the first, one hashing finds the family's own among however many.
 */
const sharedSalt = (store: Records, { schoolId, contactEmail = '' }: Answers) =>
  saltOf(earliestFirst(store, schoolId).find(each => hasAddress(each, contactEmail))?.formPass)

/** Salts are few but for applications that were moved to the address, and hashing is slow. */
const mostSalts = 20

/**
 * Those of the applications under one name that the password opens. Guesses are counted by the device at what is known there,
 * and by the network address at the rest. What somebody has made up under a family's address gets him no more guesses at the
 * family's: neither by his device, nor because he knows the password of his own.
 */
async function opened(
  { device = '', address }: Context['connection'],
  name: string,
  named: Application[],
  word: string,
) {
  const counted: (() => void)[] = []
  const count = (from: string) =>
    counted.push(
      countGuess(`open the application of ${name} from ${from}`, 10),
      countGuess(`open an application from ${from}`, 50),
    )
  const known = named.filter(each => each.devices?.includes(device))
  let tried = named
  if (known.length) count(device)
  if (!known.length || known.length < named.length)
    try {
      count(address)
    } catch (error) {
      if (!known.length) throw error
      tried = known
    }
  // An unknown name takes as long as a wrong password.
  const salts = new Set(tried.length ? tried.map(each => saltOf(each.formPass)) : [undefined])
  const hashes = await Promise.all([...salts].slice(0, mostSalts).map(salt => hashPassword(word, salt)))
  const found = tried.filter(each => hashes.includes(each.formPass ?? ''))
  if (found.length && found.length === tried.length) for (const forget of counted) forget()
  return found
}

type Claim = Record<'accessCode' | 'appid' | 'email' | 'schoolId', string>

/** What the wire carries for a number and for an address that weren't typed. */
const untyped = ['', 'AAAAAA', '9999999']

async function retrieve({ everything, connection }: Context, { accessCode, appid, email, schoolId }: Claim) {
  const all = earliestFirst(everything, schoolId)
  const names = [appid, email].map(name => name.trim().toUpperCase()).filter(name => !untyped.includes(name))
  const found = new Set<Application>()
  for (const name of names) {
    const named = all.filter(each => each.applicationID.toUpperCase() === name || hasAddress(each, name))
    // The form took the password without the blanks around it.
    for (const each of await opened(connection, `${schoolId} ${name}`, named, accessCode.trim())) found.add(each)
  }
  return all.filter(each => found.has(each)).reverse()
}

export const methods: Handlers = {
  chkAdmOpt: anyone(({ everything }, schoolId) => {
    if (!isOpen(everything, schoolId)) return { open: false }
    const { admitEnd, aboutSchool, admitTerms, admitTermsEligibility } = optionsOf(everything, schoolId)!
    return { open: true, admitEnd, aboutSchool, admitTerms, admitTermsEligibility }
  }),

  stage1Insert: anyone.prepared(async (context, answers) => {
    assertOpen(context.everything, answers.schoolId)
    if (!answers.agreetnc) throw wrong('Please agree to the terms and conditions.')
    checkApplying(context, answers)
    attemptFrom(context.connection.address, 'application')
    const formPass = await hashPassword(answers.formPass, sharedSalt(context.everything, answers))
    return ({ everything }) => {
      const devices = joinedBy(context.connection.device)
      const { applicationID, _id, contactEmail } = addDraft(everything, { ...answers, formPass, devices })
      return { appid: applicationID, id: _id, email: contactEmail }
    }
  }),

  accessCodeAdm: anyone.prepared(async (context, claim) => {
    const found = await retrieve(context, claim)
    const data = found.map(of => ({
      _id: of._id,
      aId: of.applicationID,
      adata: of.createdAT,
      status: of.applicationStatus,
    }))
    return ({ everything, connection }) => {
      for (const { _id } of found) {
        const devices = joinedBy(connection.device, everything.get(Applications, _id)?.devices)
        if (devices) everything.withoutRules.update(Applications, _id, { set: { devices } })
      }
      return { open: data.length ? ('yes' as const) : ('no' as const), data }
    }
  }),

  getAdmissionData: only(office)(({ store }, { schoolId, startDate, endDate, year }) => {
    assertPeriod(startDate, endDate)
    const wanted = year.trim()
    return store
      .find(Applications, { schoolId }, { sort: { createdAT: -1 } })
      .filter(of => !wanted || admissionYear(of) === wanted)
      .filter(({ createdAT }) => !createdAT || isWithin(dayAt(createdAT), startDate || undefined, endDate || undefined))
  }),
}

export const publications: Publishers = {
  schoolAdmitOpts: anyone((_, schoolId) => [records(SchoolOptions, { schoolId }, { open: true })]),
  admissionStuentRecord: only(office)((_, schoolId) => [records(Applications, { schoolId })]),
  admissionStuentRecordOne: anyone((_, _school, _id) => [records(Applications, { _id }, { open: true })]),
}
