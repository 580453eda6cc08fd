import { Classes } from '../../contract/classes/kinds.ts'
import { hasLeft, wasThereOn } from '../../contract/classes/stays.ts'
import type { AnyDay } from '../../contract/days.ts'
import { carers } from '../../contract/health/roles.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, granted, sharedClassesOf, wrong } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'

/** A student's line in the list of a class. Of one who has left, the class records only the days before. */
export function lineOf(store: Records, classId: string, studentId: string, day: AnyDay) {
  const line = store.get(Classes, classId)?.studentList?.find(each => each._id === studentId)
  if (!line || (hasLeft(line) && !wasThereOn(day, line))) throw wrong('This student is not in this class.')
  return line
}

/** The staff of the class that the student is in now. */
export const servesMainClass = (context: Context, studentId: string) =>
  sharedClassesOf(context, studentId).some(each => each.type === 'Main')

/** A student whose whole history the asker may ask for. Who got only a part of it would take that for all. */
export const patientOf = (context: Context, studentId: string) =>
  granted(
    (context.is(carers) || familyFinds(context, 'health', studentId) || servesMainClass(context, studentId)) &&
      context.store.get(Students, studentId),
  )
