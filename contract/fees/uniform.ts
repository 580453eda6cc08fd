/*
 * Describes the pieces of a school's uniform, the orders for them and the body measurements of
 * students, each as a kind with its own type. Orders and measurements both use 'StudentExtra' and
 * differ by `type`, so those two literals must stay distinct. Pieces and orders are defined by
 * field schemas, while measurements are given only a TypeScript shape here.
 */
import { code } from '../codes.ts'
import type { Doc } from '../collections.ts'
import { isWithin, schoolDay } from '../days.ts'
import { choice, day, hidden, moment, record, required, text } from '../fields.ts'
import { kind, type RecordOfKind, shaped } from '../kind.ts'
import type { School } from '../setup/school.ts'

const SchlUniformItem = record({
  schoolID: text('', hidden),
  code: code('Dress Id'),
  desc: text('Description'),
  sizes: text('Dress Sizes Separated by Comma', { placeholder: 'List all sizes separated by comma' }),
  applicableFor: choice('Applicable for', ['NA', 'Boys', 'Girls', 'Unisex']),
  inventoryCode: text('Link to Inventory Code'),
})
export const UniformItems = kind('SchoolOther', { type: 'uniformId' }, 'schoolID', SchlUniformItem)
type SchlUniformItem = RecordOfKind<typeof UniformItems>

/** A piece that comes in one size has the size "NA". */
export function sizesOf(item: SchlUniformItem | undefined) {
  // Blanks and repeats go: 'S, M,,S' gives ['S', 'M'], since `flatMap` flattens away the empty
  // array of a blank part. A missing item or text ends as ['NA'].
  const sizes = (item?.sizes ?? '').split(',').flatMap(size => size.trim() || [])
  return sizes.length ? [...new Set(sizes)] : ['NA']
}

/**
 * `nosReq` is a text from '1' to '9': the number 3 is refused, and adding up needs a conversion
 * first.
 */
export const StudentUniformOrder = record({
  schoolID: text('', hidden),
  studentKey: required(text('Student', hidden)),
  code: required(text('Dress Id', { input: 'search' })),
  desc: text('Description', hidden),
  sizes: required(text('Size', { input: 'select' })),
  nosReq: required(choice('Numbers Requested', ['1', '2', '3', '4', '5', '6', '7', '8', '9'])),
  entryDt: moment('Entered Date', hidden),
  status: choice('Status', ['Open', 'Confirmed', 'Ready to Deliver', 'Alter', 'Given'], hidden),
  delvDt: day('Delivery Date', hidden),
  compDt: day('Completed Date', hidden),
})
export const UniformOrders = kind('StudentExtra', { type: 'orderUniform' }, 'schoolID', StudentUniformOrder)
export type StudentUniformOrder = RecordOfKind<typeof UniformOrders>

/** The first and the last day both count. A school that lacks one of them takes no orders from families. */
export const takesOrders = ({ orderOpenDt, orderCloseDt }: Partial<School> = {}) =>
  !!orderOpenDt && !!orderCloseDt && isWithin(schoolDay(), orderOpenDt, orderCloseDt)

/** In the order of the screen, of the sheet and of the wire's `measure1` to `measure14`. */
export const measures = [
  'neck',
  'shoulder',
  'chest',
  'waist',
  'sleeve',
  'jacket',
  'bicep',
  'wrist',
  'hip',
  'inseam',
  'outsideLeg',
  'rise',
  'thigh',
  'knee',
] as const
export type Measure = (typeof measures)[number]

/**
 * Counts from one: 'neck' at index 0 gives `measure1`, 'knee' at 13 gives `measure14`. Moving or
 * inserting a name in `measures` renumbers those behind it, and values under the old keys would
 * then be read as other measures.
 */
export const wireKey = (measure: Measure) => `measure${measures.indexOf(measure) + 1}`

/** In centimetres. */
export const longestMeasure = 250

/** In centimetres. */
export interface StudentBodyMeasure extends Doc, Partial<Record<Measure, number>> {
  type: 'measure'
  schoolID: string
  studentKey: string
  createdDt: Date
}
export const Measurements = kind('StudentExtra', { type: 'measure' }, 'schoolID', shaped<StudentBodyMeasure>())
