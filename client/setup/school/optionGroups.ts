import type { School } from '../../../contract/setup/school.ts'

/** The school's settings, by tab and heading. */
export const optionGroups: Record<string, Record<string, (keyof School)[]>> = {
  General: {
    School: ['currYear', 'nextYearStDt', 'optSklNewsletter', 'optSklDemography', 'optSklEnroll', 'ptmlink'],
    Staff: ['optSklAllowTeacherCreateId', 'optSklStdTeacher', 'optSklTeachNoInfo', 'optSklTeacherShrNo'],
    'Daily check-in': ['optSklHappy', 'optSklCovid', 'optSklHappyParm1', 'optSklHappyParm2'],
    Library: ['optSklLib', 'optSklLib1', 'optSklLib2'],
  },
  Families: {
    'Students see': [
      'optSklStudentReview',
      'optSklStudentAcheive',
      'optSklStudentResults',
      'optSklStudentAttendence',
      'optSklStudentFee',
      'optSklStudentPickInfo',
      'optSklStudentMedical',
    ],
    'Student information': ['optSklStudentInfo', 'optSklPStudentInfo', 'optSklPhotoUpd', 'optSklPStudentPickInfo'],
    'Class lists': ['optSklPhoto', 'optSklPhotoHide'],
  },
  Messages: {
    Sending: ['msgApprove'],
    Parents: ['optSklMsgParentClass', 'optSklMsgParentTeacher', 'optSklMsgParentSchool', 'optSklMsgParentComment'],
    Students: ['optSklMsgStudentClass', 'optSklMsgStudentTeacher', 'optSklMsgStudentSchool', 'optSklMsgStudentComment'],
    'Chat channel': ['telegramkey', 'telegramchannel'],
  },
  Fees: {
    Paying: ['optSklFee', 'optSklFeePartial', 'masterFeeDef', 'masterFeePay'],
    'Payment gateway': ['pcloudsecret', 'pcloudkey', 'pcloudadd'],
    Uniform: ['orderOpenDt', 'orderCloseDt'],
  },
  Website: {
    Site: ['optSklMini', 'ownUrl', 'ownUrlLink'],
    Logos: ['pcloudlogo', 'reportlogo', 'certlogo', 'pcloudlogofav'],
    'Search engines': ['seotitle', 'seodesc', 'seourl', 'seometa'],
    'Social links': ['facebook', 'youtube', 'twitter', 'whatsapp', 'insta'],
  },
  Lists: {
    Choices: ['masterEmpCat', 'masterEmpDsg', 'masterClsCat'],
  },
  Tags: {
    'Tag provider': ['tcode', 'tscode', 'tapi', 'tapikey', 'turl'],
  },
  Other: {
    'Kept for the service; no screen goes by them': [
      'mailsend',
      'smsuser',
      'smsLimit',
      'masterClsList',
      'status',
      'optSklLib3',
      'optSklNotifyAll',
      'optSklMsgParent',
      'optSklMsgParentMsg',
      'optSklMsgStudent',
      'optSklMsgStudentMsg',
      'optSklStudentAttendenceMsg',
      'optSklMsgTeacher',
      'optSklTeacherShrData',
      'optSklMsgHW',
      'optSklMsgCW',
    ],
  },
}
