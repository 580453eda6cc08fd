import { school } from '../core/session.ts'
import { state } from '../core/state.ts'

/** Whether the person acts for the school. */
export const isStaff = () => state.role === 'Teacher' || state.role === 'SchoolAdmin'

/** Telephone numbers and the like: whoever acts as a teacher sees them only where the school says so. */
export const showsContacts = () => state.role !== 'Teacher' || !!school()?.optSklTeachNoInfo
