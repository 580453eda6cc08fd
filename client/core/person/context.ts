import type { RoleClass, UsrRole } from '../../../contract/accounts/user.ts'
import { actingLine } from '../../../contract/messages/audiences.ts'
import type { State } from './state.ts'

/**
 * In which role a person acts, and about whom: the state keys that a pressed class, child, employee or bus route sets
 * before the next screen opens. Every strip, panel and list asks here, so that a choice means the same wherever it is
 * made.
 */
type Context = Partial<State>

export type Acting = 'Teacher' | 'Student' | 'Parent'

/** As whom a person opens the classes and pages of a student. */
export const actingFor = (role: UsrRole | undefined): Acting => (role?.student ? 'Student' : 'Parent')

/** What holds at home, where nothing is chosen yet. Who has no such role keeps the one from before. */
export function atHome(role: UsrRole | undefined): Context {
  if (!role) return {}
  const base = baseRole(role)
  return {
    ...(base && { role: base, crole: base }),
    ...(role.student && { student: `${role.schoolId}-${role.studentId}` }),
    ...(role.employee && { employee: `${role.schoolId}-${role.employeeId}` }),
  }
}

function baseRole({ admin, student, parent, teacher, employee }: UsrRole) {
  if (admin) return 'SchoolAdmin'
  if (student) return 'Student'
  if (parent) return 'Parent'
  return teacher || employee ? 'Teacher' : undefined
}

/** A class or group, as one who serves it or for the student who is in it. */
export const inClass = (of: RoleClass & { studentId?: string; studentName?: string }, acting: Acting): Context => ({
  role: acting,
  crole: acting,
  rolep: actingLine(acting, of),
  class: of.id,
  rolec: of.id,
  ...(acting !== 'Teacher' && { student: of.studentId }),
})

export const aboutStudent = (id: string, acting: Acting): Context => ({
  role: acting,
  student: id,
})

export const aboutEmployee = (id: string | undefined): Context => ({
  role: 'Teacher',
  employee: id,
})

export const onBus = (route: string, role: UsrRole | undefined): Context => ({
  role: role?.parent ? 'Parent' : 'Student',
  class: route,
  rolec: route,
})
