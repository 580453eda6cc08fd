export interface WellbeingMethods {
  /** Brings the profile's list of campaigns to answer up to date. */
  chkcampPresent(now: Date): void
}

/** What the daily check-in asks, and about whom. */
export interface CheckIn {
  stdHappyChk: boolean
  staffHappyChk: boolean
  stdCovidChk: boolean
  staffCovidChk: boolean
  student1: boolean
  student2: boolean
  student3: boolean
  staff: boolean
  type1?: 'Student' | 'Staff' | 'Parent' | 'StaffParent'
  gdfDt?: string
  gdfFlgType?: Half
  studentId1?: string
  studentName1?: string
  classes1?: string[]
  studentId2?: string
  studentName2?: string
  classes2?: string[]
  studentId3?: string
  studentName3?: string
  classes3?: string[]
  staffId?: string
  staffName?: string
}

/** Before and after the lessons. */
export type Half = 'Pre' | 'Post'
