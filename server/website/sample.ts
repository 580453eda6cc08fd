/*
 * Fills the sample with what the schools show on their sites: web pages, courses, news and
 * thoughts. Small builders turn short lists of words into galleries, cards and slides, and most of
 * the texts stand beside them as plain data. The default function runs four steps, each adding
 * records through the add it takes from the sample. The steps do not read one another's records,
 * but the one for the small schools looks up school records, so these must be in the sample
 * beforehand.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { NewsItems, Thoughts, WebPages } from '../../contract/website/kinds.ts'
import type { SklImgGal, SklWebCard } from '../../contract/website/webPage.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'

/** The schools' public pages, news and thoughts of the day. */
export default function website(sample: Sample) {
  greenValley(sample)
  smallSchools(sample)
  courses(sample)
  notices(sample)
}

/**
 * Adds the .jpg itself, so callers pass the bare name: 'Sports day' asks for 'Sports day.jpg'.
 * Another kind of file, such as the mp4 on Green Valley's page, goes to sampleFile directly. This
 * must stand above others, which calls it while the module loads.
 */
const picture = (name: string) => sampleFile(`${name}.jpg`, 'imageLoadL').src

/**
 * Sizes and colours common to the sample pages. It is spread first into a page, so the page can
 * replace a value by naming it again.
 */
const banner = {
  sklNameClr: '#ffffff',
  sklNameClrS: '#16324f',
  vHMainImg: '80vh',
  vHMainText: '78%',
  vHMobileImg: '30vh',
  vHMobileText: '70%',
  animsec: '10s',
  sklMinC4: '200',
}

/**
 * Shared by the picture galleries and the video panel, so that a change reaches both.
 */
const panelColours = { panelTextColor: '#ffffff', panelHeadBackColor: '#2f6f6b', panelBodyColor: '#f3f7f6' }

/**
 * Each picture is a triple of file name, title and slogan. ['Football', 'Football', 'Training is
 * on Tuesday and Thursday'] becomes an entry with the second word as imgTitle, the sentence as
 * imgSlogan and the source of Football.jpg as imgl. Keep the order: all three are strings, so the
 * type check does not notice a swap.
 */
const gallery = (imggalDesc: string, pictures: [name: string, title: string, slogan: string][]): SklImgGal => ({
  imggalDesc,
  ...panelColours,
  imglist: pictures.map(([name, imgTitle, imgSlogan]) => ({ imgTitle, imgSlogan, imgl: picture(name) })),
})

/**
 * The title is used twice: 'Sports' heads the card and names its gallery 'Sports in pictures'. The
 * colours come as a pair, first the tile, then the section. The type of pictures is taken from
 * gallery, so a change to the triples there is asked of the cards too. cardGal is a list, though a
 * card built here has a single gallery.
 */
const card = (
  title: string,
  content: string,
  image: string,
  [backgroundColor, sbackgroundColor]: [tile: string, section: string],
  cardMainMsg: string,
  pictures: Parameters<typeof gallery>[1],
): SklWebCard => ({
  title,
  content,
  image: picture(image),
  backgroundColor,
  sbackgroundColor,
  textColor: '#1d2b2a',
  size: '330px',
  cardMainMsg,
  cardGal: [gallery(`${title} in pictures`, pictures)],
})

/**
 * The image is a bare name, as picture expects it. Both caption colours are fixed to white, so a
 * slide gives only its words.
 */
const slide = (image: string, title: string, content: string) => ({
  image: picture(image),
  caption: { title, titleColor: '#ffffff', content, contentColor: '#ffffff' },
})

/**
 * The fullest page of the sample: it alone has a carousel, cards, videos and a gallery of its own.
 */
function greenValley({ add }: Sample) {
  // _id and sklID carry the same code and must stay equal: the public subscription picks the page
  // by sklID, while an update names it by _id. The long texts are HTML, so their paragraphs need
  // no line breaks between the joined strings.
  add(WebPages, {
    ...banner,
    _id: 'GRN',
    sklID: 'GRN',
    sklNameShort: 'Green Valley',
    sklNameLong: 'Green Valley School',
    sklSlogan: 'Every child is known by name',
    sklNameLongS: 'Green Valley',
    sklSloganS: 'Every child is known by name',
    sklNavClr: '#2556b5',
    sklMainImg: picture('School by the lake'),
    sklMainImgM: picture('School by the lake'),
    sklMainImgS: picture('School by the lake small'),
    mbackgroundColor: '#f3f7f6',
    sklMainMsg:
      '<p>Green Valley is a day school on the shore of the lake in Pune, for children from class 1 to class 10. We were founded by parents in 1987, and parents still sit on our board.</p>' +
      '<p>No class has more than thirty children. The class teacher stays for two years, knows the family, and is there every day from a quarter to eight.</p>' +
      '<ul><li>Lessons in English, with Hindi from class 1 and French or Sanskrit from class 6</li><li>A warm vegetarian lunch from our own kitchen</li><li>Three bus routes, each with its own driver</li></ul>' +
      '<p>The best way to know a school is to see it. Our doors are open to visitors <b>every Saturday from 10 to 12</b>.</p>',
    sklThtMsg: 'Small steps every day.',
    carousel: {
      slides: [
        slide('Lake water', 'Curious', 'Lessons begin with a question'),
        slide('Sports day', 'Active', 'An hour outside, every day'),
        slide('Annual day', 'Creative', 'Everyone has a part on the stage'),
      ],
    },
    cards1: card(
      'Learning',
      'Small classes, and teachers with time.',
      'Science fair',
      ['#dcefe9', '#ffffff'],
      '<p>Children learn by trying things out. From class 3 on, every term has a project that ends with a fair to which families are invited. Twice a year we talk with the parents about what went well and what comes next; marks are only a part of it.</p>',
      [
        ['First class', 'The first week', 'Class 1 meets the letters'],
        ['Science fair', 'The science fair', 'Class 8 explains why volcanoes erupt'],
        ['Library week', 'Library week', 'Bring a book, take a book'],
        ['Computer room', 'The computer room', 'Class 6 draws what it has measured'],
      ],
    ),
    cards2: card(
      'Sports',
      'Football, athletics and sailing.',
      'Sports day',
      ['#fdeccb', '#fffaf0'],
      '<p>There is sport on every day of the week, for all and not only for the fastest. Four teams play in the city’s school league. Sports day is in the second week of December, and the last race belongs to the parents.</p>',
      [
        ['Sports day', 'Sports day', 'The last metres of the 200 metre race'],
        ['Football', 'Football', 'Training is on Tuesday and Thursday'],
        ['Sailing', 'Sailing', 'It begins in class 6, with a swimming badge'],
        ['New bus', 'Away games', 'The team travels in our own bus'],
      ],
    ),
    cards3: card(
      'Arts',
      'A choir, a stage and a studio.',
      'Annual day',
      ['#e5e3f7', '#ffffff'],
      '<p>Each child sings, paints and acts, and chooses one of these to go further in from class 5. The year’s work is on show at the annual day, for which the classes write their own play.</p>',
      [
        ['Annual day', 'Annual day', 'The choir opens the evening'],
        ['Painting', 'The studio', 'The easels are free after school'],
        ['Music room', 'The music room', 'Forty instruments to borrow'],
      ],
    ),
    cards4: card(
      'Nature',
      'A garden that every class looks after.',
      'School garden',
      ['#d9efc9', '#f7fbf2'],
      '<p>Every class has a bed in the school garden. What grows there is drawn, measured, sold at the summer market and eaten. The lake is our laboratory: class 7 tests its water each month, and the city uses the figures.</p>',
      [
        ['School garden', 'The school garden', 'Class 4 waters the first flowers'],
        ['Tree planting', 'Tree planting', 'Each new class brings a tree'],
        ['Lake water', 'The lake', 'Class 7 takes its monthly samples'],
      ],
    ),
    videogClr: '#ffffff',
    videog: [
      {
        videoDesc: 'A morning at Green Valley',
        ...panelColours,
        videoLink: [
          {
            vidTitle: 'The flag at the morning assembly',
            vidSlogan: 'The day begins together',
            vtype: 'mp4',
            vidl: sampleFile('Morning assembly.mp4', 'resLoad').src,
            vidimgl: picture('School by the lake small'),
          },
          {
            vidTitle: 'Reading hour',
            vidSlogan: 'Twenty minutes in which nobody speaks',
            vtype: 'image',
            vidl: picture('Library week'),
            vidimgl: picture('Library week'),
          },
        ],
      },
    ],
    imagegClr: '#f3f7f6',
    imageg: [
      gallery('Around the school', [
        ['School by the lake', 'The main building', 'Built in 1987, with a new roof since last year'],
        ['First class', 'A classroom', 'Bright, and with room for thirty at most'],
        ['Tree planting', 'The grounds', 'Two hectares between the road and the lake'],
        ['New bus', 'The way to school', 'Three routes through the city'],
      ]),
    ],
    sklContactClr: '#1d4a47',
    sklCoord: '/myposition.png',
    sklContact:
      '<p><b>Green Valley School</b><br>12 Lake View Road, Pune 411001</p><p>Telephone <a href="tel:+912055501000">020 5550 1000</a><br><a href="mailto:office@greenvalley.example">office@greenvalley.example</a></p><p>The office is open from Monday to Friday, 8 to 16.</p>',
  })
}

/**
 * Keyed by school code, which smallSchools uses as both _id and sklID. An entry holds just what
 * differs from the common page. SHUT leaves out slogan and pictures and so gives a page with few
 * fields. The pictures are resolved once, when the module loads.
 */
const others = {
  MINI: {
    sklSlogan: 'A good start for the youngest',
    sklNavClr: '#2f6f6b',
    sklMainImg: picture('Little Steps'),
    sklMainImgS: picture('Little Steps small'),
    mbackgroundColor: '#fdf6e7',
    sklContactClr: '#2f6f6b',
    sklMainMsg:
      '<p>Little Steps is a small school in a garden in Nashik. Twenty children between five and seven learn to read, to count and to get along with each other, with two teachers who are there all day.</p><p>Come for a morning and stay as long as you like: call us, and we will put out another chair.</p>',
  },
  OWN: {
    sklSlogan: 'Learning with a view',
    sklNavClr: 'orange',
    sklMainImg: picture('Hill Top'),
    sklMainImgS: picture('Hill Top small'),
    mbackgroundColor: '#f4f1ea',
    sklContactClr: '#3d5a80',
    sklMainMsg:
      '<p>Hill Top Academy is a school above Shimla. In the afternoon its workshops are open to everyone.</p>',
  },
  SHUT: { sklNavClr: '#2f6f6b', sklMainMsg: '<p>River Side School is closed at present.</p>' },
}

/**
 * Builds each page from three layers, of which the later wins: banner, then names and contact from
 * the school's record, then the entry in others. An sklContact written into an entry would
 * therefore replace the one derived here.
 */
function smallSchools({ add, get }: Sample) {
  for (const [_id, page] of Object.entries(others)) {
    // The name fills three fields of the page and the first line of its contact. A school without
    // a name gets an empty string there.
    const { schoolName = '', address } = get(Schools, _id)
    // SHUT has no sklSlogan, hence the check with in: false is spread, which adds nothing, and
    // sklSloganS stays away altogether. MINI gets 'A good start for the youngest' both as
    // sklSlogan and as sklSloganS. The contact is plain text with line breaks, unlike Green
    // Valley's HTML.
    add(WebPages, {
      ...banner,
      _id,
      sklID: _id,
      sklNameShort: schoolName,
      sklNameLong: schoolName,
      sklNameLongS: schoolName,
      ...('sklSlogan' in page && { sklSloganS: page.sklSlogan }),
      sklContact: `${schoolName}\n${address}\nTelephone 020 5550 2000`,
      ...page,
    })
  }
}

/** What Hill Top Academy offers to everyone. */
function courses({ add, year }: Sample) {
  // The id joins school, year and name, so a name can serve only one course a year. status and
  // publishWeb must both be true, because the course subscription selects by both. The name
  // doubles as the short description, and the text is wrapped in a paragraph.
  const course = (class1: string, typeOfClass: string, text: string) =>
    add(Classes, {
      _id: `OWN-${year}-${class1}`,
      schoolID: 'OWN',
      year,
      status: true,
      publishWeb: true,
      class1,
      typeOfClass,
      classDescription: class1,
      classDescriptionLong: `<p>${text}</p>`,
    })
  course('Astronomy', 'Extra', 'On clear evenings, with the telescope on the roof.')
  course('Climbing', 'Sport', 'Saturdays at the rock behind the school, with a guide for every four climbers.')
}

/**
 * A row is school, age in days, subject and message. The age also goes into the id, so two items
 * of one school need different ages. With as const the rows stay tuples; without it the age would
 * be typed as string or number, and notices could not negate it.
 */
const news = [
  ['GRN', 3, 'Science fair on Friday', 'Forty projects wait in the hall. Visitors are welcome <b>from 10 to 16</b>.'],
  ['GRN', 41, 'Admissions are open', 'Applications are taken on our admission page until the last place is given.'],
  [
    'MINI',
    5,
    'We have planted a mango tree',
    'It is as tall as our smallest child. We will measure both again in a year.',
  ],
  ['OWN', 8, 'The telescope has arrived', 'The first clear evening is for the families of the astronomy group.'],
] as const

/**
 * One row for a school at most: the id is made of the school and the word thought alone, so a
 * second row for GRN would come to GRN-thought again.
 */
const thoughts = [
  ['GRN', 'A question is the beginning of an answer.'],
  ['MINI', 'Whoever plants a tree believes in tomorrow.'],
] as const

/**
 * News and thoughts share one builder for id, school, author and text. The loops add what differs:
 * the date, and for news the subject.
 */
function notices({ add, at, day }: Sample) {
  // Green Valley's author is user-principal; elsewhere the id follows from the school's code in
  // small letters, so MINI gives user-mini.
  const notice = (schoolId: string, id: string, msg: string) => ({
    _id: `${schoolId}-${id}`,
    schoolId,
    creationId: schoolId === 'GRN' ? 'user-principal' : `user-${schoolId.toLowerCase()}`,
    msg,
  })
  // The row with GRN and 3 becomes GRN-news-3, dated day(-3). The minus turns an age into a step
  // back in time.
  for (const [school, daysAgo, msgSubject, msg] of news)
    add(NewsItems, { ...notice(school, `news-${daysAgo}`, msg), creationDate: day(-daysAgo), msgSubject })
  for (const [school, msg] of thoughts) add(Thoughts, { ...notice(school, 'thought', msg), creationDate: at(-1) })
}
