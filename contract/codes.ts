import * as v from 'valibot'
import { required, text } from './fields.ts'
import { isSameId } from './ids.ts'

/** What a master is known by, for good: upper case, without blanks, and no other's in its list. */
export const code = (label = 'Code') =>
  v.pipe(required(text(label, { max: 60, like: /^\S+$/, message: 'cannot have spaces' })), v.toUpperCase())

export const codeFixed = 'Code cannot be changed'

/** Why a new master can't have the code that was typed. */
export function newCodeProblem(typed: string, taken: readonly string[]) {
  const wanted = typed.trim().toUpperCase()
  if (!wanted) return 'Code is mandatory'
  if (taken.some(code => isSameId(code, wanted))) return 'Code already exists!'
  if (/\s/.test(wanted)) return 'Code cannot have spaces!'
}
