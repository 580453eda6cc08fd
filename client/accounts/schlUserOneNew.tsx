/*
 * Lets an administrator change an account's roles, reset its password or delete it. The two
 * buttons need the username, so they appear once the account is in the cache, while the role form
 * works from the id alone.
 */
import { KeyRound, Trash2, UserCog } from 'lucide-preact'
import { Users } from '../core/caches.ts'
import { call } from '../core/connection.ts'
import { confirm, tell, textOf } from '../core/notices.ts'
import { go } from '../core/router.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { Button } from '../kit/Button.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { resetPassword } from './accountTools.ts'
import { RoleForm } from './RoleForm.tsx'

/** One account of the school: its roles, its password, its end. */
export default function SchlUserOneNew({ id }: { id?: string }) {
  const username = Users.findOne(id)?.username
  return (
    <Page title="User Update" icon={UserCog}>
      {username && (
        <div class="flex flex-wrap gap-2">
          <Button look="soft" onClick={() => resetPassword(username)}>
            <KeyRound size={18} />
            Reset Password
          </Button>
          <Button look="ghost" class="text-error" onClick={() => remove(username)}>
            <Trash2 size={18} />
            Delete
          </Button>
        </div>
      )}
      <Card>
        <RoleForm userId={id} />
      </Card>
    </Page>
  )
}

async function remove(username: string) {
  if (!(await confirm('Are you sure?', 'You will not be able to recover this!', 'Yes, delete it!'))) return
  try {
    // The server's reply is awaited before the message is built, so a refusal jumps to `catch`
    // with the panel still open and the page unchanged. The message itself isn't awaited: the
    // panel closes and the list opens behind it.
    void tell('Deleted!', await call('deleteUsrInSchool', username))
    slidePanel.closePanel()
    go('/usersmgmt')
  } catch (error) {
    void tell('Error!', `You are not allowed to delete - ${textOf(error)}`)
  }
}
