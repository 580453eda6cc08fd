import type { Role } from '../access.ts'

export const infirmary: readonly Role[] = ['nurse', 'doctor']

/** Who opens the infirmary's pages. */
export const infirmaryOffice: readonly Role[] = ['admin', ...infirmary]
