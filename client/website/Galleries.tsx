/*
 * Lays a school's pictures and videos out in titled panels, and lets a press open one large. Both
 * galleries hand their title and colours to one shared panel and fill it with their own tiles. For
 * pictures, one list feeds the tiles and the lightbox, so a tile's index is also its place in the
 * large view. Videos branch for each entry: an mp4 plays where it stands, and anything else shows
 * a still picture that opens alone in the lightbox.
 */
import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'
import type { SklImgGal, SklVidGal, SklVidGal1 } from '../../contract/website/webPage.ts'
import { aurl } from '../core/school/helpers.ts'
import { showLarge } from '../kit/files/lightbox.ts'
import type { Media } from '../kit/files/media.ts'
import { Video } from '../kit/files/Video.tsx'
import { Html } from '../kit/Html.tsx'
import { colours } from './looks.ts'

/** A picture that has its place before it is here, and keeps it when there is none. */
export const Picture = ({ of, alt = '', class: size }: { of: string | undefined; alt?: string; class: string }) =>
  of ? (
    <img src={aurl(of)} alt={alt} loading="lazy" class={`bg-base-300 object-cover ${size}`} />
  ) : (
    <span class={`block bg-base-300 ${size}`} />
  )

interface PanelProps {
  title: string | undefined
  looks: Pick<SklImgGal, 'panelTextColor' | 'panelHeadBackColor' | 'panelBodyColor'>
  class: string
  children: ComponentChildren
}

/**
 * The id from useId ties the section to its own heading, so several panels on one page keep
 * separate labels. The passed class only adds columns for wider windows: one column, and two from
 * 36rem, are set here.
 */
function Panel({ title, looks, class: columns, children }: PanelProps) {
  const id = useId()
  return (
    <section
      class="overflow-hidden rounded-box bg-base-100 text-base-content shadow-sm ring-1 ring-base-300"
      aria-labelledby={id}
    >
      <h3
        id={id}
        class="px-4 py-3 font-semibold text-lg"
        style={colours(looks.panelHeadBackColor, looks.panelTextColor)}
      >
        <Html of={title} />
      </h3>
      <div
        class={`grid grid-cols-1 gap-4 p-4 min-[36rem]:grid-cols-2 ${columns}`}
        style={colours(looks.panelBodyColor)}
      >
        {children}
      </div>
    </section>
  )
}

/**
 * Joins the words that are there and drops undefined and empty ones: 'Sports' with 'Day 1' gives
 * 'Sports – Day 1', and 'Sports' with undefined gives just 'Sports'.
 */
const titled = (src = '', ...words: (string | undefined)[]): Media => ({
  src,
  title: words.filter(Boolean).join(' – '),
})

/** Pictures in a panel. A press shows one large, and from there the others. */
export function PictureGallery({ of, height }: { of: SklImgGal; height: string }) {
  // The media list keeps the order and length of this array, because a button passes its index to
  // showLarge. Filtering only one of the two would open the wrong picture.
  const pictures = of.imglist ?? []
  const media = pictures.map(({ imgl, imgTitle, imgSlogan }) => titled(imgl, imgTitle, imgSlogan))
  return (
    <Panel title={of.imggalDesc} looks={of} class="min-[62rem]:grid-cols-4">
      {pictures.map(({ imgl, imgTitle }, index) => (
        <button
          key={index}
          type="button"
          class="grid cursor-zoom-in content-start gap-2 text-center"
          aria-label={imgTitle || `Picture ${index + 1}`}
          onClick={() => showLarge(media, index)}
        >
          <Picture of={imgl} class={`w-full rounded-field ${height}`} />
          {imgTitle}
        </button>
      ))}
    </Panel>
  )
}

export const VideoGallery = ({ of }: { of: SklVidGal }) => (
  <Panel title={of.videoDesc} looks={of} class="md:grid-cols-4">
    {of.videoLink?.map((video, index) => (
      <figure key={index} class="grid content-start gap-2 text-center">
        <Film {...video} />
        <figcaption>{video.vidTitle}</figcaption>
      </figure>
    ))}
  </Panel>
)

/** A file plays in its place; what stands on a video site opens large. */
function Film({ vtype, vidl, vidimgl, vidTitle, vidSlogan }: SklVidGal1) {
  // Any type but exactly 'mp4', an absent one too, takes the lightbox path below.
  if (vtype === 'mp4') return <Video src={vidl ?? ''} title={vidTitle} poster={vidimgl} />
  return (
    <button
      type="button"
      class="cursor-zoom-in"
      aria-label={vidTitle || 'Video'}
      onClick={() => showLarge([titled(vidl, vidTitle, vidSlogan)])}
    >
      <Picture of={vidimgl || '/video-overlay.png'} class="aspect-video w-full rounded-box" />
    </button>
  )
}
