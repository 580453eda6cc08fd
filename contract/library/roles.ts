/*
 * Role lists for library and gate; management counts among the gatekeepers.
 */
import { management, type Role } from '../access.ts'

export const librarians: readonly Role[] = ['admin', 'librarian']

export const gatekeepers: readonly Role[] = ['receptionist', ...management]
