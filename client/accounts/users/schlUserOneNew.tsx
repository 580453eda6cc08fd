/*
 * Shows what can be done with one account, chosen by `id`. The user name comes from the `Users`
 * cache and feeds the buttons for resetting, renaming and deleting, while `RoleForm` gets the bare
 * id and works apart from that lookup. Opened without an id, the page adds a link to the list.
 */
import { KeyRound, PencilLine, UserCog } from 'lucide-preact'
import { go } from '../../core/navigation/router.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { Users } from '../../core/service/caches.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { renaming, resetting } from './accountActions.ts'
import { DeleteId } from './DeleteId.tsx'
import { RoleForm } from './RoleForm.tsx'

/** One account of the school: its roles, its password, its end. */
export default function SchlUserOneNew({ id }: { id?: string }) {
  // While the cache has no such record this is undefined, which hides the buttons but not the form
  // below.
  const username = Users.findOne(id)?.username
  return (
    <Page title="User Update" icon={UserCog}>
      {username && (
        <div class="flex flex-wrap gap-2">
          <ActionButton label="Reset Password" icon={KeyRound} look="soft" {...resetting(username)} />
          <ActionButton label="Rename" icon={PencilLine} look="soft" {...renaming(username)} />
          <DeleteId username={username} after={backToList} />
        </div>
      )}
      <Card>
        <RoleForm userId={id} />
      </Card>
      {!id && (
        <a class="link link-primary justify-self-center" href="/usersmgmt">
          Manage UserIds
        </a>
      )}
    </Page>
  )
}

/**
 * Given to `DeleteId` as `after`: the panel shows the very account concerned, so it closes before
 * the list opens.
 */
function backToList() {
  slidePanel.closePanel()
  go('/usersmgmt')
}
