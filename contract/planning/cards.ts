import {
  choice,
  files,
  hidden,
  lines,
  list,
  moment,
  type RecordOf,
  record,
  required,
  rich,
  text,
  yesNo,
} from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

export const mostPictures = 12

export const SchlEventCard = record({
  schoolID: required(text('', hidden)),
  intRef: required(text('Title for Internal Reference')),
  cardTitle: required(text('Card Title')),
  subtype: required(
    choice('Type', [
      { value: 'Events', label: 'Events Card' },
      { value: 'OnBoarding', label: 'Onboarding Card' },
    ]),
  ),
  targetFor: choice(
    'Targeted For',
    [
      { value: 'Staff', label: 'Staff/Employee' },
      { value: 'Student', label: 'Parents/Students' },
    ],
    { when: { subtype: 'OnBoarding' }, missing: true },
  ),
  cardDesc: lines('Card Description', 7),
  mainDesc: rich('Long Write up', 300),
  /** These two hold addresses of the large copies of the card's gallery. */
  cardImage: text('Select one image'),
  img_url: list(text(), 'Select Images', { max: mostPictures }),
  imggalDesc: lines('Image Gallery Description', 3),
  sortOrder: text('', { hint: 'Cards stand in the order of the alphabet: write 01, 02 … 10.' }),
  showHide: yesNo('Show this Card to users'),
  /** Whether it is complete. It is only for its writers to know. */
  status: yesNo(),
  createdDt: moment('', hidden),
  creationID: text('', hidden),
  creationBy: text('', hidden),
  modiDt: moment('', hidden),
  modiID: text('', hidden),
  modiBy: text('', hidden),
})

/** A card about an event, or a page of a handbook. */
export const EventCards = kind('SchoolOther', { type: 'sklevent' }, 'schoolID', SchlEventCard)
export type EventCard = RecordOfKind<typeof EventCards>

/** Which cards stand in each of the readers' lists. */
export const shelves = {
  events: { subtype: 'Events', showHide: true },
  handbook: { subtype: 'OnBoarding', targetFor: 'Student', showHide: true },
  staffHandbook: { subtype: 'OnBoarding', targetFor: 'Staff', showHide: true },
} as const

/** What a card lacks. A hidden one may be as unfinished as it likes. */
export function cardProblem(card: RecordOf<typeof SchlEventCard>): Record<string, string> | undefined {
  const { subtype, targetFor, showHide, cardDesc, mainDesc } = card
  if (subtype === 'OnBoarding' && !targetFor) return { targetFor: 'Targeted For is missing' }
  if (!showHide) return undefined
  if (!cardDesc || !mainDesc) return { cardDesc: 'Title, Short Description and Long description are mandatory' }
  if (cardDesc.length > mainDesc.length)
    return { cardDesc: 'Main Description cannot be shorter than Short Description' }
  if (cardDesc.split(' ').length > 40)
    return { cardDesc: 'Short Description too long. Should not be more than 40 words' }
}

export const GalleryEntry = record({
  schoolID: required(text('', hidden)),
  parentId: required(text('', hidden)),
  caption: text(),
  attachURL: files(
    'Pictures',
    { directive: 'imageLoadL' },
    { directive: 'imageLoadS', width: 150, height: 150, crop: true },
  ),
  creationDt: moment('', hidden),
  creationID: text('', hidden),
  creationBy: text('', hidden),
  loadedBy: text('', hidden),
})

/** Pictures that were added to a card's gallery together, each stored large and small. */
export const CardPictures = kind('ImageOther', {}, 'schoolID', GalleryEntry)
type CardPicture = RecordOfKind<typeof CardPictures>

/** The pictures of a gallery. Copies belong together by their name within one entry only: phones name all pictures alike. */
export const picturesIn = (entries: readonly CardPicture[]) =>
  entries.flatMap(({ attachURL = [], ...entry }) =>
    attachURL
      .filter(file => file.directive === 'imageLoadL')
      .map(({ src, filename }) => {
        const small = attachURL.find(file => file.directive === 'imageLoadS' && file.filename === filename)
        return { ...entry, filename, large: src, small: small?.src ?? src }
      }),
  )
