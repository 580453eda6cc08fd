/*
 * Puts the written texts on three shelves of sample cards. Each entry becomes a card, and where it
 * names pictures also a record that holds them, tied to the card by parentId. Ids and sort order
 * follow from the place in the list, so moving an entry changes both.
 */
import { type EventCard, shelves } from '../../contract/planning/cards.ts'
import { CardPictures, EventCards } from '../../contract/planning/kinds.ts'
import { created } from '../core/rights/writer.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'

/**
 * Pictures are file names without their ending, and the first is the card's cover; more overrides
 * the defaults of the card.
 */
type Written = [title: string, short: string, long: string, pictures: string[], more?: Partial<EventCard>]

// biome-ignore format: a card to a line or two
const written: Record<keyof typeof shelves, Written[]> = {
  events: [
    ['Sports day', 'Four houses, twenty races and a very close relay.',
      'The day began with the march of the four houses. Every child ran at least once, and the parents lost the tug of war again.', ['Sports day', 'Football', 'Sailing']],
    ['Science fair', 'Sixty experiments, from volcanoes to a filter for lake water.',
      'Classes 5 to 8 explained their work to more than four hundred visitors. The filter goes on to the district’s fair.', ['Science fair', 'Lake water', 'Computer room']],
    ['Annual day', 'Plays, songs and prizes.', 'The programme is still being written.', ['Annual day', 'Music room'], { showHide: false, status: false }],
  ],
  handbook: [
    ['The school day', 'When we begin, eat and go home.',
      'The gate opens at 7:40 and the assembly begins at 8:00. Lessons end at 14:00, on Saturdays at 11:00. Whoever comes late signs in at the office.', ['School by the lake', 'First class']],
    ['Fees and payments', 'How and when to pay, and what is paid back.',
      'Fees are paid for each term, here or at the desk. A payment that was made twice is returned within ten working days.', []],
    ['Going by bus', 'Five rules for a safe ride.',
      'Be at the stop five minutes early, wait until the bus stands still, stay seated, keep the aisle free, and cross only behind the bus.', ['New bus']],
  ],
  staffHandbook: [
    ['Your first week', 'Keys, people and where to find things.',
      'The office hands you your keys and your tag. A colleague of your subject sits in on a lesson, and you in one of theirs.', ['Library week']],
  ],
}

export function cards({ add, as, at }: Sample) {
  // The cards spell the field creationID, so it is renamed here to fit the shorthand below;
  // creation and last change share one writer and moment.
  const { creationId: creationID, creationBy, creationDate } = created(as('principal'), at(-30))
  for (const shelf of ['events', 'handbook', 'staffHandbook'] as const)
    for (const [index, [cardTitle, cardDesc, long, names, more]] of written[shelf].entries()) {
      const _id = `GRN-card-${shelf}-${index + 1}`
      const large = names.map(name => sampleFile(`${name}.jpg`, 'imageLoadL'))
      // The shelf's own fields come before the status and more comes last, which is how the annual
      // day can turn the status off. Sort orders run 01, 02 and so on within a shelf.
      add(EventCards, {
        _id,
        schoolID: 'GRN',
        ...shelves[shelf],
        status: true,
        sortOrder: `0${index + 1}`,
        intRef: cardTitle,
        cardTitle,
        cardDesc,
        mainDesc: `<p>${cardDesc}</p><p>${long}</p>`,
        cardImage: large[0]?.src,
        img_url: large.map(file => file.src),
        imggalDesc: 'In pictures',
        createdDt: creationDate,
        creationID,
        creationBy,
        modiDt: creationDate,
        modiID: creationID,
        modiBy: creationBy,
        ...more,
      })
      // A card without pictures, such as the one about fees, has neither cover nor picture record.
      if (!large.length) continue
      // Each picture is listed twice, as it is and with the directive imageLoadS, so two pictures
      // give four entries.
      add(CardPictures, {
        _id: `${_id}-pictures`,
        schoolID: 'GRN',
        parentId: _id,
        caption: cardTitle,
        creationDt: creationDate,
        creationID,
        creationBy,
        attachURL: large.flatMap(file => [file, { ...file, directive: 'imageLoadS' }]),
      })
    }
}
