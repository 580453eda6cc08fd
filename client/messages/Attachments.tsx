import { nameIn } from '../../contract/files.ts'
import type { Message } from '../../contract/messages/message.ts'
import { wholeAddress } from '../core/navigation/links.ts'
import { showLarge } from '../kit/files/lightbox.ts'
import { kindOf } from '../kit/files/media.ts'
import { SaveLink, StoredFiles } from '../kit/files/StoredFiles.tsx'
import { filesIn, type Kept } from '../kit/files/stored.ts'
import { Video } from '../kit/files/Video.tsx'

/** Old records hold one plain address in place of the list. */
const attached = ({ attachURL }: Pick<Message, 'attachURL'>) => filesIn(attachURL as Kept | undefined)

/** The files that came with a message or another record, to open and to save. */
export function Attachments({ of: record }: { of: Pick<Message, 'attachURL'> }) {
  const files = attached(record)
  if (!files.length) return null
  return (
    <div>
      <p class="text-base-content/70 text-sm">Attachments for the message:</p>
      <StoredFiles files={files} />
    </div>
  )
}

/** The same as films to play. */
export const AttachedVideos = ({ of: message }: { of: Message }) => (
  <div class="flex flex-wrap gap-3 empty:hidden">
    {attached(message).map(({ src, filename }) => (
      <div key={src} class="w-[200px]">
        <Video src={src} title={filename} />
        <SaveLink src={src} filename={filename} />
      </div>
    ))}
  </div>
)

/** The film or recording that a message links to. */
export function LinkedMedia({ of: { vl, vtype = '' } }: { of: Message }) {
  if (!vl || !wholeAddress(vl)) return null
  return (
    <div class="w-full max-w-[400px]">
      {['mp4', 'mp3'].includes(vtype) ? (
        <Video src={vl} poster="/video-overlay.png" />
      ) : (
        <button type="button" aria-label="Play the video" onClick={() => showLarge([{ src: vl }])}>
          <img src="/video-overlay.png" alt="" class="rounded-box" />
        </button>
      )}
      {kindOf(vl) !== 'site' && <SaveLink src={vl} filename={nameIn(vl)} />}
    </div>
  )
}
