import { carers } from '../../contract/health/roles.ts'
import { Students } from '../../contract/people/kinds.ts'
import { type Context, granted, sharedClassesOf } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'

/** The staff of the class that the student is in now. */
export const servesMainClass = (context: Context, studentId: string) =>
  sharedClassesOf(context, studentId).some(each => each.type === 'Main')

/** A student whose whole history the asker may ask for. Who got only a part of it would take that for all. */
export const patientOf = (context: Context, studentId: string) =>
  granted(
    (context.is(carers) || familyFinds(context, 'health', studentId) || servesMainClass(context, studentId)) &&
      context.store.get(Students, studentId),
  )
