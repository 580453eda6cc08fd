/*
 * Presents up to four cards of the school's website, first as tiles and further down as full
 * sections. A tile and its section share the card's field name, which serves as the section's id
 * and as the target to scroll to. The tiles are rendered in two forms, compact buttons and large
 * articles, and the screen's width decides through CSS which one shows.
 */
import type { SklWeb, SklWebCard } from '../../contract/website/webPage.ts'
import { _ } from '../core/texts/index.ts'
import { Html } from '../kit/Html.tsx'
import { Picture, PictureGallery } from './Galleries.tsx'
import { colours, lengthOf } from './looks.ts'
import { Section, showSection } from './Section.tsx'

/**
 * The order here is the order on the page. The literal types let web[name] be read as a card.
 */
const names = ['cards1', 'cards2', 'cards3', 'cards4'] as const
/**
 * Drops cards that aren't set but keeps each name with its card. With only cards1 and cards3
 * filled, the second tile still leads to cards3, which a position in the list would not give.
 */
const cardsOf = (web: SklWeb) => names.flatMap(name => (web[name] ? [{ name, card: web[name] }] : []))

/** What the school is proud of, each leading to its part of the page. */
export const CardTiles = ({ web }: { web: SklWeb }) => (
  <nav class="mx-auto max-w-6xl px-7 md:px-10 py-6">
    <div class="grid grid-cols-1 gap-3 min-[36rem]:grid-cols-2 md:hidden">
      {cardsOf(web).map(({ name, card }) => (
        <button
          key={name}
          type="button"
          class="rounded-box px-4 py-3 text-left"
          style={colours(card.backgroundColor, card.textColor)}
          onClick={() => showSection(name)}
        >
          <Html class="truncate font-semibold [&_*]:inline" of={card.title} />
          <Html class="truncate [&_*]:inline" of={card.content} />
        </button>
      ))}
    </div>
    <div class="hidden grid-cols-4 gap-4 md:grid">
      {cardsOf(web).map(({ name, card }) => (
        <LargeTile key={name} {...card} onPress={() => showSection(name)} />
      ))}
    </div>
  </nav>
)

/**
 * A picture takes 150px of the default 350px at the usual root font size, so the text is cut to
 * two lines beside it and to six without it. The button is placed from the bottom edge, whatever
 * the length of the text.
 */
const LargeTile = ({ onPress, ...card }: SklWebCard & { onPress: () => void }) => (
  <article
    class="relative overflow-hidden rounded-box shadow-md"
    style={{ height: lengthOf(card.size) ?? '350px', ...colours(card.backgroundColor, card.textColor) }}
  >
    {card.image && <Picture of={card.image} class="h-37.5 w-full" />}
    <div class="px-4 py-3">
      <h3 class="font-bold text-lg">
        <Html class="truncate [&_*]:inline" of={card.title} />
      </h3>
      <Html class={`[&_*]:inline ${card.image ? 'line-clamp-2' : 'line-clamp-6'}`} of={card.content} />
    </div>
    <button type="button" class="btn absolute bottom-5 left-4" onClick={onPress}>
      {_('skl2_4', 'Go To')}
    </button>
  </article>
)

/** More about each of them. */
export const CardSections = ({ web }: { web: SklWeb }) => (
  <>
    {cardsOf(web).map(({ name, card }) => (
      <Section key={name} id={name} title={card.title} background={card.sbackgroundColor}>
        <Sklccardcomponent {...card} />
      </Section>
    ))}
  </>
)

/**
 * The galleries are keyed by position, and a card without any shows just its text.
 */
const Sklccardcomponent = ({ cardMainMsg, cardGal }: SklWebCard) => (
  <>
    <Html class="mx-auto w-full max-w-3xl" of={cardMainMsg} />
    {cardGal?.map((gallery, index) => (
      <PictureGallery key={index} of={gallery} height="h-37.5" />
    ))}
  </>
)
