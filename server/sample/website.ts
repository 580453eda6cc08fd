/*
 * Writes the public pages of the sample schools and the notices that go with them. Schools other
 * than GRN get a short page made from their record, so the schools have to be in the store before
 * this runs. The page of GRN is written out in full, with small builders for the parts that recur,
 * and its news and thought of the day follow with dates counted back from today.
 */
import type { SklWebCard } from '../../contract/records/webPage.ts'
import type { Sample } from './sample.ts'

/** The schools' public pages, news and thoughts of the day. */
export default function website({ add, all, day }: Sample) {
  // GRN is left out because its page is added further down under the same id, and add throws at a
  // second record with one id. The default keeps the word “undefined” out of the texts when a
  // school has no name.
  for (const { _id, schoolName = '' } of all('School'))
    if (_id !== 'GRN')
      add('SklWeb', {
        _id,
        sklID: _id,
        sklNameShort: schoolName,
        sklNameLong: schoolName,
        sklNameLongS: schoolName,
        sklNavClr: _id === 'OWN' ? 'orange' : '#2f6f6b',
        sklMainImg: '/i1.png',
        sklMainImgS: '/i1.png',
        sklMainMsg: `<p>Welcome to ${schoolName}.</p>`,
        sklContact: `${schoolName}\nTelephone 020 5550 2000`,
      })

  // The content has to end as a full sentence, since the invitation follows right after it in
  // cardMainMsg. This calls gallery, which is declared below; that works because no card is made
  // before the page of GRN is put together. A call further up would throw.
  const card = (title: string, content: string, image: string, backgroundColor: string): SklWebCard => ({
    title,
    content,
    image,
    backgroundColor,
    textColor: '#1d2b2a',
    sbackgroundColor: '#ffffff',
    size: '320px',
    cardMainMsg: `<h3>${title}</h3><p>${content} Come and see for yourself: every Saturday from 10 to 12 our doors are open.</p>`,
    cardGal: [gallery(`${title} in pictures`)],
  })
  // Each call makes new objects, so the galleries of the four cards and the one of the page have
  // the same pictures but share no list that a change could carry over.
  const gallery = (imggalDesc: string) => ({
    imggalDesc,
    panelTextColor: '#ffffff',
    panelHeadBackColor: '#2f6f6b',
    panelBodyColor: '#f3f7f6',
    imglist: [
      { imgTitle: 'In class', imgSlogan: 'Questions are welcome', imgl: '/class.png' },
      { imgTitle: 'Together', imgSlogan: 'Nobody learns alone', imgl: '/group.png' },
      { imgTitle: 'Outside', imgSlogan: 'An hour of play a day', imgl: '/sports.png' },
    ],
  })
  // Only picture and words differ from slide to slide; both colours are fixed, so a picture has to
  // let white letters stand out.
  const slide = (image: string, title: string, content: string) => ({
    image,
    caption: { title, titleColor: '#ffffff', content, contentColor: '#ffffff' },
  })

  // The id equals that of the school, as on the short pages, and sklID repeats it.
  add('SklWeb', {
    _id: 'GRN',
    sklID: 'GRN',
    sklNameShort: 'Green Valley',
    sklNameClr: '#ffffff',
    sklNameClrS: '#2556b5',
    sklNameLong: 'Green Valley School',
    sklSlogan: 'Every child is known by name',
    sklNameLongS: 'Green Valley',
    sklSloganS: 'Known by name',
    sklNavClr: '#2556b5',
    vHMainImg: '80vh',
    vHMainText: '70%',
    vHMobileImg: '30vh',
    vHMobileText: '70%',
    animsec: '8s',
    sklMainImg: '/i1.png',
    sklMainImgM: '/i1.png',
    sklMainImgS: '/i1.png',
    sklMinC4: '200',
    mbackgroundColor: '#f3f7f6',
    sklMainMsg:
      '<h2>A school by the lake</h2><p>Green Valley takes children from class 1 to class 10. Classes are small, the garden is large, and the day begins with a song.</p>',
    sklThtMsg: 'Small steps every day.',
    carousel: {
      slides: [
        slide('/class.png', 'Curious', 'Lessons begin with a question'),
        slide('/sports.png', 'Active', 'Four teams and a running track'),
        slide('/extra.png', 'Creative', 'Music, theatre and a pottery'),
      ],
    },
    cards1: card('Learning', 'Small classes and teachers with time.', '/class.png', '#dcefe9'),
    cards2: card('Sports', 'Football, athletics and swimming.', '/sports.png', '#fdeccb'),
    cards3: card('Arts', 'A choir, a stage and a pottery.', '/extra.png', '#e5e3f7'),
    cards4: card('Care', 'A nurse, a counsellor and a warm lunch.', '/group.png', '#fbe0dc'),
    videogClr: '#ffffff',
    videog: [
      {
        videoDesc: 'A day at Green Valley',
        panelTextColor: '#ffffff',
        panelHeadBackColor: '#2f6f6b',
        panelBodyColor: '#f3f7f6',
        videoLink: [
          {
            vidTitle: 'Annual day',
            vidSlogan: 'The choir sings',
            vtype: 'youtube',
            vidl: 'https://video.example/annual-day',
            vidimgl: '/video-overlay.png',
          },
        ],
      },
    ],
    imagegClr: '#f3f7f6',
    imageg: [gallery('Around the school')],
    sklContactClr: '#1d4a47',
    sklCoord: '/myposition.png',
    sklContact:
      'Green Valley School\n12 Lake View Road, Pune 411001\nTelephone 020 5550 1000\noffice@greenvalley.example',
  })

  // Holds what news and thoughts have in common; recType is left for the caller to add. The days
  // are given as a positive number and turned round here: notice('news-3', 3, …) becomes
  // GRN-news-3, dated three days back.
  const notice = (id: string, daysAgo: number, msg: string) => ({
    _id: `GRN-${id}`,
    schoolId: 'GRN',
    creationId: 'user-principal',
    creationDate: day(-daysAgo),
    msg,
  })
  // The days ago also make the id, so no two news items may have the same number: a second 12
  // would be GRN-news-12 again, and add would throw.
  const news = [
    [3, 'Science fair on Friday', 'Forty projects wait in the hall. Visitors are welcome <b>from 10 to 16</b>.'],
    [12, 'Our choir sang at the town hall', 'Thank you to all parents who came along.'],
    [25, 'New bus stop at Mango Grove', 'Route 3 now stops there at 7:19.'],
    [41, 'Admissions are open', 'The form is on our admission page.'],
  ] as const
  for (const [daysAgo, msgSubject, msg] of news)
    add('SchoolNews', { ...notice(`news-${daysAgo}`, daysAgo, msg), recType: 'news', msgSubject })
  // The id has no number in it, so there is room for one thought only. It goes without a
  // msgSubject, which the news have.
  add('SchoolNews', { ...notice('thought', 1, 'A question is the beginning of an answer.'), recType: 'thought' })
}
