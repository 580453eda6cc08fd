import {
  answers,
  classId,
  form,
  id,
  method,
  moment,
  object,
  optional,
  pair,
  publication,
  school,
  text,
  textUpTo,
  unheeded,
  userId,
} from '../args.ts'
import type { PickEntry } from '../setup/pickLists.ts'
import { uschema } from './user.ts'
import { accessReqS } from './workflow.ts'

export const methods = {
  signIn: method([text, text]),
  /** Makes the account and signs it in. */
  signUp: method([object({ username: textUpTo(100), email: optional(text), password: text })]),
  signOut: method([]),
  changePassword: method([text, text]),
  /** Sends a mail with a link to set a new password. Says nothing about whether the address is known. */
  forgotPassword: method([text]),
  /** `token` comes from that mail. */
  resetPassword: method([text, text]),
  verifyEmail: method([text]),
  sendVerificationEmail: method([text]),
  /** The school of the signed-in user; '0' when no school knows the user yet. */
  userschool: method([], answers<'0' | { schl: string }>()),
  /** Asks whether a forced change of the password is over: only the new password ends it. */
  resetUserPwdFlg: method([]),
  /** Builds the role list of the signed-in user anew. */
  usrAList: method([]),

  /** The schools that can be asked for access. */
  schlList: method([], answers<{ schllist1: PickEntry[] }>()),
  /** Asks a school for access, asks for a code, or hands one in. Answers what is to be told. */
  accessOne: method([form(accessReqS)], answers<string>()),
  /** Puts a student into a class or group. Who does it and when, the service knows itself. */
  addEnrollAuto: method([school, classId, optional(text), id, unheeded, unheeded, unheeded, unheeded]),

  /** Whether the asker's school may give roles to this account: it is one of its own, or has asked for access. */
  checkIdAdd: method([userId]),
  /** Stores who the account is in the school. What the record doesn't name, the account is not. */
  'users.roleUpdate': method([form(uschema)]),
  /** Sets the password of one of the school's accounts; both entries have to agree. */
  resetUsrInSchool: method([pair(text, text), text]),
  /** Deletes one of the school's accounts. Answers what is to be told. */
  deleteUsrInSchool: method([text], answers<string>()),
}

export const publications = {
  /**
   * Requests to the school's office: all of them for its administrators, else the own ones. From one moment up to, but not
   * including, another, and with a text in them. Without any of it, the own ones.
   */
  wrkflw: publication([optional(moment), optional(moment), optional(text)]),
  /** An account to which the asker's school may give roles, and its role record. */
  singleuserDataID: publication([userId]),
}
