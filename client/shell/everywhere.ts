import { SklWeb } from '../core/caches.ts'
import type { Place } from '../core/router.ts'
import { allowed, school, user } from '../core/session.ts'
import { state } from '../core/state.ts'
import { putHead, wear } from './pageHead.ts'

/** Whoever is kept out can still leave, and somebody else sign in. */
const free = /^\/(logout|blocked|sign-in.*)$/

/** Where a person has to go from any address: to the page of a blocked school, or to choose a new password. */
export function everywhere({ path }: Place): string | undefined {
  const here = path.toLowerCase().replace(/\/$/, '')
  const record = school()
  putHead(record)
  wear(SklWeb.findOne({ sklID: state.sklweb }))
  if (free.test(here) || allowed([])) return undefined
  if (record?.blocked) return '/blocked'
  if (user.value?.profile?.resetpwd && here !== '/change-password') return '/change-password'
  return undefined
}
