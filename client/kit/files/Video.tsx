import { useSignal } from '@preact/signals'
import { wholeAddress } from '../../core/navigation/links.ts'
import { aurl } from '../../core/school/helpers.ts'
import { frameOf, type Media } from './media.ts'

/** A video that plays in its place, whether it is a file or stands on one of the known video sites. */
export function Video({ src, title = 'Video', poster }: Media & { poster?: string }) {
  const failed = useSignal(false)
  const frame = frameOf(src)
  const shape = 'aspect-video w-full rounded-box bg-black'
  if (frame)
    return (
      <iframe
        class={shape}
        src={frame}
        title={title}
        allow="fullscreen; picture-in-picture; encrypted-media"
        loading="lazy"
        referrerPolicy="strict-origin-when-cross-origin"
      />
    )
  const address = wholeAddress(src)
  if (failed.value)
    return (
      <p class={`grid place-content-center p-4 text-center text-white ${shape}`}>
        This video can’t be shown here.
        {address && (
          <a class="link" href={address} target="_blank" rel="noopener noreferrer">
            Open it by itself
          </a>
        )}
      </p>
    )
  return (
    // biome-ignore lint/a11y/useMediaCaption: what people load has no captions
    <video
      class={shape}
      src={address}
      title={title}
      poster={poster && aurl(poster)}
      controls
      playsInline
      preload={poster ? 'none' : 'metadata'}
      onError={() => (failed.value = true)}
    />
  )
}
