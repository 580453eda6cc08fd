/*
 * Shows the stored pictures in the shared Repository frame and lets staff of the page copy an
 * address in one of three sizes. Each picture may have several copies, told apart by their
 * directive, and addressOf picks the one for the purpose: small for the card, large for the
 * lightbox. The add button opens the form of fileupF1, which inserts into the same cache.
 */
import { Images } from 'lucide-preact'
import type { Directive } from '../../../contract/files.ts'
import { copyText } from '../../core/device/clipboard.ts'
import { wholeAddress } from '../../core/navigation/links.ts'
import { aurl } from '../../core/school/helpers.ts'
import { ImagesC } from '../../core/service/caches.ts'
import { useTask } from '../../core/work/tasks.ts'
import { showLarge } from '../../kit/files/lightbox.ts'
import FileupF1 from './fileupF1.tsx'
import { Repository, type Stored } from './Repository.tsx'

/**
 * Falls back to the first copy where that size was not stored. With an imageLoadL copy alone,
 * Thumbnail gives the address of the original. There must be at least one copy.
 */
const addressOf = ({ copies }: Stored, directive: Directive) =>
  (copies.find(copy => copy.directive === directive) ?? copies[0]!).src

/**
 * The order here is the order in the menu, and the names serve as keys, so they must differ.
 */
const sizes: [name: string, directive: Directive][] = [
  ['Thumbnail', 'imageLoadS'],
  ['640x400', 'imageLoadM'],
  ['Original', 'imageLoadL'],
]

/** The school's pictures. */
export default function FileupCB() {
  return (
    <Repository
      title="School Image Repository"
      icon={Images}
      publication="filerepC"
      index="ImagesCIndex"
      remove="repdel1"
      cache={ImagesC}
      add={<FileupF1 button="Load Image" />}
      columns="grid-cols-2 sm:grid-cols-3"
      show={(picture, all) => (
        <button
          type="button"
          class="-mx-4 -mt-4 mb-1 cursor-zoom-in overflow-hidden rounded-t-box bg-base-200"
          onClick={() =>
            showLarge(
              all.map(each => ({ src: addressOf(each, 'imageLoadL'), title: each.entry.desc })),
              all.indexOf(picture),
            )
          }
        >
          <img
            class="aspect-video w-full object-cover"
            src={aurl(addressOf(picture, 'imageLoadS'))}
            alt={picture.copies[0]!.filename}
            loading="lazy"
          />
        </button>
      )}
      copy={picture => <CopyMenu of={picture} />}
    />
  )
}

function CopyMenu({ of }: { of: Stored }) {
  const copy = useTask(copyText, { done: 'Copied' })
  return (
    <details
      class="dropdown dropdown-top"
      onFocusOut={event => {
        // relatedTarget is what receives the focus. Moving between the menu's own buttons keeps it
        // open; leaving for another element, or for none, closes it.
        if (!event.currentTarget.contains(event.relatedTarget as Node)) event.currentTarget.open = false
      }}
      onKeyDown={event => {
        // Escape is taken only while the menu is open. When it is closed, the key passes on
        // untouched to whatever surrounds it.
        if (event.key !== 'Escape' || !event.currentTarget.open) return
        event.preventDefault()
        event.currentTarget.open = false
      }}
    >
      <summary class="btn btn-soft">Copy</summary>
      <ul class="menu dropdown-content z-10 mb-1 w-36 rounded-box border border-base-300 bg-base-100 shadow-lg">
        {sizes.map(([name, directive]) => (
          <li key={name}>
            <button
              type="button"
              class="min-h-10"
              onClick={event => {
                // A details element does not close by itself when something inside it is pressed.
                event.currentTarget.closest('details')!.open = false
                void copy(wholeAddress(addressOf(of, directive)))
              }}
            >
              {name}
            </button>
          </li>
        ))}
      </ul>
    </details>
  )
}
