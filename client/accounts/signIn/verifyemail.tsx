import { useEffect } from 'preact/hooks'
import { go, place } from '../../core/navigation/router.ts'
import { call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { AccountForm, Note } from './AccountForm.tsx'

/** Confirms an address by the token of a mailed link, or asks for it. */
export default function Verifyemail() {
  const { token } = place.value.query
  const verify = useTask(async (given: string) => {
    await call('verifyEmail', given)
    toast.success('Your email address is confirmed.', 'Done!')
    go('/')
  })
  useEffect(() => {
    if (token) void verify(token)
  }, [token])
  return (
    <AccountForm
      title="Verify your Email"
      fields={[{ name: 'token', label: 'Code from the mail', autocomplete: 'one-time-code' }]}
      submit="Verify"
      work={({ token: typed = '' }) => verify(typed.trim())}
    >
      <a class="link link-hover text-center text-sm" href="/send-again">
        Send the mail again
      </a>
      <Note>Contact your school if you face issues</Note>
    </AccountForm>
  )
}
