import { passwordProblem } from '../../../contract/accounts/user.ts'
import { call } from '../../core/service/connection.ts'
import { type Action, asking } from '../../core/work/actions.ts'

export const oops = ['Oops...', 'Something went wrong! '] as const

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
      refuse: (again, [password]) => (again === password ? undefined : "Passwords don't match"),
    },
  ]),
  run: ([password = '', again = '']) => call('resetUsrInSchool', [password, again], username),
  done: ['HI...', 'Password reset!'],
  failed: oops,
})
