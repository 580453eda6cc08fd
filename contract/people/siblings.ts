import { list, record, required, text } from '../fields.ts'

/** Students who are brothers and sisters, by their `studentID`; the first by the id of the record. */
export const SiblingLink = record({
  studentId: required(text()),
  sibling: required(list(text(), 'Brothers and sisters', { min: 1, max: 50, input: 'search' })),
})
