import { isOwnStudent, superAdmin } from '../../../contract/access.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { mainAmong } from '../../../contract/people/mainClass.ts'
import { type FeatureName, isOn } from '../../../contract/setup/features.ts'
import { SchoolOptions, Schools } from '../../../contract/setup/kinds.ts'
import type { Records } from '../records/records.ts'
import { type Context, once } from './access.ts'
import { Refused } from './refusals.ts'

/** What the operator, the school and its classes have switched off is closed here as it is hidden there. */

export const switchesOf = (store: Records, schoolId: string) => ({
  options: store.first(SchoolOptions, { schoolId }),
  school: store.get(Schools, schoolId),
})
const switchesFor = once(({ store, school, schoolId, is, asker: { roles } }) =>
  // An operator who names no school, and the server by itself, are hindered by no school's switches.
  !schoolId && is(superAdmin) ? { roles } : { ...switchesOf(store, school()._id), roles },
)

export const ownClassOf = (store: Records, studentId: string | undefined) =>
  store.get(Classes, mainAmong(store.get(Students, studentId)?.currClasses)?.classId)

/** Whether a feature is there for the asker: in the school, or in this class. */
export const finds = (context: Context, name: FeatureName, classId?: string) =>
  isOn(name, { ...switchesFor(context), class: context.store.get(Classes, classId) })

export function assertOn(context: Context, name: FeatureName, classId?: string) {
  if (!finds(context, name, classId)) throw new Refused()
}

/** Whether the asker is this student or a parent, and finds the feature there. */
export const familyFinds = (context: Context, name: FeatureName, studentId: string | undefined) =>
  isOwnStudent(context.asker.role, studentId) &&
  isOn(name, {
    ...switchesFor(context),
    ownClass: ownClassOf(context.store, studentId),
    acting: context.asker.role?.student ? 'Student' : 'Parent',
  })
