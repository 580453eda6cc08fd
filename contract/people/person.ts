/**
 * A student and an employee may bear the same number, and then their records have the same id: a person is known by kind and
 * id. Records that may be about either say both.
 */
export type PersonKind = 'Student' | 'Staff'

/** Where the records of each are kept. */
export const cacheOf = { Student: 'Student', Staff: 'Teacher' } as const satisfies Record<PersonKind, string>
