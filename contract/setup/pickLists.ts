/** What can be chosen, as the service lists it. `valuel` packs what else a record says of the chosen one. */
export interface PickEntry {
  value: string
  label: string
  valuel?: string
  /** The id of the student's or employee's record. */
  id?: string
  /** Whom a badge is for: "Student", "Teacher", "Club", "House" or "Other". */
  type?: string
}

/** The fields that `valuel` packs, in this order, joined by "|". */
const packed = {
  stdlist: ['studentName', 'admissionNo'],
  teachlist: ['teacherName'],
  sublist: ['assessmentType', 'subjectCategory', '_id', 'subject'],
  termlist: ['desc', '_id'],
  loclist: ['code', 'location'],
  badgelist: ['desc', 'badgeUrl', '_id'],
} as const
export type PackedList = keyof typeof packed

export const pack = (list: PackedList, record: object): string =>
  packed[list].map(name => String((record as Record<string, unknown>)[name] ?? '').replaceAll('|', '/')).join('|')

export function unpack(list: PackedList, { valuel = '' }: PickEntry): Record<string, string> {
  const parts = valuel.split('|')
  return Object.fromEntries(packed[list].map((name, index) => [name, parts[index] ?? '']))
}
