/*
 * Audits the active employees, classes and students for data that is missing. Three tables of
 * needs say, by the name shown in the report, how to tell whether a record has each thing. `audit`
 * applies such a table to the records: it counts what is missing, then lists the records to
 * complete with the names of what they lack.
 */
import type { Classyear } from '../../contract/classes/classyear.ts'
import { presentIn, servingIn, teacherOf } from '../../contract/classes/stays.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { numbersIn } from '../../contract/people/reach.ts'
import type { Student } from '../../contract/people/student.ts'
import { countBy } from '../../contract/sums.ts'
import { type Column, heading, markupOf, paragraph, subheading, table } from '../core/outgoing/markup.ts'
import { type Handlers, managers } from '../core/rights/access.ts'
import {
  active,
  classColumns,
  classesIn,
  classNamesOf,
  employeeColumns,
  employeesIn,
  studentColumns,
  studentsIn,
} from './shared.ts'

/** What a record ought to hold, and whether it does. */
type Needs<T> = Record<string, (record: T) => unknown>

/**
 * A need is met by any truthy result. That is why lists are asked for their length: an empty array
 * would itself count as present.
 */
const ofEmployee: Needs<Teacher> = {
  Gender: each => each.gender,
  'Date of Birth': each => each.dob,
  Designation: each => each.designation,
  // The name in the report differs from the field: what it calls Category is `otherRole`.
  Category: each => each.otherRole,
  'Mobile No': each => numbersIn(each.mobileNo).length,
  'Mail Id': each => each.mailID,
  Address: each => each.address,
  // Either of the two fields is enough.
  Qualification: each => each.grad || each.hgrad,
  Photo: each => each.picture_url?.src,
}

/**
 * Only the first contact is looked at, so a number held by the second one alone still counts as
 * missing.
 */
const ofStudent: Needs<Student> = {
  Name: each => each.studentName,
  // Groups and bus routes don't count as a class, so a student who is only in those is listed.
  Class: each => classNamesOf(each).main.length,
  Gender: each => each.gender,
  'Date of Birth': each => each.dob,
  'Blood Group': each => each.bg,
  Address: each => each.address,
  'Contact Name': each => each.contact?.[0]?.name,
  'Contact Mobile No': each => numbersIn(each.contact?.[0]?.mobileNo).length,
}

/**
 * Limits a need to main classes by letting every other type pass. A chess group without terms is
 * complete, a main class without them is not.
 */
const ifMain = (need: (of: Classyear) => unknown) => (aClass: Classyear) =>
  aClass.typeOfClass !== 'Main' || need(aClass)

/**
 * `every` holds for an empty list, so a class without students lacks Students but not Roll Numbers
 * as well, and one without subjects doesn't lack Subject Teachers.
 */
const ofClass: Needs<Classyear> = {
  Type: aClass => aClass.typeOfClass,
  Description: aClass => aClass.classDescription,
  Students: aClass => presentIn(aClass).length,
  // A class in which no staff serve still passes if it has a bus driver.
  Staff: aClass => servingIn(aClass).length || aClass.busDriver?.length,
  'Class Teacher': ifMain(aClass => servingIn(aClass).some(each => each.headTeacher === 'Class-Teacher')),
  'Roll Numbers': ifMain(aClass => presentIn(aClass).every(each => each.rollNo)),
  Subjects: ifMain(aClass => aClass.subList?.length),
  'Subject Teachers': aClass => (aClass.subList ?? []).every(each => teacherOf(aClass, each)),
  Terms: ifMain(aClass => aClass.termList?.length),
  'Bus Stops': aClass => aClass.typeOfClass !== 'BusRoute' || aClass.busStop?.length,
}

function audit<T>(title: string, records: T[], naming: Column<T>[], needs: Needs<T>) {
  // Gives the names in the order of the table of needs, so the last column reads the same way for
  // all records.
  const missingIn = (record: T) => Object.keys(needs).filter(name => !needs[name]!(record))
  const lacking = records.filter(record => missingIn(record).length)
  // Counts by name, not by record: one that lacks three things is a single record in the sentence
  // below, but adds one to three rows of the table.
  const counts = countBy(lacking.flatMap(missingIn), name => name, Object.keys(needs))
  // When nothing is missing, the second table and its heading are left out.
  return markupOf(
    heading(title),
    paragraph(`Data is missing in ${lacking.length} of ${records.length} active records.`),
    table(
      [...counts],
      [
        ['Checked', ([name]) => name],
        ['Missing in', ([, count]) => count],
      ],
    ),
    lacking.length > 0 && [
      subheading('Records to complete'),
      table(lacking, [...naming, ['Missing', record => missingIn(record).join(', ')]]),
    ],
  )
}

export const methods: Handlers = {
  empstatus: managers(({ store }) => audit('Employee Data', active(employeesIn(store)), employeeColumns, ofEmployee)),
  clsstatus: managers(({ store }) => audit('Class/Group Data', active(classesIn(store)), classColumns, ofClass)),
  stdstatus: managers(({ store }) =>
    audit('Student Data', active(studentsIn(store)), studentColumns(store), ofStudent),
  ),
}
