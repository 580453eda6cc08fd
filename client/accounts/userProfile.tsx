/*
 * Lets people change their own name and place, opens the panel for a new photo and warns about an
 * address that isn't confirmed. The draft is the link between the parts: the effect may put the
 * device's position into it, the form shows and edits it, and only submitting writes the change to
 * the user record.
 */
import { UserRound } from 'lucide-preact'
import { useEffect } from 'preact/hooks'
import { SchemaUser } from '../../contract/accounts/user.ts'
import { writePosition } from '../../contract/position.ts'
import { currentPosition } from '../core/device/position.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { displayName, user } from '../core/person/session.ts'
import { Users } from '../core/service/caches.ts'
import { Button } from '../kit/Button.tsx'
import { useDraft } from '../kit/form/draft.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Photo } from '../kit/Photo.tsx'

/** What people keep of their own account: full name, place and photo. */
export default function UserProfile() {
  // Made here and not left to the form, because the effect below needs to reach it as well.
  const draft = useDraft()
  // Who has no place yet is offered the one where the device is; the map shows it before it is saved.
  useEffect(() => {
    // Looked at twice: now, so that the device isn't asked for nothing, and again when the
    // position arrives, so that a place entered meanwhile isn't overwritten. If the position can't
    // be had, the field just stays empty.
    const place = draft.at('profile.location.loc')
    if (!place.peek())
      currentPosition().then(
        at => place.peek() ?? draft.offer('profile.location.loc', writePosition(at)),
        () => {},
      )
  }, [])
  // Takes the first address not yet verified, so several of them still give one warning.
  const unconfirmed = user.value?.emails?.find(each => !each.verified)?.address
  return (
    <Page title="Your Profile Update!" icon={UserRound}>
      {unconfirmed && (
        <p class="alert alert-warning alert-soft">
          <span>
            {unconfirmed} is not confirmed as your address. Until it is, no mail can help you when you forget your
            password.{' '}
            <a class="link" href="/send-again">
              Confirm it
            </a>
          </span>
        </p>
      )}
      <Card>
        <div class="mb-5 flex flex-wrap items-end gap-4">
          <Photo of={user.value?.profile?.picture} name={displayName()} class="size-36 rounded-box text-4xl" />
          <Button look="soft" onClick={() => slidePanel.showPanel('usrPhoto')}>
            Take photo
          </Button>
        </div>
        <RecordForm
          schema={SchemaUser}
          fields={['profile.userName', 'profile.location.loc']}
          record={user.value}
          draft={draft}
          save={(change, { _id }) => Users.update(_id, change)}
          submit="Update"
          done="Your profile has been updated"
          failed="Some problem with Data entered or System "
        />
      </Card>
    </Page>
  )
}
