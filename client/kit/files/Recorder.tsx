/*
 * Offers to record a video, either through the device's own camera program or in the page with
 * Studio. Studio waits for the camera's video element, then `start` gathers a chunk each second.
 * Pressing Stop and nearing `most` both lead to `onstop`, which closes the studio and hands over
 * the file.
 */
import { useSignal } from '@preact/signals'
import { Square, Video } from 'lucide-preact'
import { useEffect } from 'preact/hooks'
import { Button } from '../Button.tsx'
import { useOpen } from '../DialogButton.tsx'
import { Camera, hasCameraProgram } from './Camera.tsx'
import { FileButton } from './FileButton.tsx'

/** The first plays everywhere; not every browser can make it. */
const formats = [
  ['video/mp4;codecs=avc1.42E01E,mp4a.40.2', 'mp4'],
  ['video/webm;codecs=vp8,opus', 'webm'],
] as const

/** Records a video with the device's camera, at most so many bytes of it. */
export function Recorder({ most, onVideo }: { most: number; onVideo: (video: File) => void }) {
  const studio = useOpen()
  if (hasCameraProgram())
    return (
      <FileButton accept="video/*" capture="environment" onFiles={([file]) => onVideo(file!)}>
        <Video size={18} /> Record
      </FileButton>
    )
  if (!studio.shown)
    return (
      <Button look="soft" onClick={studio.open}>
        <Video size={18} /> Record
      </Button>
    )
  return <Studio most={most} onVideo={onVideo} onClose={studio.close} />
}

function Studio({ most, onVideo, onClose }: Parameters<typeof Recorder>[0] & { onClose: () => void }) {
  const camera = useSignal<HTMLVideoElement | undefined>(undefined)
  const recorder = useSignal<MediaRecorder | undefined>(undefined)
  const seconds = useSignal(0)
  useEffect(
    () => () => {
      // A recorder also stops when its tracks end. Without its handler, a recording left behind by
      // a closed studio is not handed over.
      if (recorder.peek()) recorder.peek()!.onstop = null
    },
    [],
  )

  const start = () => {
    // If neither format is reported as supported, webm is tried all the same.
    const [mimeType, ending] = formats.find(([type]) => MediaRecorder.isTypeSupported(type)) ?? formats[1]
    const making = new MediaRecorder(camera.value!.srcObject as MediaStream, {
      mimeType,
      videoBitsPerSecond: 1_500_000,
    })
    const parts: Blob[] = []
    let size = 0
    // Runs once per chunk, so `seconds` counts chunks. With `most` at 20,000,000 the recording
    // stops at the first chunk that brings the size above 19,000,000. The last chunk arrives after
    // the stop, when the state is no longer 'recording', so `stop` is not called again.
    making.ondataavailable = ({ data }) => {
      parts.push(data)
      size += data.size
      seconds.value++
      // The next second has to fit in too.
      if (size > most - 1_000_000 && making.state === 'recording') making.stop()
    }
    // The stop event follows the last chunk, so `parts` is complete. The file's type loses its
    // codecs: 'video/webm;codecs=vp8,opus' becomes 'video/webm'.
    making.onstop = () => {
      onClose()
      onVideo(new File(parts, `Video.${ending}`, { type: mimeType.split(';')[0] }))
    }
    // Without the interval of 1000 ms the data would come in one piece at the end, and neither the
    // clock nor the size limit would work.
    making.start(1000)
    // This swaps Start for Stop, so a second recording can't begin beside the first.
    recorder.value = making
  }

  return (
    <div class="grid gap-3">
      <Camera sound onReady={ready => (camera.value = ready)} />
      {recorder.value ? (
        <Button look="error" onClick={() => recorder.value!.stop()}>
          <Square size={18} /> Stop
          <span class="tabular-nums">
            {Math.floor(seconds.value / 60)}:{String(seconds.value % 60).padStart(2, '0')}
          </span>
        </Button>
      ) : (
        <div class="flex gap-2">
          <Button class="grow" disabled={!camera.value} onClick={start}>
            <Video size={18} /> Start
          </Button>
          <Button look="ghost" onClick={onClose}>
            Cancel
          </Button>
        </div>
      )}
    </div>
  )
}
