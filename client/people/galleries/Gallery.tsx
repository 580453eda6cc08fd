import { nameIn } from '../../../contract/files.ts'
import { ImageGallery } from '../../core/caches.ts'
import { aurl } from '../../core/helpers.ts'
import { state } from '../../core/state.ts'
import { useSubscription } from '../../core/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { showLarge } from '../../kit/files/lightbox.ts'
import { SaveLink } from '../../kit/files/StoredFiles.tsx'
import { orPlaceholder } from '../../kit/Photo.tsx'
import { Missing } from '../../kit/states.tsx'

/** What the school shows to a student or a class. */
export const galleryFor = (id: string | undefined) =>
  id ? ImageGallery.find({ imgid: id, show: true }).flatMap(each => each.imglist.filter(item => item.vtype)) : []

/** Pictures and videos side by side; each opens large among the others. */
export function Gallery({ of, captions }: { of: ReturnType<typeof galleryFor>; captions?: boolean }) {
  const media = of.map(({ imgl, imgTitle }) => ({ src: imgl, title: imgTitle }))
  return (
    <ul class="grid grid-cols-[repeat(auto-fill,minmax(8.5rem,1fr))] gap-3">
      {of.map(({ imgl, imgTitle, vtype }, place) => (
        <li key={place}>
          <button
            type="button"
            class="block aspect-square w-full cursor-zoom-in overflow-hidden rounded-field bg-base-300"
            aria-label={imgTitle}
            onClick={() => void showLarge(media, place)}
          >
            <img
              src={vtype === 'image' ? aurl(imgl) : '/video-overlay.png'}
              alt=""
              loading="lazy"
              class="size-full object-cover"
              onError={orPlaceholder}
            />
          </button>
          <div class="flex min-h-10 items-center justify-center">
            {captions && <span class="wrap-anywhere grow py-1 text-sm">{imgTitle}</span>}
            {(vtype === 'image' || vtype === 'mp4') && <SaveLink src={imgl} filename={nameIn(imgl)} />}
          </div>
        </li>
      ))}
    </ul>
  )
}

/** The gallery of the class in context. */
export function ClassGallery() {
  const asked = useSubscription('imagesgallery', state.class)
  const shown = galleryFor(state.class)
  return shown.length ? (
    <Gallery of={shown} captions />
  ) : (
    <Missing of={asked}>{_('stdGallery_2', 'No Gallery')}</Missing>
  )
}
