/*
 * Builds the reading pages for three shelves of cards, a list and a single-card page for each.
 * Both factories take a shelf and look up its title, icon, publication and addresses in one table,
 * so the pages differ only by that entry. A list subscribes and then reads its cards from the
 * SchoolOther cache; selecting a tile goes to the shelf's page with the card's _id as record, and
 * the reader asks for the card under state.record.
 */
import { BookOpenText, BookUser, PartyPopper } from 'lucide-preact'
import { shelves } from '../../../contract/planning/cards.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing, WayTo } from '../../kit/states.tsx'
import { CardPage, CardTile } from './CardFaces.tsx'

const readers = {
  events: {
    // A function, so that the text is looked up at each render and not once when the module loads.
    title: () => _('schleventlist_1', 'Events & Celebrations'),
    icon: PartyPopper,
    publication: 'schoolothereventlist',
    list: '/schleventlist',
    page: '/showschleventlistone',
  },
  handbook: {
    title: () => _('schlonboardlist_1', 'School Handbook & Information'),
    icon: BookOpenText,
    publication: 'schoolotheronboardinglist',
    list: '/schlonboardlist',
    page: '/showschlonboardlistone',
  },
  staffHandbook: {
    title: () => _('schlemponboardlist_1', 'Staff/Employee Handbook & Information'),
    icon: BookUser,
    publication: 'schoolempotheronboardinglist',
    list: '/schlemponboardlist',
    page: '/showschlemponboardlistone',
  },
} as const

/**
 * The shelves of the contract set the keys, so a shelf added there needs an entry in readers too.
 */
type Shelf = keyof typeof shelves

/**
 * Call this at module level, not while rendering: each call makes a new component function, and
 * Preact would remount the page for it.
 */
export const cardList = (shelf: Shelf) =>
  function CardList() {
    const { title, icon, publication, page } = readers[shelf]
    const asked = useSubscription(publication)
    // The shelf's own conditions are spread last, so they would win over type or schoolID if they
    // named them. Cards come in ascending sortOrder.
    const cards = SchoolOther.find(
      { type: 'sklevent', schoolID: state.school, ...shelves[shelf] },
      { sort: { sortOrder: 1 } },
    )
    return (
      <Page title={title()} icon={icon}>
        {shelf === 'staffHandbook' && (
          <p class="text-base-content/70 italic">
            {_('schlemponboardlist_2', 'Important Information for staff/employee')}
          </p>
        )}
        {cards.length ? (
          <div class="grid grid-cols-[repeat(auto-fill,minmax(200px,1fr))] gap-3">
            {cards.map(card => (
              <CardTile key={card._id} of={card} onRead={() => go(linkTo(page, { record: card._id }))} />
            ))}
          </div>
        ) : (
          <Missing of={asked} />
        )}
      </Page>
    )
  }

export const cardReader = (shelf: Shelf) =>
  function CardReader() {
    const { title, icon, list } = readers[shelf]
    // One card is asked for by its id here, without the list's subscription or the cache, so the
    // page does not depend on the list having been opened. Until there is a value, Missing stands
    // in and offers the way back to the list.
    const card = useAnswer('getevent', state.record)
    return (
      <Page title={title()} icon={icon}>
        {card.value ? (
          <CardPage of={card.value} />
        ) : (
          <Missing of={card} rows={6}>
            {_('noData', 'No Data available')} <WayTo href={list}>Choose from the list</WayTo>
          </Missing>
        )}
      </Page>
    )
  }
