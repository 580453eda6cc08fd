import { management } from '../../../contract/access.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { leadsClass } from '../../../contract/classes/stays.ts'
import { ownEmployee } from '../person/own.ts'
import { allowed } from '../person/session.ts'

/** Whether whoever is signed in is in charge of a class. */
export const leads = (aClass: Classyear | undefined) =>
  allowed(management) || (!!aClass && leadsClass(aClass, ownEmployee()))
