/*
 * Keeps the cards of events and handbooks together with their pictures, which administrators write
 * and others read once a card is shown. One test decides who sees a card, both in the read rule
 * and when a single card is asked for. The lists carry only the short fields of a tile; the longer
 * text comes with the single card.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import { cardProblem, type EventCard, shelves } from '../../contract/planning/cards.ts'
import { CardPictures, EventCards } from '../../contract/planning/kinds.ts'
import { type Context, type Handlers, only, refuseFor, signedIn, staff, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { created } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'

/**
 * The read rule and the lists share these fields, so one added here reaches every signed-in reader
 * of a shown card.
 */
const tile = ['subtype', 'targetFor', 'showHide', 'sortOrder', 'cardTitle', 'cardImage', 'cardDesc'] as const

/**
 * A hidden card passes for nobody, staff included. A shown one of "Events" is for all; of the
 * others, those not meant for students are for staff only.
 */
const isShownTo = ({ is }: Context, { showHide, subtype, targetFor }: EventCard) =>
  !!showHide && (subtype === 'Events' || targetFor === 'Student' || is(staffRoles))

export const rules = [
  rule(EventCards, {
    read: [
      { who: ['admin'] },
      { who: 'signedIn', if: isShownTo, fields: [...tile, 'mainDesc', 'imggalDesc', 'img_url'] },
    ],
    write: ['admin'],
    fixed: ['subtype', 'createdDt', 'creationID', 'creationBy'],
    check: (_, card) => refuseFor(cardProblem(card)),
    // The values of birth are laid over what the writer sent, so a new card is hidden even if it
    // came with showHide true. Later saves renew only who changed it and when.
    stamp(context, _, before) {
      const { creationId: id, creationBy: name, creationDate: at } = created(context)
      const born = { createdDt: at, creationID: id, creationBy: name, showHide: false, status: false }
      return { ...(!before && born), modiDt: at, modiID: id, modiBy: name }
    },
  }),

  rule(CardPictures, {
    read: ['admin'],
    insert: ['admin'],
    check({ store }, { parentId, attachURL }) {
      store.need(EventCards, parentId)
      if (!attachURL?.length) throw wrong('Choose at least one picture.')
    },
    stamp(context) {
      const { creationId, creationBy, creationDate } = created(context)
      return { creationID: creationId, creationBy, creationDt: creationDate }
    },
  }),
]

export const methods: Handlers = {
  getevent: signedIn((context, id) => {
    // A card that is missing and one that isn't shown give the same answer. This holds for
    // administrators too, who reach hidden cards through their subscription.
    const card = context.store.get(EventCards, id)
    return card && isShownTo(context, card) ? card : undefined
  }),
}

const tilesOn = (shelf: keyof typeof shelves) => [
  records(EventCards, shelves[shelf], { fields: ['type', 'schoolID', ...tile] }),
]

export const publications: Publishers = {
  schoolsotherevent: only(['admin'])((_, _school, _id) => [
    records(EventCards, { _id }),
    records(CardPictures, { parentId: _id }),
  ]),
  schoolothereventlist: signedIn(() => tilesOn('events')),
  schoolotheronboardinglist: signedIn(() => tilesOn('handbook')),
  schoolempotheronboardinglist: staff(() => tilesOn('staffHandbook')),
}
