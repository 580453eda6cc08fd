import { management, type Role } from '../access.ts'

export const infirmary: readonly Role[] = ['nurse', 'doctor']

/** Those who look after the health of the whole school. */
export const carers: readonly Role[] = [...infirmary, ...management]

/** Who opens the infirmary's pages. */
export const infirmaryOffice: readonly Role[] = ['admin', ...infirmary]
