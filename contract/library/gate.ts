import type { Doc } from '../collections.ts'
import { choice, hidden, moment, type RecordOf, record, required, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

export const personKinds = ['Student', 'Staff', 'Parent', 'Others'] as const
export type PersonKind = (typeof personKinds)[number]

const of = (...kinds: PersonKind[]) => ({ when: { person: { $in: kinds } } })
const visitors = of('Parent', 'Others')
const searched = { input: 'search', placeholder: 'Select' } as const

export const GateSchema = record({
  schoolID: required(text('schoolID', hidden)),
  type: text('', hidden),
  /** The day by the clock at the gate. */
  regDate: required(text('Date', hidden)),
  creationDate: moment('', hidden),
  person: required(choice('Person', personKinds, { input: 'radio' })),
  gateNo: required(choice('Gate No', ['1', '2', '3', 'Other'], { input: 'radio' })),
  /** Of a parent: the child's. */
  studentID: text('Student ID', { ...searched, choices: { pick: 'stdlist' }, ...of('Student', 'Parent') }),
  staffID: text('Staff ID', { ...searched, choices: { pick: 'teachlist' }, ...of('Staff') }),
  desc: text('Information', { placeholder: 'Name, Other Identification', ...visitors }),
  tomeet: text('To Meet', { placeholder: 'Purpose of Visit', ...visitors }),
  contact: text('Contact', { placeholder: 'Contact Number', ...visitors }),
  allowedInside: required(choice('Allowed to enter?', ['Yes', 'No'], of(...personKinds))),
  action: text('Comment', of(...personKinds)),
  leftAt: moment('Left At'),
})

/** Somebody who has come to the gate. */
export interface GateEntry extends Doc, RecordOf<typeof GateSchema> {
  studentName?: string
  teacherName?: string
}

export const GateEntries = kind('GateRegister', {}, 'schoolID', shaped<GateEntry>(GateSchema))

/** What can be said anew once somebody is in. */
export const laterFields = ['desc', 'tomeet', 'contact', 'allowedInside', 'action', 'leftAt'] as const

const needed: [field: keyof GateEntry, of: PersonKind[], complaint: string][] = [
  ['desc', ['Parent', 'Others'], 'Name details not entered'],
  ['tomeet', ['Parent', 'Others'], 'To meet details not entered'],
  ['contact', ['Parent', 'Others'], 'Contact details not entered'],
  ['studentID', ['Student', 'Parent'], 'Please choose the student.'],
  ['staffID', ['Staff'], 'Please choose the employee.'],
]

/** The first thing that a new entry lacks, by its field. */
export function gateProblem(entry: Partial<Record<keyof GateEntry, unknown>>): Record<string, string> | undefined {
  if (!entry.person) return { person: 'Problem in entered details' }
  const lacking = needed.find(
    ([field, kinds]) => kinds.some(each => each === entry.person) && !String(entry[field] ?? '').trim(),
  )
  return lacking && { [lacking[0]]: lacking[2] }
}

export type GateReport = Record<'student' | 'staff' | 'parent' | 'other', GateEntry[]>
