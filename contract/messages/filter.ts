import type { Selector } from '../query.ts'
import { literally } from '../words.ts'
import type { Message } from './message.ts'

/** What people choose to see of the published messages. */
export interface MessageFilter {
  mtype?: string
  /** Students' numbers, ids of classes and a text: what the filters "Student", "Class" and "SStr" ask for. */
  mstd?: string[]
  mcls?: string[]
  mstr?: string
}

const filters: Record<string, (filter: MessageFilter, school: string, userId: string) => Selector<Message>> = {
  School: (_, school) => ({ msgSchool: school }),
  Mine: (_, _school, userId) => ({ creationId: userId }),
  Student: ({ mstd }) => ({ msgStudent: { $in: mstd ?? [] } }),
  Class: ({ mcls }) => ({ msgClass: { $in: mcls ?? [] } }),
  Apprv: (_, _school, userId) => ({ apprId: userId }),
  Mgmt: () => ({ msgFor: 'Mgmt' }),
  Parent: () => ({ msgRole: 'Parent' }),
  SMsg: () => ({ msgRole: 'Student' }),
  SStr: ({ mstr = '' }) =>
    mstr.length > 2 ? { $or: ['msgSubject', 'message', 'sms'].map(field => ({ [field]: literally(mstr) })) } : {},
}

/** The messages of a school that a filter lets through. One that doesn't exist lets all through. */
export const filtered = (filter: MessageFilter, school: string, userId: string): Selector<Message> => ({
  school,
  parent: null,
  ...(Object.hasOwn(filters, filter.mtype ?? '') && filters[filter.mtype!]!(filter, school, userId)),
})
