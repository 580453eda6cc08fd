import { mailAddress } from '../accounts/user.ts'
import type { Doc } from '../collections.ts'
import { list, type RecordOf, record, required, text } from '../fields.ts'
import type { Found, IndexName, SearchProps } from '../search.ts'

/** What the service's operator says of a new school and its first administrator. */
export const NewSchool = record({
  /** Kept in capitals. */
  schoolID: required(text('School ID', { like: /^[a-z\d]{2,10}$/i, message: 'takes 2 to 10 letters and digits' })),
  schoolName: required(text('School Name')),
  adminName: required(text('Admin Name')),
  adminPhone: text('Admin Mobile No without coutry code'),
  adminEmail: required(
    list(mailAddress, 'Admin email', { min: 1, hint: 'The first address gets a link to choose the password.' }),
  ),
  year: text('Start Academic year', { like: /^\d{4}$/, message: 'is a year of four digits' }),
})
export type NewSchool = RecordOf<typeof NewSchool>

export interface SetupMethods {
  /** What a search index that runs on the server finds in the asker's school. */
  search(index: IndexName, text: string, props: SearchProps): Found<Doc>
  /** Answers the connection probe with the client's own time. */
  'connectivity.ping'(clientTime: number): number
  /** The key of the vendor's web map; empty when the service has none. */
  gapu(): string
  /** Makes the school with its administrator, whose sign-in name is the school code followed by "Admin". */
  insScl(school: NewSchool): void
  /** Removes the school and everything that belongs to it, for good. */
  deleteSchool(school: { schoolId: string }): void
  /** Lists on every student's record the classes, groups and bus routes that have the student. */
  updStdCurrCls(school: string): void
  /** Gathers anew the numbers that get the school's short messages. */
  createNotificationListSklOn(school: string): void
}

export interface SetupPublications {
  /** What everyone may know of a school: its record without secrets, its switches, web page and news. */
  sklweb(school: string): void
  /** The same without the news. */
  sklwebmini(school: string): void
  /** The signed-in user's own school. */
  schools(): void
  /** The classes, groups and bus routes that the signed-in user may open. */
  classes1(userId?: string): void
  /** One class, group or bus route. */
  classesone(classId: string): void
  /** What the school has defined of one kind, such as its badges. */
  schoolsother(school: string, kind: string): void
  /** All schools with their switches, for the service's operator. */
  adminSchool(): void
  /** What the service counts of the school every night, for its management. */
  admindsh(): void
}
