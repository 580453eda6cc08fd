/*
 * Describes the record of a school, from its contacts, texts and links to its switches and the
 * settings for payments and uniform orders. One list of fields feeds the form, the `School` type
 * and the stored kind, so a field added to the list reaches all three. The names of the switches
 * are keys elsewhere too: the table in features.ts refers to them, and `isOn` looks them up on the
 * record by name. A switch renamed here must be renamed there, and values stored under the old
 * name would no longer be found.
 */
import type { Doc } from '../collections.ts'
import { soon } from '../days.ts'
import { gateways } from '../fees/payments.ts'
import {
  day,
  hidden,
  lines,
  list,
  number,
  place,
  type RecordOf,
  record,
  required,
  rich,
  text,
  yesNo,
} from '../fields.ts'
import { kind, shaped } from '../kind.ts'

/**
 * One entry of the school's `contact` list. No field is required, so readers must expect gaps, and
 * `type` is plain text: "Main" and "Others" are what its label suggests, not the only values that
 * can turn up.
 */
const Bcontact = record({
  mainContact: text('Contact Name'),
  mainContactPhone: text('Phone'),
  mainContactMobile: text('Mobile'),
  role: text('Role'),
  mailID: text('Mail ID'),
  type: text('Contact Type (Main/Others)'),
})

/** A switch of the school. One that was never set is neither on nor off: each has its own meaning then. */
const onOff = () => yesNo('', { input: 'radio' })

/**
 * A switch that was never set must stay unset, because `isOn` uses `??` to tell it from one set to
 * false. A missing `optSklLib` counts as off, a missing `optSklNewsletter` as on since it stands
 * in `onFromTheStart`, and a stored false is off for both. `msgApprove` and `ptmlink` are read the
 * same way, though `onOff` doesn't make them. `status` is text, so "0" is truthy and has to be
 * compared. `pcloudsecret` takes one of the `gateways`, while the key goes in `pcloudkey`, which
 * is marked secret.
 */
export const SchemasschoolForm = record({
  status: text('1/0'),
  contact: list(Bcontact, 'School Contacts Information'),
  address: text('School Address'),
  schoolName: text('School Name'),
  announce: rich('Message for mail and webapp', 400),
  schooltime: rich('Common School Timetable', 400),
  schooldress: rich('Uniform Information', 400),
  currYear: required(text()),
  nextYearStDt: day('Next academic year begins on', soon),
  /** The year that begins on that day. The server says it. */
  nextYear: text('', hidden),
  smsuser: text('SMS sender ID'),
  smsLimit: number('SMS Limit'),
  msgApprove: yesNo(),
  mailsend: text('MailID to be shown on mails'),
  ownUrl: yesNo('Do you want to use your existing website for About School'),
  ownUrlLink: text('External Website of School'),

  optSklNotifyAll: onOff(),
  optSklNewsletter: onOff(),
  optSklDemography: onOff(),
  optSklMini: onOff(),
  optSklMsgParent: onOff(),
  optSklMsgParentClass: onOff(),
  optSklMsgParentTeacher: onOff(),
  optSklMsgParentSchool: onOff(),
  optSklMsgParentMsg: onOff(),
  optSklMsgParentComment: onOff(),
  optSklMsgStudent: onOff(),
  optSklMsgStudentClass: onOff(),
  optSklMsgStudentTeacher: onOff(),
  optSklMsgStudentSchool: onOff(),
  optSklMsgStudentMsg: onOff(),
  optSklMsgStudentComment: onOff(),
  optSklStudentReview: onOff(),
  optSklStudentAcheive: onOff(),
  optSklStudentResults: onOff(),
  optSklStudentAttendence: onOff(),
  optSklStudentAttendenceMsg: onOff(),
  optSklStudentFee: onOff(),
  optSklStudentMedical: onOff(),
  optSklStudentPickInfo: onOff(),
  optSklStudentInfo: onOff(),
  optSklPStudentPickInfo: onOff(),
  optSklPStudentInfo: onOff(),
  optSklAllowTeacherCreateId: required(onOff()),
  optSklMsgTeacher: onOff(),
  optSklStdTeacher: onOff(),
  optSklTeacherShrNo: onOff(),
  optSklTeacherShrData: onOff(),
  optSklHappy: onOff(),
  optSklHappyParm1: text('Collect twice a day - pre and post class (default twice)', {
    input: 'select',
    choices: [
      { value: 'twice', label: 'Twice' },
      { value: 'once', label: 'Once - Pre Class' },
    ],
  }),
  optSklHappyParm2: text('Make data collection mandatory or optional (default mandatory)', {
    input: 'select',
    choices: [
      { value: 'man', label: 'Mandatory' },
      { value: 'opt', label: 'Optional' },
    ],
  }),
  optSklCovid: onOff(),
  optSklLib: onOff(),
  optSklLib1: number(),
  optSklLib2: number(),
  optSklLib3: number(),
  optSklMsgHW: onOff(),
  optSklMsgCW: onOff(),
  optSklEnroll: onOff(),
  optSklFee: onOff(),
  optSklFeePartial: onOff(),
  optSklPhoto: onOff(),
  optSklPhotoHide: onOff(),
  optSklPhotoUpd: onOff(),
  optSklTeachNoInfo: onOff(),

  seotitle: text('Seo Title'),
  seodesc: text('Seo Description'),
  seourl: text('Seo URL'),
  seometa: text('Seo Meta tags in JSON string array'),
  pcloudkey: text('Gateway Key Parms', { secret: true }),
  pcloudsecret: text('Gateway Name', { input: 'select', choices: gateways }),
  pcloudadd: text('Gateway Additional Info'),
  telegramkey: text('Key', { secret: true }),
  telegramchannel: text('ChannelId'),
  pcloudlogo: text('Logo'),
  reportlogo: text('Report Logo'),
  certlogo: text('Certificate Logo'),
  pcloudlogofav: text('Favicon'),
  facebook: text('Facebook link'),
  youtube: text('YouTube link'),
  twitter: text('Twitter link'),
  whatsapp: text('Whatsapp link'),
  insta: text('Instagram link'),
  ptmlink: yesNo('Show PTM link to Staff'),
  orderOpenDt: day('Start Date for placing Uniform Order'),
  orderCloseDt: day('Last Date for placing Uniform Order', { notBefore: 'orderOpenDt' }),
  tcode: text('Tag Company Code'),
  tscode: text('Tag School Code'),
  tapi: text('Tag Company API URL'),
  tapikey: text('Tag Company API key(Not used)', { secret: true }),
  turl: text('Tag Company URL'),
  masterEmpCat: lines('Employee Category (Separated by Comma)'),
  masterEmpDsg: lines('Employee Designation (Separated by Comma)'),
  masterClsCat: lines('Group Categories(Separated by Comma)'),
  masterClsList: lines('Department List(Separated by Comma)'),
  masterFeeDef: lines('Message for Fee Defaulter'),
  masterFeePay: lines('Message for Fee Payment'),
  location: place('Choose School Location'),
})

/** One school; its id is the school code. */
export type School = RecordOf<typeof SchemasschoolForm> &
  Doc & {
    /** The service operator has closed the school: all its pages lead to "/blocked". */
    blocked?: boolean
  }
/**
 * The empty condition narrows nothing, as `School` isn't shared between types the way
 * `SchoolOther` is, and `_id` stands where other kinds name `schoolID`. The type is given to
 * `shaped` outright because it is wider than the form: `blocked` has no field there, so the form
 * doesn't offer it.
 */
export const Schools = kind('School', {}, '_id', shaped<School>(SchemasschoolForm))
