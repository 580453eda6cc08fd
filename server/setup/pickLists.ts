import type { Cache, RecordIn } from '../../contract/collections.ts'
import type { Selector } from '../../contract/query.ts'
import { className } from '../../contract/setup/classyear.ts'
import { type PickEntry, pack } from '../../contract/setup/pickLists.ts'
import type { School } from '../../contract/setup/school.ts'
import { type Context, type Handlers, staff } from '../core/access.ts'

/** A list of the school's records, in the order of their labels. Others than the asker's school have none to show. */
const listed = <C extends Cache>(cache: C, selector: Selector, entry: (record: RecordIn<C>) => PickEntry) =>
  staff(({ store }: Context, school: string) => ({
    a: store
      .find(cache, { ...selector, schoolID: String(school) })
      .map(entry)
      .sort((a, b) => order.compare(a.label, b.label)),
  }))
const order = new Intl.Collator('en', { numeric: true })

type Master<T> = Extract<RecordIn<'SchoolOther'>, { type: T }>

const masters = <T extends RecordIn<'SchoolOther'>['type']>(type: T, entry: (master: Master<T>) => PickEntry) =>
  listed('SchoolOther', { type }, master => entry(master as Master<T>))

const coded = ({ code = '', desc }: { code?: string; desc?: string }) => ({ value: code, label: desc ?? code })

const ownMasters = ({ store, asker }: Context, type: 'deptid' | 'locid') =>
  store
    .find('SchoolOther', { type, schoolID: asker.role?.schoolId })
    .map(master => coded(master as Master<typeof type>))

/** A list that the school keeps as one text, separated by commas. */
function words({ store, asker }: Context, field: keyof School): PickEntry[] {
  const text = store.get('School', asker.role?.schoolId)?.[field]
  return String(text ?? '')
    .split(',')
    .flatMap(word => (word.trim() ? { value: word.trim(), label: word.trim() } : []))
}

export const methods: Handlers = {
  stdList: listed('Student', { status: true }, student => ({
    value: student.studentID,
    label: `${student.admissionNo} ${student.studentName ?? ''}(${student._id})`,
    valuel: pack('stdlist', student),
    id: student._id,
  })),
  teachList: listed('Teacher', { status: true }, teacher => ({
    value: teacher.teacherID,
    label: `${teacher.teacherID} ${teacher.teacherName}`,
    valuel: pack('teachlist', teacher),
  })),
  teachListKey: listed('Teacher', { status: true }, teacher => ({
    value: teacher._id,
    label: teacher.teacherName,
    valuel: teacher.teacherID,
  })),
  classList: listed('Classyear', { status: true }, one => ({
    value: one._id,
    label: [className(one), one.classDescription, one.year].join(', '),
    valuel: one.typeOfClass,
  })),
  subList: masters('course', subject => ({
    value: subject.code ?? '',
    label: `${subject.code} ${subject.subject ?? ''}`,
    valuel: pack('sublist', subject),
  })),
  termList: masters('termid', term => ({
    value: term.code ?? '',
    label: `${term.code} ${term.desc ?? ''}`,
    valuel: pack('termlist', term),
  })),
  locList: masters('map', stop => ({
    value: stop._id,
    label: stop.stopName ?? stop.code ?? '',
    valuel: pack('loclist', stop),
  })),
  badgeList: masters('badge', badge => ({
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
  getSchlDept: staff(context => ({ dept: ownMasters(context, 'deptid') })),
  getSchlLoc: staff(context => ({ loc: ownMasters(context, 'locid') })),
}
