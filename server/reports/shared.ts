import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { namesOf, runningFirst, withYear } from '../../contract/classes/years.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { Student, studentClsSchema } from '../../contract/people/student.ts'
import { compare } from '../../contract/query.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { type Column, unbroken } from '../core/outgoing/markup.ts'
import type { Records } from '../core/records/records.ts'

/** What the reports have in common: their order, and how they name people and classes. */

/** As people count: class 2 comes before class 10. */
export const orderedBy = <T>(list: readonly T[], keyOf: (each: T) => string | undefined) =>
  list
    .map(each => ({ each, key: keyOf(each) ?? '' }))
    .sort((a, b) => compare(a.key, b.key))
    .map(({ each }) => each)

export const active = <T extends { status?: boolean }>(list: T[]) => list.filter(each => each.status)

export const studentsIn = (store: Records) => orderedBy(store.find(Students), each => each.studentID)
export const employeesIn = (store: Records) => orderedBy(store.find(Employees), each => each.teacherID)

/** The running year first, then the latest; and in each the main classes before the groups. */
export function classesIn(store: Records) {
  const kindAndName = (aClass: Classyear) =>
    `${aClass.typeOfClass === 'Main' ? '' : aClass.typeOfClass} ${className(aClass)}`
  const all = orderedBy(store.find(Classes), kindAndName).sort((a, b) => compare(b.year ?? '', a.year ?? ''))
  return runningFirst(all, store.get(Schools, all[0]?.schoolID)?.currYear)
}

export const titleOf = (aClass: Classyear) => `${className(aClass)} (${aClass.year})`

const isMain = ({ type }: studentClsSchema) => type === 'Main'

/** The names of a student's main classes, bus routes and other groups: with their years where two overlap `among` these. */
export function classNamesOf({ currClasses = [] }: Student, among: readonly { year?: string }[] = currClasses) {
  const named = (fits: (membership: studentClsSchema) => boolean) =>
    currClasses.filter(fits).map(each => withYear(each.cls ?? '', each, among))
  return {
    main: named(isMain),
    routes: named(({ type }) => type === 'BusRoute'),
    groups: named(({ type }) => type !== 'Main' && type !== 'BusRoute'),
  }
}

/** The years that have active classes. */
export const yearsIn = (store: Records) =>
  [...new Set(store.find(Classes, { status: true }).map(aClass => aClass.year))].map(year => ({ year }))

export const serial: Column<unknown> = ['S.No', (_, index) => index + 1]

export function studentColumns(store: Records): Column<Student>[] {
  const years = yearsIn(store)
  return [
    ['Student Id', each => each.studentID],
    ['Student Name', each => each.studentName],
    ['Class', ({ currClasses }) => unbroken(namesOf(currClasses?.filter(isMain), years).join(', '))],
  ]
}

export const employeeColumns: Column<Teacher>[] = [
  ['Employee Id', each => each.teacherID],
  ['Employee Name', each => each.teacherName],
  ['Designation', each => each.designation],
]

export const classColumns: Column<Classyear>[] = [
  ['Class/Group', aClass => unbroken(className(aClass))],
  ['Year', aClass => aClass.year],
  ['Type', aClass => aClass.typeOfClass],
]
