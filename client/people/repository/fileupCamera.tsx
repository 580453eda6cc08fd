/*
 * Takes a photo and records its address in the school's repository through cameraload.
 */
import { useSignal } from '@preact/signals'
import { call } from '../../core/service/connection.ts'
import { PhotoPanel } from '../../kit/files/PhotoPanel.tsx'

/** A photo for the school's repository. */
export default function FileupCamera() {
  const last = useSignal<string | undefined>(undefined)
  return (
    <PhotoPanel
      about="for the School Image Repository"
      directive="avatarLoad"
      now={last.value}
      keep={async ({ src }) => {
        // Must succeed before the photo counts as the current one; if it throws, the earlier one
        // stays.
        await call('cameraload', src)
        last.value = src
      }}
    />
  )
}
