declare const known: unique symbol

/** The id of a record, as "GRN-104". Where a person is meant, the compiler doesn't take the school's own number for it. */
export type RecordId = string & { readonly [known]?: 'record' }

/** What the school itself numbers a student or an employee, as "104". */
export type SchoolNumber = string & { readonly [known]?: 'number' }

/**
 * Ids are made of class names and of numbers that people type, in any script, so nearly every character may stand in one.
 * Control characters may not: a zero byte parts a key on disk, and a line break a line of a log or a mail.
 */
export const isId = (value: unknown): value is string =>
  typeof value === 'string' && /^[^\p{Cc}\p{Cs}\p{Zl}\p{Zp}]{1,300}$/u.test(value)

/**
 * What an id, a code or the name of a class comes down to: nobody means two things by "S1001" and "s 1001". Records keep what
 * was typed; `{ $alike: typed }` finds them.
 */
export const plainId = (typed = '') => typed.normalize('NFKC').toLowerCase().replace(/\s+/g, '')

export const isSameId = (one: string | undefined, other: string | undefined) => plainId(one) === plainId(other)
