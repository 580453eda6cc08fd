import type { School } from '../../../contract/setup/school.ts'

/** By field, what it is called; `true` where the schema says it well enough. */
export type Options = { [F in Exclude<keyof School, '_id' | 'blocked'>]?: string | true }

/** The school's settings, by tab and heading. */
export const optionGroups: Record<string, Record<string, Options>> = {
  General: {
    School: {
      currYear: 'Current academic year',
      nextYearStDt: true,
      optSklNewsletter: 'Show the newsletter',
      optSklDemography: 'Show the demography',
      optSklEnroll: 'Offer enrollment into groups',
      ptmlink: true,
    },
    Staff: {
      optSklAllowTeacherCreateId: 'Teachers may create, reset and delete the login ids of their classes’ families',
      optSklStdTeacher: 'Every teacher of a class may open its students',
      optSklTeachNoInfo: 'Teachers see the contact details of students',
      optSklTeacherShrNo: 'Only administrators change a shareable number',
    },
    'Daily check-in': {
      optSklHappy: 'Ask how people feel',
      optSklCovid: 'Ask the health questions',
      optSklHappyParm1: true,
      optSklHappyParm2: true,
    },
    Library: {
      optSklLib: 'Open the library to all users',
      optSklLib1: 'Days for which a book is lent',
      optSklLib2: 'Days for which a reserved book is held',
    },
  },
  Families: {
    'Students see': {
      optSklStudentReview: 'Their reviews',
      optSklStudentAcheive: 'Their achievements',
      optSklStudentResults: 'Their results',
      optSklStudentAttendence: 'Their attendance',
      optSklStudentFee: 'Their fees',
      optSklStudentPickInfo: 'Their pickup information',
      optSklStudentMedical: 'Their medical records',
    },
    'Student information': {
      optSklStudentInfo: 'Students may edit it',
      optSklPStudentInfo: 'Parents may edit it',
      optSklPhotoUpd: 'Families may change the photo',
      optSklPStudentPickInfo: 'Parents see the pickup information',
    },
    'Class lists': {
      optSklPhoto: 'Families see the photos of classmates',
      optSklPhotoHide: 'Families see only their own child',
    },
  },
  Messages: {
    Sending: {
      msgApprove: 'Messages need approval',
    },
    Parents: {
      optSklMsgParentClass: 'Parents may write to the class',
      optSklMsgParentTeacher: 'Parents may write to the class teachers',
      optSklMsgParentSchool: 'Parents may write to the management',
      optSklMsgParentComment: 'Parents may comment',
    },
    Students: {
      optSklMsgStudentClass: 'Students may write to the class',
      optSklMsgStudentTeacher: 'Students may write to the class teachers',
      optSklMsgStudentSchool: 'Students may write to the management',
      optSklMsgStudentComment: 'Students may comment',
    },
    'Chat channel': { telegramkey: true, telegramchannel: true },
  },
  Fees: {
    Paying: {
      optSklFee: 'Show fees to families',
      optSklFeePartial: 'Allow part payments',
      masterFeeDef: true,
      masterFeePay: true,
    },
    'Payment gateway': { pcloudsecret: true, pcloudkey: true, pcloudadd: true },
    Uniform: { orderOpenDt: true, orderCloseDt: true },
  },
  Website: {
    Site: { optSklMini: 'Use the mini site', ownUrl: true, ownUrlLink: true },
    Logos: { pcloudlogo: true, reportlogo: true, certlogo: true, pcloudlogofav: true },
    'Search engines': { seotitle: true, seodesc: true, seourl: true, seometa: true },
    'Social links': { facebook: true, youtube: true, twitter: true, whatsapp: true, insta: true },
  },
  Lists: {
    Choices: { masterEmpCat: true, masterEmpDsg: true, masterClsCat: true },
  },
  Tags: {
    'Tag provider': { tcode: true, tscode: true, tapi: true, tapikey: true, turl: true },
  },
  Other: {
    'Kept for the service; no screen goes by them': {
      mailsend: true,
      smsuser: true,
      smsLimit: true,
      masterClsList: true,
      status: 'Status (1/0)',
      optSklLib3: 'Library number 3',
      optSklNotifyAll: 'Notify everybody',
      optSklMsgParent: 'Parents use messages',
      optSklMsgParentMsg: 'Parents may write messages',
      optSklMsgStudent: 'Students use messages',
      optSklMsgStudentMsg: 'Students may write messages',
      optSklStudentAttendenceMsg: 'Send messages about absence',
      optSklMsgTeacher: 'Teachers send messages',
      optSklTeacherShrData: 'Share the data of teachers',
      optSklMsgHW: 'Send messages about homework',
      optSklMsgCW: 'Send messages about classwork',
    },
  },
}
