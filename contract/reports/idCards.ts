import type { CalendarDate } from '../days.ts'

/** What stands on a student's identity card. */
export interface IdCard {
  /** Of the student's record. */
  id: string
  clsIds: string[]
  stdImage?: string
  studentName?: string
  studentId: string
  admissionNo: string
  dob?: CalendarDate
  bg?: string
  gender?: string
  classes?: string[]
  busRoute?: string[]
  address?: string
  /** The guardian. */
  gName?: string
  tel?: string[]
}

export interface IdCards {
  /** The labels of the classes to choose from, by their ids. */
  clsList: Record<string, string>
  stdList: IdCard[]
  timestamp: Date
}

/** Followed by school code and user id, it leads to the same as a workbook. */
export const idCardsAddress = '/download-data/9/'
