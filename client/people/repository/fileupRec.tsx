/*
 * Records a video, sends it to storage and enters its address in the school's repository. The
 * recorder hands the video to send, which moves it under the videoLoad directive, and the stored
 * address then goes to the file task. That task registers it and sets `last`, from which the
 * player and the copy button work.
 */
import { useSignal } from '@preact/signals'
import { Video as VideoIcon } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { directives } from '../../../contract/files.ts'
import { copyText } from '../../core/device/clipboard.ts'
import { wholeAddress } from '../../core/navigation/links.ts'
import { call } from '../../core/service/connection.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { Recorder } from '../../kit/files/Recorder.tsx'
import { SendingRow } from '../../kit/files/SendingRow.tsx'
import { send } from '../../kit/files/send.ts'
import { Files } from '../../kit/files/underWay.tsx'
import { Video } from '../../kit/files/Video.tsx'
import { Card, Page } from '../../kit/Page.tsx'

/** A video for the school's repository. */
export default function FileupRec() {
  const last = useSignal('')
  // Order matters: if videoload fails, `last` keeps the earlier video and no success is announced.
  const file = useTask(async (src: string) => {
    await call('videoload', src)
    last.value = wholeAddress(src)
    // A browser may refuse the clipboard here. That does not undo the load: the toast merely
    // leaves out the words about the clipboard, and the button below can still copy.
    const copied = await copyText(last.value).then(
      () => 'URL loaded to Clipboard and ',
      () => '',
    )
    toast.success(`${copied}loaded to school repository ${last.value}`, 'success')
  })
  const copy = useTask(copyText, { done: 'Copied' })
  // Its row says what went wrong.
  const arrive = useTask(() => files.settled().catch(() => false))
  // One instance must outlive redraws, or the rows of videos under way would be lost.
  const files = useMemo(() => new Files(), [])
  return (
    <Page title="Record Video and Load" icon={VideoIcon}>
      <Card>
        <div class="grid gap-4">
          {last.value && <Video src={last.value} />}
          <ul class="empty:hidden">
            {files.moving.value.map(one => (
              <SendingRow key={one.file.lastModified} of={one} />
            ))}
          </ul>
          <Recorder
            most={directives.videoLoad.size}
            onVideo={video => {
              send(files.of(''), video, [{ directive: 'videoLoad' }], ([stored]) => void file(stored!.src))
              void arrive()
            }}
          />
          <Button look="soft" disabled={!last.value} onClick={() => copy(last.value)}>
            Copy to Clipboard
          </Button>
        </div>
      </Card>
    </Page>
  )
}
