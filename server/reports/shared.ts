import type { Teacher } from '../../contract/people/employee.ts'
import type { Student, studentClsSchema } from '../../contract/people/student.ts'
import { compare } from '../../contract/query.ts'
import { type Classyear, className, hasLeft } from '../../contract/setup/classyear.ts'
import { type Column, table, unbroken } from '../core/markup.ts'
import type { Records } from '../core/store.ts'

/** What the reports have in common: their order, and how they name people and classes. */

/** As people count: class 2 comes before class 10. */
export const orderedBy = <T>(list: readonly T[], keyOf: (each: T) => string | undefined) =>
  list
    .map(each => ({ each, key: keyOf(each) ?? '' }))
    .sort((a, b) => compare(a.key, b.key))
    .map(({ each }) => each)

export const active = <T extends { status?: boolean }>(list: T[]) => list.filter(each => each.status)
export const present = <T extends Parameters<typeof hasLeft>[0]>(places: T[] = []) =>
  places.filter(place => !hasLeft(place))

export const studentsIn = (store: Records) => orderedBy(store.find('Student'), each => each.studentID)
export const employeesIn = (store: Records) => orderedBy(store.find('Teacher'), each => each.teacherID)

/** The latest year first, and in it the main classes before the groups. */
export const classesIn = (store: Records) =>
  orderedBy(store.find('Classyear'), of => `${of.typeOfClass === 'Main' ? '' : of.typeOfClass} ${className(of)}`).sort(
    (a, b) => compare(b.year ?? '', a.year ?? ''),
  )

export const withYear = (of: Classyear) => `${className(of)} (${of.year})`

/** The names of a student's main classes, bus routes and other groups. */
export function placesOf({ currClasses = [] }: Student) {
  const named = (fits: (place: studentClsSchema) => boolean) => currClasses.filter(fits).flatMap(each => each.cls ?? [])
  return {
    main: named(({ type }) => type === 'Main'),
    routes: named(({ type }) => type === 'BusRoute'),
    groups: named(({ type }) => type !== 'Main' && type !== 'BusRoute'),
  }
}

const rowsInAPart = 250

/** A table that may name every student. In parts, a page can draw it without holding still for seconds. */
export const longTable = <Row>(rows: Row[], columns: Column<Row>[], empty?: string) =>
  Array.from({ length: Math.ceil(rows.length / rowsInAPart) || 1 }, (_, part) =>
    table(rows.slice(part * rowsInAPart, (part + 1) * rowsInAPart), columns, empty),
  )

export const serial: Column<unknown> = ['S.No', (_, index) => index + 1]

export const studentColumns: Column<Student>[] = [
  ['Student Id', each => each.studentID],
  ['Student Name', each => each.studentName],
  ['Class', each => unbroken(placesOf(each).main.join(', '))],
]

export const employeeColumns: Column<Teacher>[] = [
  ['Employee Id', each => each.teacherID],
  ['Employee Name', each => each.teacherName],
  ['Designation', each => each.designation],
]

export const classColumns: Column<Classyear>[] = [
  ['Class/Group', of => unbroken(className(of))],
  ['Year', of => of.year],
  ['Type', of => of.typeOfClass],
]
