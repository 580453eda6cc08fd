/*
 * Asks twice for a new password, sends both entries with the username to resetUsrInSchool and
 * tells how it went.
 */
import { call } from '../core/connection.ts'
import { ask, tell, textOf } from '../core/notices.ts'

/** Sets another person's password. */
export async function resetPassword(username: string) {
  const typed = await ask({
    title: `Reset Password for ${username}`,
    text: 'Dont make it simple',
    inputs: [
      { label: 'New Password', type: 'password' },
      { label: 'Re-enter Password', type: 'password' },
    ],
    confirm: 'Reset Password',
    cancel: 'Cancel',
    refuse: ([password, again]) => (password === again ? undefined : "Passwords don't match"),
  })
  if (!typed) return
  try {
    // The two entries travel as one array, in the order asked. A rejected call skips the success
    // notice and lands in the catch.
    await call('resetUsrInSchool', typed as [string, string], username)
    void tell('HI...', 'Password reset!')
  } catch (error) {
    void tell('Oops...', `Something went wrong! ${textOf(error)}`)
  }
}
