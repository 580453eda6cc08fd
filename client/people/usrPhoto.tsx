/*
 * Opens the photo panel for the account in use and keeps the new picture's address in that user's
 * profile.
 */
import { displayName, user } from '../core/person/session.ts'
import { Users } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { PhotoPanel } from '../kit/files/PhotoPanel.tsx'

/** The signed-in person's own picture. */
export default function UsrPhoto() {
  // The `!` presumes someone is signed in.
  const id = account.value!
  return (
    <PhotoPanel
      about={displayName()}
      directive="cameraLoad"
      now={user.value?.profile?.picture}
      keep={({ src }) => Users.update(id, { set: { 'profile.picture': src } })}
    />
  )
}
