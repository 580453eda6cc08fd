import type { Address } from '../core/navigation/route.ts'
import { allowed, newcomer, school, user } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { SklWeb } from '../core/service/caches.ts'
import { applySchoolColour, putHead } from './pageHead.ts'

/** Whoever is kept out can still leave, and somebody else sign in. */
const free = /^\/(logout|blocked|sign-in.*)$/

/** All that there is for people whom no school knows yet, besides what everybody may open. */
const beforeSchool = /^\/(noprofile|askaccess|change-password)$/

/**
 * Where a person has to go from any address: to the page of a blocked school, to choose a new password, or to ask a
 * school for access.
 */
export function everywhere({ path, route }: Address): string | undefined {
  const here = path.toLowerCase().replace(/\/$/, '')
  const record = school()
  putHead(record)
  applySchoolColour(SklWeb.findOne({ sklID: state.school }))
  if (free.test(here)) return undefined
  const isOperator = allowed([])
  if (record?.blocked && !isOperator) return '/blocked'
  if (user.value?.profile?.resetpwd && here !== '/change-password') return '/change-password'
  if (newcomer.value && !isOperator && route?.who !== 'anyone' && !beforeSchool.test(here)) return '/noprofile'
  return undefined
}
