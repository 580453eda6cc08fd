import type { Cache, Doc } from '../collections.ts'
import { group, record, yesNo } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

/** The pages on which people find what they are told of. */
export const noticePages = {
  fees: '/stdFeeInfo',
  feeDesk: '/feemgmt',
  homework: '/clsHomeWorkStdDisp',
  quiz: '/quizMainClsStdListOne',
  classwork: '/clsWorkonestd/:record',
  classworkOfClass: '/clsWorkoneteach/:record',
  diary: '/stdDiary',
  meetings: '/dash1',
  meetingNotes: '/onemainstafftile',
  event: '/eventmgmtone',
  bus: '/clsGPSshowMain',
  pickUps: '/pickShow',
  review: '/stdReviews',
  praise: '/stdBadges',
  health: '/infirmStd',
  checkUp: '/MedicalShow1/:record',
  infirmary: '/infirmmain',
  medicalEvents: '/infirmadmin',
  library: '/libForAll',
  tasks: '/todolist',
  timetable: '/timetablemgmt',
  marks: '/inputResults',
  report: '/inputResultsOne/:record',
  campaign: '/campaignlaunch/:record',
  approval: '/approveMsg',
  student: '/stdInfo',
  classes: '/classupdate',
  classStudents: '/class1main',
  group: '/classUpdateDirect/:record',
  request: '/reqaccessOne/:record',
  userIds: '/usersmgmt',
  attendance: '/stdAttendence',
  studentLeave: '/clsLeaveApprovals',
  studentLeaves: '/managestdleave',
  staffLeave: '/staffLeaveRequetMain',
  staffLeaves: '/viewleavesapplications',
  staffAttendance: '/staffAttendance',
  uniform: '/uniformentry',
  uniforms: '/dressmgmt',
  helpAsked: '/gdffeedback',
} as const

/** One of these pages, and what it has to know: ids of records. */
export interface NoticePage {
  page: keyof typeof noticePages
  class?: string
  student?: string
  employee?: string
  record?: string
}

/** Tells one person of a message ("inAppMsg"), or reminds of something to come ("inAppMsgR"). */
export interface InAppNotice extends Doc {
  userId: string
  schoolId: string
  courier: 'inAppMsg' | 'inAppMsgR'
  read: boolean
  timestamp: Date
  /** The record that it tells of, or which parts of it. Who can't see that, or no longer, isn't told either. */
  about?: { cache: Cache; id: string; parts?: string[] }
  /** Set once a device has arranged for the reminder to show. */
  media?: { onsite?: { sent?: boolean } }
  data: {
    post?: {
      /** The message it is about. */
      msgid?: string
      /** What else pressing it opens. */
      opens?: NoticePage
      sub?: string
      msg: string
      from?: string
      cdate?: Date
      /** The moment that a reminder is for, and from when to when the event lasts. */
      tdate?: Date
      stdt?: Date
      endt?: Date
    }
  }
}

const NoticeMarks = record({ read: yesNo(), media: group(record({ onsite: group(record({ sent: yesNo() })) })) })

export const Notices = kind('Notifications', {}, 'schoolId', shaped<InAppNotice>(NoticeMarks))
