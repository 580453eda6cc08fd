import type { RoleClass, RoleList } from '../../contract/accounts/user.ts'
import { personal } from '../core/person/state.ts'

/** A class that the person works with, or in which one of the person's students is. */
export type OwnClass = RoleClass & { studentId?: string }

/** The child whose pages were open last: whoever comes home from them finds that child there. */
export const lastChild = personal<string | undefined>(undefined)

/** The students whom a person stands for, each with the classes, groups and bus routes of that student. */
export const studentsOf = (lists: RoleList | undefined) =>
  (lists?.stdlist ?? []).map(student => ({
    ...student,
    classes: (lists?.classlist ?? []).filter(each => each.studentId === student.id),
  }))

export const withoutBuses = <T extends RoleClass>(classes: T[] = []) => classes.filter(each => each.type !== 'BusRoute')

/** The bus routes of a person's students and those that the person serves, each once. */
export const busesOf = (lists: RoleList | undefined) => [
  ...new Map(
    [...(lists?.classlist ?? []), ...(lists?.classtlist ?? [])]
      .filter(each => each.type === 'BusRoute')
      .map(each => [each.id, each]),
  ).values(),
]
