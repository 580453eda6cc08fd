/*
 * Builds five summaries of the school as markup, each assembled from headings, facts and tables. A
 * request passes `managers` first; the report then reads its list from the records, narrows it to
 * those who count, and hands the rows with their columns to `table`. The ordering, naming and
 * shared columns come from the shared module, so lists arrive sorted and the filters here keep
 * that order. Being active and being here are kept apart: the first looks at the status alone, the
 * second asks `isHere`.
 */
import type { Classyear } from '../../contract/classes/classyear.ts'
import { roleIn } from '../../contract/classes/names.ts'
import { isAwaited, remainingIn, servingIn } from '../../contract/classes/stays.ts'
import { fromWhen } from '../../contract/classes/years.ts'
import { contactsOf } from '../../contract/people/contacts.ts'
import { genderOf } from '../../contract/people/gender.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import type { Student } from '../../contract/people/student.ts'
import { groupBy } from '../../contract/sums.ts'
import { activity, yesOrNo } from '../../contract/words.ts'
import { isAway, isHere } from '../classes/members/stays.ts'
import { type Column, facts, heading, lines, markupOf, subheading, table } from '../core/outgoing/markup.ts'
import { type Handlers, managers } from '../core/rights/access.ts'
import { needsFor } from '../health/needs.ts'
import {
  active,
  classColumns,
  classesIn,
  classNamesOf,
  employeeColumns,
  employeesIn,
  orderedBy,
  serial,
  studentColumns,
  studentsIn,
  titleOf,
  yearsIn,
} from './shared.ts'

/**
 * The last three figures add up to the first, because each is taken as a difference from the one
 * before. With 50 on record, 45 of them with a status and 43 here, it gives 43 active, 2 still to
 * come and 5 inactive.
 */
const byStatus = (all: Parameters<typeof isHere>[0][]) =>
  [
    ['On record', all.length],
    ['Active', all.filter(isHere).length],
    ['Still to come', active(all).length - all.filter(isHere).length],
    ['Inactive', all.length - active(all).length],
  ] as const

/** How many women and men, or girls and boys, there are in each group. */
function headcount<T extends { gender?: string }>(title: string, people: T[], groupOf: (each: T) => string) {
  // Makes a column that applies one test twice: to the members of a row, and to all the people for
  // the foot. The foot is thus counted afresh and not summed from the rows.
  const counted = (label: string, counts: (each: T) => boolean): Column<[string, T[]]> => [
    label,
    ([, members]) => members.filter(counts).length,
    { foot: people.filter(counts).length },
  ]
  // Each row is a pair of group name and members. Sorting by name through `orderedBy` puts class 2
  // before class 10. Somebody for whom `genderOf` finds nothing counts under Others, so a missing
  // gender still shows up in a column.
  return table(
    orderedBy([...groupBy(people, groupOf)], ([name]) => name),
    [
      [title, ([name]) => name, { foot: 'Total' }],
      counted('Female', each => genderOf(each) === 'female'),
      counted('Male', each => genderOf(each) === 'male'),
      counted('Others', each => (genderOf(each) ?? 'other') === 'other'),
      counted('Total', () => true),
    ],
  )
}

/**
 * Shows only the first contact. A missing name or number is left out, so it leaves no blank line
 * in the cell.
 */
const contact: Column<Student> = [
  'Contact',
  student => {
    const [first] = contactsOf(student)
    return lines([first?.name, first?.mobileNo].filter(Boolean))
  },
]

/**
 * The two lists at the end filter by `active` and not by `isHere`, so a student who is still to
 * come appears in them too. In `splStdsumm` the needs are worked out once for each student and
 * carried on the row, since both the filter and two columns read them.
 */
export const methods: Handlers = {
  empsumm: managers(({ store }) => {
    const all = employeesIn(store)
    const here = all.filter(isHere)
    // Maps the `_id` of a post, which is matched with an employee's `_id` below, to all the posts
    // held in active classes. Somebody who serves in two classes has two entries here but remains
    // one row in the report.
    const posts = groupBy(
      active(classesIn(store)).flatMap(aClass => servingIn(aClass).map(post => ({ of: aClass, post }))),
      ({ post }) => post._id,
    )
    // Gives one line for each post, the class title and then the role, as in "title: role".
    // Without a role the title stands alone, with no colon after it.
    const postsOf = (id: string) =>
      lines((posts.get(id) ?? []).map(({ of, post }) => [titleOf(of), roleIn(of, post)].filter(Boolean).join(': ')))
    // This and the next list split `here` by the same test, so together they make up the active
    // employees, with nobody in both.
    const allocated = here.filter(each => posts.has(each._id))
    const others = here.filter(each => !posts.has(each._id))
    return markupOf(
      heading('Employee Summary'),
      facts([...byStatus(all), ['Allocated to a class or group', allocated.length], ['Not allocated', others.length]]),
      subheading('Active employees by category'),
      headcount('Category', here, each => each.otherRole || 'Not given'),
      subheading('Allocation to classes and groups'),
      table(allocated, [...employeeColumns, ['Classes/Groups', each => postsOf(each._id)]], 'Nobody is allocated.'),
      subheading('Not allocated'),
      table(others, employeeColumns, 'Everybody is allocated.'),
    )
  }),

  clssumm: managers(({ store }, { all }) => {
    // Inactive classes come in only when the request asks for `all`; the heading below says which
    // of the two was taken.
    const classes = all ? classesIn(store) : active(classesIn(store))
    // Those who remain in the class but are away for now. `students` leaves out exactly these, so
    // the two columns never count the same entry twice.
    const toCome = (aClass: Classyear) => remainingIn(aClass, aClass.studentList).filter(isAway)
    // Who changes classes on Monday is still in the one before.
    const students = (aClass: Classyear) =>
      remainingIn(aClass, aClass.studentList).flatMap(each => (isAway(each) ? [] : each._id))
    // Teachers who are still awaited are not counted, and since `leaders` starts from this list,
    // they are not named as class teacher either.
    const staff = (aClass: Classyear) =>
      remainingIn(aClass, aClass.classTeacher).filter(each => !isAwaited(aClass, each))
    const leaders = (aClass: Classyear) => staff(aClass).filter(each => each.headTeacher === 'Class-Teacher')
    // Students are counted by distinct id within a type, so one who is in two groups of the same
    // type counts once. One who is in a main class and on a bus route counts in both rows, which
    // is why this column has no total at its foot.
    return markupOf(
      heading(`Class/Group Summary (${all ? 'All' : 'Active'})`),
      table(
        [...groupBy(classes, aClass => aClass.typeOfClass ?? 'Not given')],
        [
          ['Type', ([type]) => type, { foot: 'Total' }],
          ['Classes/Groups', ([, own]) => own.length, { foot: classes.length }],
          ['Students', ([, own]) => new Set(own.flatMap(students)).size],
        ],
      ),
      subheading('Classes and groups'),
      table(classes, [
        ...classColumns,
        ['Description', aClass => aClass.classDescription],
        ['Status', each => activity(each.status)],
        ['Seats', aClass => aClass.maxSeats],
        ['Students', aClass => students(aClass).length],
        ['Still to come', aClass => toCome(aClass).length || ''],
        ['Teachers', aClass => staff(aClass).length],
        ['Class Teacher', aClass => lines(leaders(aClass).map(each => each.teacherName))],
      ]),
    )
  }),

  stdsumm: managers(({ store, school }) => {
    const all = studentsIn(store)
    const here = all.filter(isHere)
    // The years of all active classes, not only the student's own, decide where a group or route
    // is shown with its year, so the same rule holds for each row.
    const years = yearsIn(store)
    const { currYear } = school()
    // Looks only at memberships of the school's current year, and passes over those for which
    // `fromWhen` has something to say about their start. The empty string for no class is falsy,
    // which lets the function serve as the test for being allocated as well as the sorting key.
    const classOf = ({ currClasses }: Student) =>
      mainAmong(currClasses?.filter(each => each.year === currYear && !fromWhen(each.from)))?.cls ?? ''
    // Sorted by class. The sort is stable, so within a class the students stay in the order of
    // their ids that `studentsIn` gave them.
    const allocated = orderedBy(here.filter(classOf), classOf)
    const others = here.filter(each => !classOf(each))
    const further: Column<Student>[] = [
      ['Groups', each => classNamesOf(each, years).groups.join(', ')],
      ['Bus Route', each => classNamesOf(each, years).routes.join(', ')],
    ]
    // The row "Not allocated" in the headcount has the same total as the fact of that name, as
    // both rest on `classOf`.
    return markupOf(
      heading('Student Summary'),
      facts([...byStatus(all), ['Allocated to a class', allocated.length], ['Not allocated', others.length]]),
      subheading('Active students by class'),
      headcount('Class', here, each => classOf(each) || 'Not allocated'),
      subheading('Not allocated'),
      table(others, [...studentColumns(store), ...further], 'Every active student is in a class.'),
      subheading('Class allocation'),
      table(allocated, [...studentColumns(store), ...further], 'Nobody is allocated.'),
    )
  }),

  splStdsumm: managers(context =>
    markupOf(
      heading('Specially abled Students and Allergies'),
      table(
        active(studentsIn(context.store))
          .map(each => ({ ...each, needs: needsFor(context, each) }))
          .filter(each => each.needs.any),
        [
          serial,
          ...studentColumns(context.store),
          ['Special Needs', each => yesOrNo(each.needs.any)],
          ['Allergy/Description', each => each.needs.details],
          ['Blood Group', each => each.bg],
          contact,
        ],
        'No student has special needs or an allergy on record.',
      ),
    ),
  ),

  stdParentSameSumm: managers(({ store }) =>
    markupOf(
      heading('Students with a Parent working in the School'),
      table(
        active(studentsIn(store)).filter(each => each.parentIsEmployee),
        [
          serial,
          ...studentColumns(store),
          [
            'Parents',
            ({ contact = [] }) => lines(contact.map(each => [each.name, each.occu].filter(Boolean).join(', '))),
          ],
          ['Details', each => each.parentIsEmployeeDetails],
        ],
        'No student has a parent on record who works here.',
      ),
    ),
  ),
}
