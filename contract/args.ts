import * as v from 'valibot'
import { type Change, isRecord } from './change.ts'
import { checkRecord } from './check.ts'
import { type CalendarDate, type Day, farFault, isOnCalendar, past, type Reach } from './days.ts'
import type { RecordOf, Schema } from './fields.ts'
import { isId } from './ids.ts'

/**
 * What methods and publications take. One declaration gives the caller's types, the handler's types and the check at the
 * server's edge. Unlike the fields of a form, arguments are never converted: what has another shape is refused.
 *
 *     absCheck: method([school, classId, day, text, text], answers<RollCall>())
 */

/** An argument: what a caller passes, and what the handler receives for it. */
export type Shape<Passed = unknown, Received = Passed> = v.GenericSchema<Passed, Received>

/** What a shape stands for: for whoever has to find the school in a call, or to make calls up. */
export type Nature =
  | { is: 'school' | 'anySchool' | 'classId' | 'studentId' | 'employeeId' | 'userId' | 'id' }
  | { is: 'day' | 'moment' | 'text' | 'number' | 'yesNo' | 'unheeded' }
  | { is: 'oneOf'; values: readonly unknown[] }
  | { is: 'optional' | 'list'; of: Shape }
  | { is: 'either' | 'pair'; of: readonly Shape[] }
  | { is: 'object'; entries: Record<string, Shape> }
  | { is: 'form'; schema: Schema }

const shape = <Passed, Received = Passed>(nature: Nature, check: v.GenericSchema) =>
  v.pipe(check, v.metadata({ nature })) as Shape as Shape<Passed, Received>

export const natureOf = (of: Shape) => (v.getMetadata(of as never) as { nature: Nature }).nature

// Whom or what a call is about

const idOf = (is: 'school' | 'classId' | 'studentId' | 'employeeId' | 'userId' | 'id') =>
  shape<string>({ is }, v.custom(isId, 'This is not an id.'))

/** The school that the call is about. Any but the asker's own is refused; an operator's call keeps to this one. */
export const school = idOf('school')
/** The code of a school that need not be the asker's, nor exist: for public pages. It may be empty. */
export const anySchool = shape<string>(
  { is: 'anySchool' },
  v.custom(code => code === '' || isId(code), 'This is not the code of a school.'),
)
/** These name records by their `_id`. Whether the asker may have them is the handler's to ask. */
export const classId = idOf('classId')
export const studentId = idOf('studentId')
export const employeeId = idOf('employeeId')
export const userId = idOf('userId')
/** Of any other record; also a code, or a student's or employee's number in the school. */
export const id = idOf('id')

// Values

const within = (reach?: Reach) =>
  v.rawCheck<unknown>(({ dataset, addIssue }) => {
    const fault = !dataset.issues && farFault(dataset.value as Day | Date, reach)
    if (fault) addIssue({ message: `The date ${fault}.` })
  })
const notFar = within()

/** A calendar date: "2026-06-01". */
export const day = shape<Day>(
  { is: 'day' },
  v.pipe(
    v.unknown(),
    v.check(given => typeof given === 'string' && isOnCalendar(given), 'Date is incorrect'),
    notFar,
  ),
)
const date = v.pipe(v.date('This is not a date.') as v.GenericSchema, notFar)
/** The same where the wire carries it as records hold it. */
export const calendarDate = shape<CalendarDate>({ is: 'moment' }, date)
export const moment = shape<Date>({ is: 'moment' }, date)
/** The day of something that has been: a payment, an issue. */
export const pastDate = shape<CalendarDate>({ is: 'moment' }, v.pipe(date, within(past)))

export const textUpTo = (most: number) =>
  shape<string>(
    { is: 'text' },
    v.pipe(v.string('This is not a text.'), v.maxLength(most, `This text is too long: at most ${most} characters.`)),
  )
/** A line. Like all texts it may be empty, and keeps its blanks. */
export const text = textUpTo(500)
/** A note or a comment. */
export const longText = textUpTo(20_000)
/** Formatted text, which may hold pictures. */
export const markup = textUpTo(2_000_000)

const finite = v.pipe(v.number('This is not a number.'), v.finite('This is not a number.'))
export const number = shape<number>({ is: 'number' }, finite)
/** 0, 1, 2 … */
export const count = shape<number>(
  { is: 'number' },
  v.pipe(finite, v.safeInteger('This is not a whole number.'), v.minValue(0, 'This number can’t be below 0.')),
)
export const yesNo = shape<boolean>({ is: 'yesNo' }, v.boolean('This is neither yes nor no.'))

export const oneOf = <const T extends readonly (string | number | boolean | null)[]>(...values: T) =>
  shape<T[number]>(
    { is: 'oneOf', values },
    v.custom(given => values.some(value => value === given), `This is none of ${values.join(', ')}.`),
  )

/**
 * What the wire carries but the server knows better, such as the asker's name or the time. The handler doesn't get it, and
 * so can't believe it.
 */
export const unheeded = shape<unknown, undefined>(
  { is: 'unheeded' },
  v.pipe(
    v.optional(v.unknown()),
    v.transform(() => undefined),
  ),
)

// Shapes of shapes

type Passed<S extends Shape> = v.InferInput<S>
type Received<S extends Shape> = v.InferOutput<S>

/** Only a mark for the types. */
interface Omissible {
  omissible: true
}

/** May be left out at the end of a call or in an object; elsewhere `undefined` stands for it, which travels as null. */
export const optional = <S extends Shape>(of: S) =>
  shape(
    { is: 'optional', of },
    v.pipe(
      v.nullish(of),
      v.transform(given => given ?? undefined),
    ),
  ) as Shape<Passed<S> | undefined, Received<S> | undefined> & Omissible

const isAnId = (of: Shape) => /^(school|id)$|Id$/.test(natureOf(of).is)

/** An id that stands in it twice reaches the handler once. */
export const listOf = <S extends Shape>(of: S, most = 10_000) =>
  shape<readonly Passed<S>[], Received<S>[]>(
    { is: 'list', of },
    v.pipe(
      v.custom<unknown[]>(Array.isArray, 'This is not a list.'),
      v.maxLength(most, `This list is too long: at most ${most} entries.`),
      v.array(of as Shape),
      v.transform(entries => (isAnId(of) ? [...new Set(entries)] : entries)),
    ),
  )

export const pair = <A extends Shape, B extends Shape>(first: A, second: B) =>
  shape<[Passed<A>, Passed<B>], [Received<A>, Received<B>]>(
    { is: 'pair', of: [first, second] },
    v.strictTuple([first, second], 'This is not a pair.'),
  )

/** The first of these shapes that fits. */
export const either = <S extends Shape[]>(...of: S) =>
  shape<Passed<S[number]>, Received<S[number]>>(
    { is: 'either', of },
    v.union(of, 'This has none of the expected forms.'),
  )

type Entries = Record<string, Shape>
type OmissibleIn<E> = { [K in keyof E]: E[K] extends Omissible ? K : never }[keyof E]
type WithOmissions<E, T extends Record<keyof E, unknown>> = Omit<T, OmissibleIn<E>> & Partial<Pick<T, OmissibleIn<E>>>

/** Entries that it doesn't name are dropped. */
export const object = <E extends Entries>(entries: E) =>
  shape<WithOmissions<E, { [K in keyof E]: Passed<E[K]> }>, WithOmissions<E, { [K in keyof E]: Received<E[K]> }>>(
    { is: 'object', entries },
    v.pipe(v.custom<Record<string, unknown>>(isRecord, 'This is not a record.'), v.object(entries, 'This is missing.')),
  )

// What others may have changed meanwhile. These go last, and whoever leaves them out gets the change in any case.

/** What a direct write would change of a record. It is for the record's rules to check. */
export const change = shape<Change>({ is: 'object', entries: {} }, v.custom(isRecord, 'This is no change.'))

/** For a method that replaces something: what the sender saw of it, by path. `assertStill` refuses when that is no longer so. */
export const was = optional(
  shape<Record<string, unknown>>({ is: 'object', entries: {} }, v.custom(isRecord, 'This is not a record.')),
)
/** For a method that turns something over: how the sender saw it. Two who do it at once want the same. */
export const wasOn = optional(yesNo)

// What people fill in

/** A record as a form gives it, converted and without blanks. An `_id` in it is the caller's word, like any other id. */
export const form = <S extends Schema>(schema: S) =>
  shape<RecordOf<S> & { _id?: string }>(
    { is: 'form', schema },
    v.pipe(
      v.unknown(),
      v.rawTransform(({ dataset, addIssue }) => {
        const { value, problems } = checkRecord(schema, dataset.value)
        if (problems) addIssue({ message: problems.map(problem => problem.text).join('. ') })
        return value
      }),
    ),
  )

// Declarations

export interface Declared<Args extends readonly Shape[] = readonly Shape[], Answer = unknown> {
  args: Args
  answer?: Answers<Answer>
}

/** Only a type: answers come from the service, and aren't checked. */
interface Answers<T> {
  type?: [T]
}
export const answers = <T>(): Answers<T> => ({})

export const method = <const Args extends readonly Shape[], Answer = void>(
  args: Args,
  answer?: Answers<Answer>,
): Declared<Args, NoInfer<Answer>> => ({ args, answer })

export const publication = <const Args extends readonly Shape[]>(args: Args): Declared<Args, void> => ({ args })

type AllPassed<Args extends readonly Shape[]> = { -readonly [I in keyof Args]: Passed<Args[I]> }

/** The arguments as a caller writes them. */
export type PassedTo<Args extends readonly Shape[], Tail extends unknown[] = []> = Args extends readonly [
  ...infer Before extends Shape[],
  infer Last extends Shape & Omissible,
]
  ? PassedTo<Before, [Passed<Last>?, ...Tail]>
  : [...AllPassed<Args>, ...Tail]

/** The arguments as a handler receives them. */
export type ReceivedFor<Args extends readonly Shape[]> = { -readonly [I in keyof Args]: Received<Args[I]> }

export type AnswerOf<D> = D extends Declared<readonly Shape[], infer Answer> ? Answer : never
