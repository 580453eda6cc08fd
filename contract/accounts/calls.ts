export interface NewAccount {
  username: string
  email?: string
  password: string
}

export interface AccountMethods {
  signIn(nameOrEmail: string, password: string): void
  /** Makes the account and signs it in. */
  signUp(account: NewAccount): void
  signOut(): void
  changePassword(old: string, next: string): void
  /** Sends a mail with a link to set a new password. Says nothing about whether the address is known. */
  forgotPassword(email: string): void
  /** `token` comes from that mail; without one, the signed-in user's own password is set. */
  resetPassword(token: string | undefined, password: string): void
  verifyEmail(token: string): void
  sendVerificationEmail(email: string): void
  /** The school of the signed-in user; '0' when no school knows the user yet. */
  userschool(): '0' | { schl: string }
  /** Ends the forced change of the password. */
  resetUserPwdFlg(): void
  /** Builds the role list of the signed-in user anew. */
  usrAList(): void
}
