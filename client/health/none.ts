import { isOwnStudent, management } from '../../contract/access.ts'
import { allowed, usrRole } from '../core/person/session.ts'

/** A family gets only what the school has released, and so can't be told that there is nothing. */
export const noneOf = (what: 'records' | 'events' | 'tests', studentId: string) =>
  isOwnStudent(usrRole.value, studentId) && !allowed(management)
    ? `The school has released no medical ${what}.`
    : `There are no medical ${what}.`
