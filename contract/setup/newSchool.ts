import { mailAddress } from '../accounts/user.ts'
import { list, type RecordOf, record, required, text } from '../fields.ts'

/** What the service's operator says of a new school and its first administrator. */
export const NewSchool = record({
  /** Kept in capitals. */
  schoolID: required(text('School ID', { like: /^[a-z\d]{2,10}$/i, message: 'takes 2 to 10 letters and digits' })),
  schoolName: required(text('School Name')),
  adminName: required(text('Admin Name')),
  adminPhone: text('Admin Mobile No without country code'),
  adminEmail: required(list(mailAddress, 'Admin email', { min: 1 })),
  year: required(
    text('Start Academic year', {
      like: /^\d{4}$/,
      message: 'is a year of four digits',
      hint: 'The year in which the running school year began: 2026 for 2026-27.',
    }),
  ),
})
export type NewSchool = RecordOf<typeof NewSchool>
