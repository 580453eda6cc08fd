/*
 * Describes two things the office can do to another's account, renaming it and setting its
 * password, as actions for a button to carry out. In both, the answers collected by ask are what
 * run receives and sends to the server.
 */
import { passwordProblem, usernameProblem } from '../../../contract/accounts/user.ts'
import { call } from '../../core/service/connection.ts'
import { type Action, asking } from '../../core/work/actions.ts'
import { ask, oops } from '../../core/work/notices.ts'

/** All that was written under a misspelt id stays with it. */
export const renaming = (username: string): Action<string[]> => ({
  // A cancelled dialog is turned into undefined, the sign for no answer.
  ask: async () =>
    (await ask({
      title: `Rename ${username}`,
      inputs: [{ label: 'Username', value: username }, { label: 'New email (leave empty to keep the present one)' }],
      confirm: 'Rename',
      cancel: 'Cancel',
      // Only the name is checked before sending; the email goes on as typed.
      refuse: ([name = '']) => usernameProblem(name),
    })) ?? undefined,
  run: ([next = '', email = '']) => call('renameUsrInSchool', username, next, email),
  // The new name is taken from what was typed, not from the server's answer.
  done: (_, [next]) => `The user id is now ${next}.`,
  failed: oops,
})

/** Sets another person's password. */
export const resetting = (username: string): Action<string[]> => ({
  ask: asking.inSteps([
    {
      title: `Reset Password for ${username}`,
      text: 'Dont make it simple',
      type: 'password',
      refuse: passwordProblem,
    },
    {
      title: 'Re-enter Password',
      type: 'password',
      // The answers of the earlier steps come as the second argument, so this compares with the
      // first password.
      refuse: (again, [password]) => (again === password ? undefined : "Passwords don't match"),
    },
  ]),
  run: ([password = '', again = '']) => call('resetUsrInSchool', [password, again], username),
  done: ['HI...', 'Password reset!'],
  failed: oops,
})
