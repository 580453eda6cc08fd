import type { Role } from '../access.ts'

/** Who may know how people feel, and what they have told. */
export const counsellors: readonly Role[] = ['admin', 'counsellor']
