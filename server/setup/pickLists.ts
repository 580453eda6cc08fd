/*
 * Gives staff the lists from which they pick a school's records, words and categories. Lists of
 * records share one builder, which finds them, turns each into an entry, sorts by label and adds a
 * version, so that an unchanged list need not travel again. The smaller ones are read directly
 * from the school's record, its departments or its locations and are sent whole on each call.
 */
import { createHash } from 'node:crypto'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import type { Doc } from '../../contract/collections.ts'
import { Badges } from '../../contract/diary/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { compare, type Selector } from '../../contract/query.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Departments, Locations, Schools, Subjects } from '../../contract/setup/kinds.ts'
import { type PickEntry, pack } from '../../contract/setup/pickLists.ts'
import type { School } from '../../contract/setup/school.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import { withId } from '../../contract/words.ts'
import { type Context, type Handlers, staff } from '../core/rights/access.ts'

/**
 * A list of the school's records, in the order of their labels, unless the asker has it already. Others than the asker's
 * school have none to show.
 */
const listed = <T extends Doc>(
  kind: Kind<T>,
  selector: Selector<NoInfer<T>>,
  entry: (record: T, context: Context) => PickEntry,
) =>
  staff((context: Context, school: string, known?: string) => {
    // The school is set after the spread, so no selector can replace it.
    const a = (context.store.find<Kind>(kind, { ...selector, schoolID: school }) as T[])
      .map(record => entry(record, context))
      .sort((a, b) => compare(a.label, b.label))
    // The hash covers the finished, sorted entries: a changed label gives a new version, a changed
    // field that no entry shows does not. A caller who sends this same version back gets it
    // without `a`; one who sends none gets the whole list.
    const version = createHash('sha256').update(JSON.stringify(a)).digest('base64url')
    return { version, ...(version !== known && { a }) }
  })

/**
 * A record without a description shows its code: “LAB” alone gives value and label “LAB”. An empty
 * description is kept as it is.
 */
const coded = ({ code = '', desc }: { code?: string; desc?: string }) => ({ value: code, label: desc ?? code })

/** A list that the school keeps as one text, separated by commas. */
const words = ({ store, schoolId }: Context, field: keyof School): PickEntry[] =>
  String(store.get(Schools, schoolId)?.[field] ?? '')
    .split(',')
    .flatMap(word => (word.trim() ? { value: word.trim(), label: word.trim() } : []))

/**
 * Students, employees and classes are listed only while active, the other records without that
 * condition. A student's label leaves out what is missing, so id S1 in class 5-A ends in “(S1
 * Class:5-A)” and without a class in “(S1)”. `teachListKey` counts namesakes anew for each
 * employee, which costs one count per entry. In `getClsCat` the school's own categories stand
 * between the fixed ones, and one spelt “BusRoute” would replace the fixed label.
 */
export const methods: Handlers = {
  stdList: listed(Students, { status: true }, student => ({
    value: student.studentID,
    // Namesakes are told apart by their classes.
    label: `${student.admissionNo} ${student.studentName ?? ''}(${[student._id, mainAmong(student.currClasses)?.cls].filter(Boolean).join(' Class:')})`,
    valuel: pack('stdlist', student),
    id: student._id,
  })),
  teachList: listed(Employees, { status: true }, teacher => ({
    value: teacher.teacherID,
    label: `${teacher.teacherID} ${teacher.teacherName}`,
    valuel: pack('teachlist', teacher),
    id: teacher._id,
  })),
  // Tasks keep this label as the employee's name. Namesakes are told apart by their numbers.
  teachListKey: listed(Employees, { status: true }, ({ _id, teacherName, teacherID, schoolID }, { store }) => ({
    value: _id,
    label:
      store.count(Employees, { schoolID, status: true, teacherName: { $alike: teacherName } }) > 1
        ? withId(teacherName, teacherID)
        : teacherName,
    valuel: teacherID,
  })),
  classList: listed(Classes, { status: true }, one => ({
    value: one._id,
    label: [className(one), one.classDescription, one.year].join(', '),
    valuel: one.typeOfClass,
  })),
  subList: listed(Subjects, {}, subject => ({
    value: subject.code ?? '',
    label: `${subject.code} ${subject.subject ?? ''}`,
    valuel: pack('sublist', subject),
  })),
  termList: listed(Terms, {}, term => ({
    value: term.code ?? '',
    label: `${term.code} ${term.desc ?? ''}`,
    valuel: pack('termlist', term),
  })),
  locList: listed(BusStops, {}, stop => ({
    value: stop._id,
    label: stop.stopName ?? stop.code ?? '',
    valuel: pack('loclist', stop),
  })),
  badgeList: listed(Badges, {}, badge => ({
    ...coded(badge),
    valuel: pack('badgelist', badge),
    type: badge.applicableFor,
  })),

  getClsCat: staff(context => ({
    Main: 'Main',
    BusRoute: 'Bus Route',
    ...Object.fromEntries(words(context, 'masterClsCat').map(({ value, label }) => [value, label])),
    Other: 'Other',
  })),
  getEmpCat: staff(context => ({ empDsg: words(context, 'masterEmpDsg'), empCat: words(context, 'masterEmpCat') })),
  getSchlDept: staff(({ store, schoolId }) => ({ dept: store.find(Departments, { schoolID: schoolId }).map(coded) })),
  getSchlLoc: staff(({ store, schoolId }) => ({ loc: store.find(Locations, { schoolID: schoolId }).map(coded) })),
}
