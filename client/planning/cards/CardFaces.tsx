/*
 * Draws an event card in two sizes: `CardTile` is the short form for lists, with the description
 * cut to seven lines, and `CardPage` shows the full text with its pictures. The tile doesn't open
 * the page itself but leaves that to `onRead`. In both, a picture that fails to load is handled by
 * `orPlaceholder`.
 */
import type { EventCard } from '../../../contract/planning/cards.ts'
import { openLinkRule, wholeAddress } from '../../core/navigation/links.ts'
import { aurl } from '../../core/school/helpers.ts'
import { Button } from '../../kit/Button.tsx'
import { showLarge } from '../../kit/files/lightbox.ts'
import { Html } from '../../kit/Html.tsx'
import { orPlaceholder } from '../../kit/Photo.tsx'

/** A card as it stands in a list. */
export const CardTile = ({ of, onRead }: { of: EventCard; onRead?: () => void }) => (
  <article class="card-box wrap-anywhere relative flex flex-col gap-2 text-sm" aria-label={of.cardTitle}>
    {of.cardImage && (
      <img src={aurl(of.cardImage)} alt="" class="h-37.5 w-full rounded-field object-cover" onError={orPlaceholder} />
    )}
    <h2 class="font-semibold text-base">{of.cardTitle}</h2>
    <p class="line-clamp-7">{of.cardDesc}</p>
    <Button look="ghost" class="-mr-2 mt-auto -mb-2 self-end text-primary" onClick={onRead}>
      Read more...
    </Button>
  </article>
)

/**
 * Made once and shared by both pieces of HTML on the page, so links in the text and in the
 * gallery's caption follow the same rule.
 */
const openLinks = openLinkRule({ leave: ['#', '#a'], meetings: true })

/** All of a card. */
export function CardPage({ of: { cardTitle, mainDesc, imggalDesc, img_url = [] } }: { of: EventCard }) {
  // Without `img_url` the list is empty, and the caption goes along with the pictures. The same
  // array feeds the thumbnails and `showLarge`, so `index` points at the same picture in both. The
  // alt text counts from one: index 0 of three reads '1 of 3'.
  const pictures = img_url.map(src => ({ src: wholeAddress(src) }))
  return (
    <article class="card-box grid grid-cols-1 gap-3">
      <h2 class="wrap-anywhere font-bold text-lg">{cardTitle}</h2>
      <Html of={mainDesc} class="overflow-x-auto" onClick={openLinks} />
      {pictures.length > 0 && (
        <>
          <Html of={imggalDesc} class="font-semibold" onClick={openLinks} />
          <div class="grid grid-cols-[repeat(auto-fill,minmax(190px,1fr))] gap-2">
            {pictures.map(({ src }, index) => (
              <button key={src} type="button" class="cursor-zoom-in" onClick={() => showLarge(pictures, index)}>
                <img
                  src={src}
                  alt={`${cardTitle}, ${index + 1} of ${pictures.length}`}
                  loading="lazy"
                  class="aspect-3/2 w-full rounded-field object-cover"
                  onError={orPlaceholder}
                />
              </button>
            ))}
          </div>
        </>
      )}
    </article>
  )
}
