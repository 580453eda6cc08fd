/*
 * Builds the record of a school's web page from the bottom up: small records for pictures, videos,
 * captions and slides are nested through `list` and `group` into galleries, a carousel and cards,
 * and these into `SklWebSchema`, on which `WebPages` rests. The records are constants that are
 * read while the next ones are built, so each has to stand above those that nest it. The exported
 * types are derived from the records and follow a change of their fields.
 */
import { choice, colour, day, group, lines, list, type RecordOf, record, required, rich, text } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

/** Kinds of media in galleries and messages. */
const Components_vtype = ['image', 'mp4', 'youtube', 'vimeo'] as const

/**
 * Spread into the picture and the video galleries alike, so a colour added here becomes a field of
 * both.
 */
const panelColours = {
  panelTextColor: colour(),
  panelHeadBackColor: colour(),
  panelBodyColor: colour(),
}

const SklImgGal1 = record({
  imgTitle: lines('Caption/Title', 1),
  imgSlogan: lines('Description of the Image', 2),
  imgl: text('Image Insert'),
})

/**
 * Used twice, for the page's own `imageg` and for the `cardGal` of a card, so a change here
 * reaches both places.
 */
export const SklImgGal = record({
  imggalDesc: required(lines('Gallery Description', 1)),
  ...panelColours,
  imglist: list(SklImgGal1, 'Image List'),
})
export type SklImgGal = RecordOf<typeof SklImgGal>

/**
 * Neither the media type nor the link is required, so code that shows a video has to cope with an
 * entry that lacks either.
 */
export const SklVidGal1 = record({
  vidTitle: lines('Caption/Title', 1),
  vidSlogan: lines('Description of the Video', 2),
  vtype: choice('Media Type', Components_vtype),
  vidl: text('Video Link'),
  vidimgl: text('Video img'),
})
export type SklVidGal1 = RecordOf<typeof SklVidGal1>

/**
 * The description may be left out here, while a picture gallery requires its own.
 */
export const SklVidGal = record({
  videoDesc: lines('', 1),
  ...panelColours,
  videoLink: list(SklVidGal1),
})
export type SklVidGal = RecordOf<typeof SklVidGal>

const SklWebCaption = record({
  titleColor: colour(),
  title: text(),
  contentColor: colour(),
  content: lines('', 5),
})

export const SklWebSlide = record({
  image: text(),
  caption: group(SklWebCaption, ' '),
})
export type SklWebSlide = RecordOf<typeof SklWebSlide>

const SklWebCarousel = record({
  slides: list(SklWebSlide),
})

/**
 * These entries lie inside the page's own record, apart from the 'SchoolNews' records. An entry
 * needs all three fields.
 */
const SklWebNewsItem = record({
  dt: required(day()),
  title: required(text('News Title')),
  news: required(lines('News')),
})

/**
 * Only `content` is required, even though `cardMainMsg` and the galleries also hold what a card
 * shows. The page has four cards as separate groups rather than a list, so one more card takes a
 * new field in `SklWebSchema`.
 */
export const SklWebCard = record({
  backgroundColor: colour('Card Background color'),
  textColor: colour(),
  sbackgroundColor: colour('Card Section Background color'),
  size: text(),
  title: text(),
  content: required(lines('', 5)),
  image: text(),
  cardMainMsg: lines('Main Description', 10),
  cardGal: list(SklImgGal, 'Card Gallery'),
})
export type SklWebCard = RecordOf<typeof SklWebCard>

/**
 * Heights and the animation time are texts, not numbers, so a value can carry its unit, as in
 * `80vh` or `5s`.
 */
export const SklWebSchema = record({
  sklID: required(text('School ID - School Short form to be used on Navigation Bar', { max: 10 })),
  sklNameShort: text('School Name Short(10 Characters Max)', { max: 150 }),
  sklNameClr: colour('School Name Color'),
  sklNameClrS: colour('School Name Color Shadow'),
  sklNameLong: text('School Name(Large)'),
  sklSlogan: text('School Slogan to be used on the first page(Large)'),
  sklNameLongS: text('School Name(Small)'),
  sklSloganS: text('School Slogan to be used on the Main page(Small)'),
  sklNavClr: colour('School Navigation bar color'),
  vHMainImg: text('Main Image height in vh(recommended 80vh)'),
  vHMainText: text('Vertical Height Main Text(recommended 70%)'),
  vHMobileImg: text('Mobile Image height in vh(recommended 30vh)'),
  vHMobileText: text('Vertical Height Mobile Text(recommended 70%)'),
  animsec: text('Animation Time(recommended 5s to 10s)'),
  sklMainImg: text('Main Image(Large)'),
  sklMainImgM: text('Main Image(Medium)'),
  sklMainImgS: text('Main Image(Small)'),
  sklMinC4: text('School Home banner size (200 by default)'),
  mbackgroundColor: colour('About us background color'),
  sklMainMsg: rich('School Main Description - You can define using HTML tag', 400),
  sklThtMsg: lines('Thought of the day', 5),
  sklNews: list(SklWebNewsItem, 'School News'),
  carousel: group(SklWebCarousel, 'Carousel'),
  cards1: group(SklWebCard, 'Card 1'),
  cards2: group(SklWebCard, 'Card 2'),
  cards3: group(SklWebCard, 'Card 3'),
  cards4: group(SklWebCard, 'Card 4'),
  videogClr: colour('Video Gallery Background Color'),
  videog: list(SklVidGal, 'Video Gallery'),
  imagegClr: colour('Image Gallery Background Color'),
  imageg: list(SklImgGal, 'Image Gallery'),
  sklContactClr: colour('School Contact Color'),
  sklCoord: lines('School Coordinates(you need to give google static url)', 5),
  sklContact: lines('School Contact Information', 10),
})

/** A school's public pages and branding, found by `sklID`, the school code. */
export const WebPages = kind('SklWeb', {}, 'sklID', SklWebSchema)
export type SklWeb = RecordOfKind<typeof WebPages>
