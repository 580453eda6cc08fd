/*
 * Checks the two halves of compose.ts with tables of cases: `addressed`, which works out
 * recipients and approval key, and `fieldsFor`, which decides what the form asks. A last test
 * checks which kinds `kindsFor` offers to whom.
 */
import { describe, expect, it } from 'vitest'
import { kindsFor } from '../../contract/messages/audiences.ts'
import type { Message } from '../../contract/messages/message.ts'
import { addressed, fieldsFor } from './compose.ts'

const classId = 'GRN-2026-5-A'
/**
 * 'E9' is missing here on purpose of the parent's case below: an id without a recipient must
 * appear in `msgFor1` as the id itself.
 */
const recipients = [
  { value: classId, name: '5-A', label: '' },
  { value: 'E1', name: 'Asha (E1)', label: '' },
  { value: 'S1', name: 'Kabir (S1)', label: '' },
]
/**
 * What `stdTeachMsg` becomes when an audience of members was chosen but nobody was ticked.
 */
const everyone = ['Students', 'Teachers']

// The third column lists only what differs by case; school, sender and role are added in the
// assertion. A family member's message gets `msgComment: true` without having entered it.
it.each<[acting: string, entered: Partial<Message>, message: Partial<Message>]>([
  ['Teacher', { msgFor: 'Class' }, { appr: classId, msgClass: [classId], msgFor1: ['5-A'], stdTeachMsg: everyone }],
  [
    'Student',
    { msgFor: 'Class', stdTeachMsg: ['Teachers'] },
    { appr: classId, msgClass: [classId], msgFor1: ['5-A'], stdTeachMsg: ['Teachers'], msgComment: true },
  ],
  [
    'Teacher',
    { msgFor: 'Student', msgStudent: ['S1'] },
    { appr: classId, msgStudent: ['S1'], msgFor1: ['Kabir (S1)'] },
  ],
  [
    'Parent',
    { msgFor: 'Teacher', msgTeacher: ['E1', 'E9'] },
    { appr: classId, msgTeacher: ['E1', 'E9'], msgFor1: ['Asha (E1)', 'E9'], msgComment: true },
  ],
  ['Teacher', { msgFor: 'Mgmt' }, { appr: 'GRN' }],
  ['SchoolAdmin', { msgFor: 'Admin' }, { appr: 'GRN', msgSchool: 'GRN', stdTeachMsg: everyone }],
  [
    'SchoolAdmin',
    { msgFor: 'Admin1', msgClass: [classId] },
    { appr: 'GRN', msgClass: [classId], msgFor1: ['5-A'], stdTeachMsg: everyone },
  ],
  [
    'SchoolAdmin',
    { msgFor: 'Admin2', msgTeacher: ['E1'] },
    { appr: 'GRN', msgTeacher: ['E1'], msgFor1: ['Asha (E1)'] },
  ],
  [
    'SchoolAdmin',
    { msgFor: 'Admin3', msgStudent: ['S1'] },
    { appr: 'GRN', msgStudent: ['S1'], msgFor1: ['Kabir (S1)'] },
  ],
])('%s writes %j', (acting, entered, message) => {
  const writer = { acting, from: 'from here', school: 'GRN', classId }
  // The whole result is compared, so a recipient field that does not belong to the audience fails
  // the case.
  expect(addressed(entered, writer, recipients)).toEqual({
    school: 'GRN',
    msgFrom: 'from here',
    msgRole: acting,
    ...message,
  })
})

describe('the form', () => {
  // A teacher writing to 'Mgmt' loses both `msgSubject` and `msgComment` from the letter, a parent
  // only the latter. With no audience chosen, nothing but `msgFor` is asked, whatever the kind.
  it.each<[string, string, string, string]>([
    ['Parent', 'Class', 'WebApp', 'msgFor stdTeachMsg msgType targetDate msgSubject message attachURL'],
    ['Teacher', 'Mgmt', 'WebApp', 'msgFor msgType targetDate message attachURL'],
    ['Teacher', 'Class', 'TodayInClass', 'msgFor stdTeachMsg msgType msgSubject message attachURL msgComment'],
    ['SchoolAdmin', 'Admin3', 'Notification', 'msgFor msgClass2 chkStdAll msgStudent msgType sms msgComment'],
    ['SchoolAdmin', '', 'WebApp', 'msgFor'],
  ])('asks a %s who writes to "%s" for what belongs to a %s', (acting, audience, kind, fields) => {
    expect(fieldsFor(acting, audience, kind).join(' ')).toBe(fields)
  })

  it('offers homework only to those who set it', () => {
    expect(kindsFor('Teacher', 'Class')).toHaveProperty('HomeWork')
    expect(kindsFor('Parent', 'Class')).not.toHaveProperty('HomeWork')
  })
})
