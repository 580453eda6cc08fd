/*
 * Shows the student's gallery as a page of equal square tiles. The student's id in state.ssel goes
 * both to the subscription and to galleryFor, whose list Gallery draws. Pressing a tile opens the
 * lightbox at that item, films included.
 */
import { Images } from 'lucide-preact'
import { nameIn } from '../../contract/files.ts'
import { ImageGallery } from '../core/caches.ts'
import { aurl } from '../core/helpers.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { showLarge } from '../kit/files/lightbox.ts'
import { SaveLink } from '../kit/files/StoredFiles.tsx'
import { Page } from '../kit/Page.tsx'
import { orPlaceholder } from '../kit/Photo.tsx'
import { Missing } from '../kit/states.tsx'

/** The pictures and videos that the school shows to the student in context. */
export default function StdGallery() {
  // Needed for the empty state only; the tiles come from the cache.
  const asked = useSubscription('imagesgallery', state.ssel)
  const shown = galleryFor(state.ssel)
  return (
    <Page title={_('stdGallery_0', 'Gallery')} icon={Images}>
      {shown.length ? <Gallery of={shown} /> : <Missing of={asked}>{_('stdGallery_2', 'No Gallery')}</Missing>}
    </Page>
  )
}

/**
 * Joins the items of the galleries found into one list and drops those without a type. Two
 * galleries with two and three items, one of them untyped, give four.
 */
export const galleryFor = (id: string | undefined) =>
  ImageGallery.find({ imgid: id, show: true }).flatMap(each => each.imglist.filter(item => item.vtype))

/** Pictures and videos side by side; each opens large among the others. */
export function Gallery({ of }: { of: ReturnType<typeof galleryFor> }) {
  // Has the same length and order as `of`, so a tile's place is also its place in the lightbox.
  // Filtering one of them alone would open the wrong item.
  const media = of.map(({ imgl, imgTitle }) => ({ src: imgl, title: imgTitle }))
  return (
    <ul class="grid grid-cols-[repeat(auto-fill,minmax(7rem,1fr))] gap-3">
      {of.map(({ imgl, imgTitle, vtype }, place) => (
        <li key={place} class="grid justify-items-center">
          <button
            type="button"
            class="aspect-square w-full overflow-hidden rounded-field bg-base-300"
            onClick={() => void showLarge(media, place)}
          >
            <img
              src={vtype === 'image' ? aurl(imgl) : '/video-overlay.png'}
              alt={imgTitle}
              loading="lazy"
              class="size-full object-cover"
              onError={orPlaceholder}
            />
          </button>
          {(vtype === 'image' || vtype === 'mp4') && <SaveLink src={imgl} filename={nameIn(imgl)} />}
        </li>
      ))}
    </ul>
  )
}
