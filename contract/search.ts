import { runningFirst } from './classes/years.ts'
import type { Cache, RecordIn } from './collections.ts'
import { type Selector, select, valuesAt } from './query.ts'
import { loosely, unaccented } from './words.ts'

/** What a screen sets beside the typed text. */
export interface SearchProps {
  /** Inactive records too; for classes, false says active ones only. */
  status?: boolean
  typeOfClass?: 'Main' | 'Other' | 'BusRoute'
  gradeId?: string
  /** A parent-teacher meeting. */
  pId?: string
  /** The school's running year: its classes come first. */
  running?: string
  /** From 0. */
  page?: number
}

interface Index {
  cache: Cache
  /** Searched, and sorted by, in this order. */
  fields: readonly string[]
  /** Records on one page. */
  limit: number
  /** Where it runs: over what the device holds, or on the server over all records. */
  on: 'client' | 'server'
  rules?: (props: SearchProps) => Selector
  /** Left in the order in which the records come. */
  unsorted?: boolean
  /** The only index that does not keep to the school of whoever searches: its records came for that person. */
  anySchool?: boolean
}

const activeOnly = ({ status }: SearchProps): Selector => (status ? {} : { status: true })
export const ofGrade = ({ gradeId }: SearchProps): Selector => (gradeId && gradeId !== 'All' ? { gradeId } : {})
const kinds = { Main: 'Main', Other: { $ne: 'Main' }, BusRoute: 'BusRoute' }
const pictureFields = ['classID', 'desc', 'loadedBy', 'loadedUserName']

export const searchIndexes = {
  StudentIndex: {
    cache: 'Student',
    fields:
      'studentID studentName studentMobileNo aboutYou yourInterests otherAchievements extraActParticipate extraTrain aboutParent contact.name contact.mobileNo contact.mailID'.split(
        ' ',
      ),
    limit: 20,
    on: 'server',
    rules: activeOnly,
  },
  EmpIndex: {
    cache: 'Teacher',
    fields:
      '_id teacherID teacherName designation aboutYou yourInterests hgrad mobileNo totherAchievements textraActParticipate textraTrain'.split(
        ' ',
      ),
    limit: 20,
    on: 'server',
    rules: activeOnly,
  },
  SchoolPtmIndex: {
    cache: 'SchoolPtm',
    fields: ['studentName', 'studentID', 'mainClass'],
    limit: 100,
    on: 'client',
    rules: ({ pId }): Selector => (pId ? { pId } : {}),
    anySchool: true,
  },
  ClassIndex: {
    cache: 'Classyear',
    fields: ['_id', 'year', 'classDescription', 'status', 'typeOfClass'],
    limit: 100,
    on: 'client',
    rules: props => ({
      ...activeOnly(props),
      ...(props.typeOfClass && { typeOfClass: kinds[props.typeOfClass] }),
    }),
  },
  ImagesCIndex: { cache: 'ImagesC', fields: pictureFields, limit: 100, on: 'client' },
  ImagesC1Index: { cache: 'ImagesC1', fields: pictureFields, limit: 100, on: 'client' },
  SchlHomeWorkIndex: {
    cache: 'SchlHomeWork',
    fields: ['shortDesc'],
    limit: 50,
    on: 'client',
    rules: ofGrade,
    unsorted: true,
  },
  LibBooksIndex: {
    cache: 'LibBooks',
    fields: ['bookId', 'bookTitle', 'bookAuthor', 'bookPublisher'],
    limit: 20,
    on: 'server',
  },
  SchlQuizIndex: {
    cache: 'SchlQuizMain',
    fields: ['shortDesc'],
    limit: 20,
    on: 'client',
    rules: ofGrade,
    unsorted: true,
  },
} as const satisfies Record<string, Index>

export type IndexName = keyof typeof searchIndexes
export type Hit<I extends IndexName> = RecordIn<(typeof searchIndexes)[I]['cache']>

/** No school has this code: whoever has no role record finds nothing. */
const noSchool = '999999'

/** One page of what was found. One that no longer exists becomes the last that does. */
export interface Found<T> {
  hits: T[]
  page: number
  pages: number
}

/** Tells whether one of the index's fields of a record holds the text. */
export function holdsText(name: IndexName, text: string) {
  const wanted = loosely(text)
  const paths = searchIndexes[name].fields.map(field => field.split('.'))
  return (record: object) =>
    !text || paths.some(path => valuesAt(record, path).some(value => wanted.test(unaccented(String(value)))))
}

/** The records that hold the text, by the rules of the index. */
export function search<T extends object>(
  name: IndexName,
  records: Iterable<T>,
  text: string,
  props: SearchProps,
  school: string | undefined,
): Found<T> {
  const { fields, limit, rules, unsorted, anySchool }: Index = searchIndexes[name]
  const found = select(
    [...records].filter(holdsText(name, text)),
    { ...rules?.(props), ...(!anySchool && { schoolID: school ?? noSchool }) },
    { sort: unsorted ? undefined : Object.fromEntries(fields.map(field => [field, 1])) },
  )
  const ordered = runningFirst(found, props.running)
  const pages = Math.ceil(found.length / limit)
  const page = Math.max(0, Math.min(props.page ?? 0, pages - 1))
  return { hits: ordered.slice(page * limit, (page + 1) * limit), page, pages }
}
