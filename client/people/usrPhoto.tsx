import { Users } from '../core/caches.ts'
import { account } from '../core/connection.ts'
import { displayName, user } from '../core/session.ts'
import { PhotoPanel } from '../kit/files/PhotoPanel.tsx'

/** The signed-in person's own picture. */
export default function UsrPhoto() {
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
