import { useSignal } from '@preact/signals'
import { useEffect, useRef } from 'preact/hooks'

/** Phones bring a better camera program than a page can be: a file input opens it. */
export const hasCameraProgram = () => matchMedia('(pointer: coarse)').matches

/** Why a camera can't be had, in words that say what to do. */
const reasons: Record<string, string> = {
  NotAllowedError: 'The camera may not be used. Allow it for this page in the browser’s settings.',
  NotFoundError: 'This device has no camera.',
  NotReadableError: 'Another program uses the camera. Close it and try again.',
}
const textOf = (error: unknown) =>
  reasons[(error as Error)?.name] ?? 'The camera can’t be used here. Choose a file instead.'

/** What the camera sees, for as long as it is drawn. */
export function Camera({ sound = false, onReady }: { sound?: boolean; onReady: (video: HTMLVideoElement) => void }) {
  const video = useRef<HTMLVideoElement>(null)
  const problem = useSignal<string | undefined>(undefined)

  useEffect(() => {
    let gone = false
    let stream: MediaStream | undefined
    const stop = () => {
      for (const track of stream?.getTracks() ?? []) track.stop()
    }
    const start = async () => {
      stream = await navigator.mediaDevices.getUserMedia({ video: { width: { ideal: 1280 } }, audio: sound })
      if (gone) return stop()
      video.current!.srcObject = stream
      await video.current!.play()
      onReady(video.current!)
    }
    start().catch(error => {
      if (!gone) problem.value = textOf(error)
    })
    return () => {
      gone = true
      stop()
    }
  }, [])

  if (problem.value)
    return (
      <p class="alert alert-error alert-soft" role="alert">
        {problem.value}
      </p>
    )
  // Its own sound would come back through the microphone.
  return <video ref={video} class="aspect-video w-full rounded-box bg-black" muted playsInline />
}
