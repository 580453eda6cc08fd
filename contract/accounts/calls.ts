import {
  answers,
  classId,
  form,
  id,
  listOf,
  longText,
  method,
  moment,
  object,
  oneOf,
  optional,
  pair,
  publication,
  school,
  studentId,
  text,
  textUpTo,
  unheeded,
  userId,
  was,
} from '../args.ts'
import { meant } from '../meant.ts'
import type { PickEntry } from '../setup/pickLists.ts'
import { type Analytics, BulkIds, type ClassIds, type LoginId, type OpenOwner, type UserLine } from './ids.ts'
import { uschema } from './user.ts'
import { accessReqS } from './workflow.ts'

const holder = oneOf('Student', 'Parent')
/** Whose the accounts are of which nobody knew it: said before an access changes, and stored with that. */
const owners = optional(listOf(object({ userId, student: studentId, contact: id })))

export const methods = {
  signIn: method([text, text]),
  /** Makes the account and signs it in. */
  signUp: method([object({ username: textUpTo(100), email: optional(text), password: text })]),
  /** Ends the sign-in of the connection, or that of a token which the client has left while there was no line. */
  signOut: method([optional(text)]),
  /** By which the push service knows the phone. It is said after each connection, and when there is another one. */
  pushId: method([textUpTo(4000)]),
  changePassword: method([text, text]),
  /** Sends a mail with a link to set a new password. Says nothing about whether the address is known. */
  forgotPassword: method([text]),
  /** `token` comes from that mail. */
  resetPassword: method([text, text]),
  /** By the token of a mail, and the password of the account. */
  verifyEmail: method([text, text]),
  sendVerificationEmail: method([text]),
  /** The school of the signed-in user; '0' when no school knows the user yet. */
  userschool: method([], answers<'0' | { schl: string }>()),
  /** Whether any of these presses of the asker was done: for a page that follows one which went too early. */
  wasDone: method([listOf(text)], answers<boolean>()),
  /** Asks whether a forced change of the password is over: only the new password ends it. */
  resetUserPwdFlg: method([]),
  /** Builds the role list of the signed-in user anew. */
  usrAList: method([]),

  /** The schools that can be asked for access. */
  schlList: method([], answers<{ schllist1: PickEntry[] }>()),
  /** Asks a school for access, asks for a code, or hands one in. Answers what is to be told. */
  accessOne: method([form(accessReqS)], answers<string>()),

  /** To which numbers and addresses of a child's contacts a code can go that shows who the asker is. */
  codeWays: method([], answers<{ value: string; label: string }[]>()),
  /** The accounts in use of which nobody knows whose they are; with a user name, or the id of a student's record, those alone. */
  openOwners: method([optional(text)], answers<OpenOwner[]>()),
  /** The same for an account that is to be for these students. Without its id, for a new one. */
  openOwnersFor: method([optional(userId), listOf(studentId)], answers<OpenOwner[]>()),
  /** The office's word on one: a student, and the contact that it belongs to. Answers what is to be told. */
  setOwner: method([userId, studentId, id], answers<string>()),
  /** Ends the access of a student's contact. */
  endAccess: method([studentId, id, owners]),
  /** Whether the asker's school may give roles to this account: it is one of its own, or has asked for access. */
  checkIdAdd: method([userId]),
  /**
   * What "change" does to whoever has these user names, when they are deleted or get these roles: an employee may work on under
   * another id.
   */
  whatEnds: method([listOf(text), optional(form(uschema))], answers<string>()),
  /** Stores who the account is in the school. What the record doesn't name, the account is not; with "slip", it never was. */
  'users.roleUpdate': method([form(uschema), was, optional(meant), owners]),
  /** Sets the password of an account that the asker looks after; both entries have to agree. */
  resetUsrInSchool: method([pair(text, text), text]),
  /** Gives such an account another user name, and another mail address unless that is empty. */
  renameUsrInSchool: method([text, text, text]),
  /** Deletes such an account. Its owner's access ends only with "change". Answers what is to be told. */
  deleteUsrInSchool: method([text, optional(meant), owners], answers<string>()),

  /** All accounts of the school. */
  getuserlistp: method([], answers<UserLine[]>()),
  /** Makes an account of the school, without roles: user name, mail address and password. */
  usrInSchool: method([listOf(text, 3)]),
  /** Makes these people choose a new password before anything else. Commas and line breaks part the user names. */
  usrForceResetPwd: method([longText]),

  getclsuserlist: method([classId, school], answers<ClassIds>()),
  /** Makes an account for a student or a parent: user name, mail address, password, and whose it is. */
  addUsrCls: method(
    [text, text, text, studentId, unheeded, holder, school, optional(id)],
    answers<LoginId & { pass: string }>(),
  ),
  /** Makes those that a class lacks. `msg` is markup, and the only place where their passwords ever stand. */
  addIdsForCls: method([classId, school, holder], answers<{ res: ClassIds; msg: string }>()),

  /** Reports in markup. An element of the class `btndel` offers to delete the user names in its `data-a1`. */
  usrrep: method([object({ school })], answers<string>()),
  usremprep: method([object({ school })], answers<string>()),
  usrstdrep: method([object({ school })], answers<string>()),
  /** Of one class; of all for "ALL", or without one. */
  usrclsrep: method([object({ school, cls: optional(classId) })], answers<string>()),
  usrAnalytics: method([school], answers<Analytics>()),

  /** The operator makes accounts or sets passwords, for all lines or for none. Answers what is to be told. */
  addUsr: method([form(BulkIds)], answers<string>()),
}

export const publications = {
  /**
   * Requests to the school's office: all of them for its administrators, else the own ones. From one moment up to, but not
   * including, another, and with a text in them. Without any of it, the own ones.
   */
  wrkflw: publication([optional(moment), optional(moment), optional(text)]),
  /** An account to which the asker's school may give roles, and its role record. */
  singleuserDataID: publication([userId]),
  /** The accounts of the school that were made or given roles last. */
  usrlst: publication([]),
  /** For the operator: the account of this user name, with its profile. */
  singleuserData: publication([text]),
}
