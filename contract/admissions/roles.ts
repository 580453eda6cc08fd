/*
 * Names the roles that make up a school's admissions office.
 */
import type { Role } from '../access.ts'

export const office: readonly Role[] = ['admin', 'admissions']
