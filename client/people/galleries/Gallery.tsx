/*
 * Shows the pictures and videos of a student or class as a grid of tiles. galleryFor reads the
 * galleries marked to show from the cache and flattens them into one list, which Gallery draws.
 * Films play in their tile, while the other items become thumbnails that open the lightbox.
 * ClassGallery joins these steps for the class in state.
 */
import { nameIn } from '../../../contract/files.ts'
import type { ImgGal1 } from '../../../contract/people/pictures.ts'
import { state } from '../../core/person/state.ts'
import { aurl } from '../../core/school/helpers.ts'
import { ImageGallery } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { showLarge } from '../../kit/files/lightbox.ts'
import { SaveLink } from '../../kit/files/StoredFiles.tsx'
import { Video } from '../../kit/files/Video.tsx'
import { orPlaceholder } from '../../kit/Photo.tsx'
import { Missing } from '../../kit/states.tsx'

/** What the school shows to a student or a class. */
export const galleryFor = (id: string | undefined) =>
  id ? ImageGallery.find({ imgid: id, show: true }).flatMap(each => each.imglist.filter(item => item.vtype)) : []

/** Pictures and videos side by side. A film plays in its place; the others open large, to be leafed through. */
export function Gallery({ of, captions }: { of: ImgGal1[]; captions?: boolean }) {
  // Films are left out, so a place in the lightbox differs from the place in the grid. For image,
  // mp4, image, the third tile opens at index 1.
  const large = of.filter(item => item.vtype !== 'mp4')
  // indexOf compares by identity, so item must be the very object from `of`, not a copy; otherwise
  // it gives -1.
  const show = (item: ImgGal1) => void showLarge(large.map(mediaOf), large.indexOf(item))
  return (
    <ul class="grid grid-flow-dense grid-cols-[repeat(auto-fill,minmax(min(8.5rem,45%),1fr))] gap-3">
      {of.map((item, index) => (
        <li key={index} class={item.vtype === 'mp4' ? 'col-span-2' : ''}>
          {item.vtype === 'mp4' ? (
            <Video key={item.imgl} {...mediaOf(item)} poster="/video-overlay.png" />
          ) : (
            <Thumbnail of={item} onPress={() => show(item)} />
          )}
          <div class="flex min-h-10 items-center justify-center">
            {captions && <span class="wrap-anywhere grow py-1 text-sm">{item.imgTitle}</span>}
            {(item.vtype === 'image' || item.vtype === 'mp4') && (
              <SaveLink src={item.imgl} filename={nameIn(item.imgl)} />
            )}
          </div>
        </li>
      ))}
    </ul>
  )
}

const mediaOf = ({ imgl, imgTitle }: ImgGal1) => ({ src: imgl, title: imgTitle })

/**
 * The button carries the title as its aria-label, so the image's alt stays empty and the title is
 * not read out twice. Only an 'image' shows its own address; other types get the overlay picture.
 */
const Thumbnail = ({ of: { imgl, imgTitle, vtype }, onPress }: { of: ImgGal1; onPress: () => void }) => (
  <button
    type="button"
    class="block aspect-square w-full cursor-zoom-in overflow-hidden rounded-field bg-base-300"
    aria-label={imgTitle}
    onClick={onPress}
  >
    <img
      src={vtype === 'image' ? aurl(imgl) : '/video-overlay.png'}
      alt=""
      loading="lazy"
      class="size-full object-cover"
      onError={orPlaceholder}
    />
  </button>
)

/** The gallery of the class in context. */
export function ClassGallery() {
  // The subscription's handle serves only the empty state; the items themselves come from the
  // cache by way of galleryFor.
  const asked = useSubscription('imagesgallery', state.class)
  // Without a class this is an empty list, so Missing is shown.
  const shown = galleryFor(state.class)
  return shown.length ? (
    <Gallery of={shown} captions />
  ) : (
    <Missing of={asked}>{_('stdGallery_2', 'No Gallery')}</Missing>
  )
}
