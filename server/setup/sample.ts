/*
 * Fills the store with four schools, of which GRN is the full one and the others each show one
 * special case. Classes, groups and bus routes all pass through addClass, which builds the id and
 * the common fields and lets the caller's values win. Dates are counted from the sample's own day
 * and start of year, so the data stays current whenever it is made. The schools have to be added
 * before any class, because addClass reads the name of the school from the store.
 */
import { AbtClass, type Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, addMonths, dateOf, formatDay } from '../../contract/days.ts'
import { lookOf } from '../../contract/fields.ts'
import { SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { SchemasschoolForm, type School } from '../../contract/setup/school.ts'
import { allShown } from '../../contract/setup/switches.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import type { Sample } from '../sample/sample.ts'
import { departments, master, masters, subjects, terms } from './sampleMasters.ts'

/** Schools with their switches, masters, classes, groups and bus routes. */
export default function setup(sample: Sample) {
  // Must stay first: the classes added below look up their school.
  schools(sample)
  masters(sample)
  for (const [class1, section] of mainClasses)
    addClass(sample, 'GRN', { class1, section, typeOfClass: 'Main', classDescription: `Class ${class1} ${section}` })
  // One class each is enough for these schools. It gets empty lists of subjects and terms, as the
  // masters belong to GRN.
  for (const school of ['MINI', 'OWN', 'SHUT'])
    addClass(sample, school, { class1: '1', section: 'A', typeOfClass: 'Main', classDescription: 'Class 1 A' })
  // The group is spread last, so its own values win: the Football team keeps enrollAuto false
  // although enrolment says true.
  for (const group of groups) addClass(sample, 'GRN', { ...enrolment(sample), ...group })
  busRoutes(sample)
}

/**
 * Class and section are text, since they become part of the id. The number of entries also sets
 * the seats in a class, so a class added here can lower maxSeats in all of them.
 */
export const mainClasses = [
  ['1', 'A'],
  ['2', 'A'],
  ['3', 'A'],
  ['4', 'A'],
  ['5', 'A'],
  ['5', 'B'],
  ['6', 'A'],
  ['7', 'A'],
  ['8', 'A'],
  ['9', 'A'],
  ['10', 'A'],
  ['10', 'B'],
] as const

// Schools

const classSwitches = Object.keys(AbtClass.entries).filter(name => /^opt(Cls|Std)/.test(name))

/** Switches that take something away: the other schools show what they do. */
const restricting = ['optSklMini', 'optSklPhotoHide', 'optSklTeacherShrNo']

/**
 * Sets each yes-or-no field that begins with optSkl to true, and the restricting ones to false.
 * Fields with another kind of input are left out and have to be given by hand.
 */
const everySwitch = Object.fromEntries(
  Object.entries(SchemasschoolForm.entries)
    .filter(([name, field]) => name.startsWith('optSkl') && lookOf(field).input === 'yesno')
    .map(([name]) => [name, !restricting.includes(name)]),
) as Partial<School>

/**
 * The common fields are spread first in each school, so that what follows can override them. The
 * next year begins twelve months after the current one: '2025' is followed by '2026'.
 */
function schools({ add, year, yearStart, day }: Sample) {
  const common = {
    status: '1',
    currYear: year,
    nextYear: String(Number(year) + 1),
    nextYearStDt: dateOf(addMonths(yearStart, 12)),
    optSklAllowTeacherCreateId: true,
  }
  // The switches come after the common fields and before the values written out. The list of class
  // departments is joined from the departments master, so the two cannot differ.
  add(Schools, {
    ...common,
    ...everySwitch,
    optSklHappyParm1: 'twice',
    optSklHappyParm2: 'opt',
    _id: 'GRN',
    schoolName: 'Green Valley',
    address: '12 Lake View Road, Pune 411001',
    location: '18.5204,73.8567',
    contact: [
      {
        mainContact: 'Meenakshi Rao',
        role: 'Principal',
        mainContactPhone: '020 5550 1000',
        mainContactMobile: '5550010001',
        mailID: 'principal@greenvalley.example',
        type: 'Main',
      },
      {
        mainContact: 'Mary Kurian',
        role: 'Front office',
        mainContactPhone: '020 5550 1001',
        mainContactMobile: '5550010002',
        mailID: 'office@greenvalley.example',
        type: 'Others',
      },
    ],
    announce:
      '<h2>News from Green Valley</h2><p>The annual day is near, and every class has begun to rehearse. Parents who can help with costumes or the stage are welcome on Saturday mornings.</p><ul><li>Library week: bring a book, take a book</li><li>The new science laboratory is open</li></ul>',
    schooltime:
      '<table><tbody><tr><td>8:00</td><td>Assembly</td></tr><tr><td>8:20</td><td>Periods 1 to 4</td></tr><tr><td>11:00</td><td>Break</td></tr><tr><td>11:20</td><td>Periods 5 to 8</td></tr><tr><td>14:00</td><td>School ends</td></tr></tbody></table>',
    schooldress:
      '<p>Monday to Thursday: white shirt, green trousers or skirt. Friday: sports dress in the colour of the house.</p>',
    smsuser: 'GRNVLY',
    smsLimit: 5000,
    msgApprove: true,
    mailsend: 'office@greenvalley.example',
    ownUrl: false,
    seotitle: 'Green Valley School',
    seodesc: 'A school by the lake, from class 1 to class 10',
    seourl: 'https://greenvalley.example',
    seometa: '[{"name":"keywords","content":"school, Pune, Green Valley"}]',
    pcloudkey: 'sample-gateway-key',
    pcloudsecret: 'Razorpay',
    pcloudadd: 'TUITION:1,TRANSPORT:2',
    telegramkey: 'sample-channel-key',
    telegramchannel: '@greenvalley',
    pcloudlogo: '/apple-touch-icon.png',
    reportlogo: '/crest.svg',
    certlogo: '/letterhead.svg',
    pcloudlogofav: '/favicon-32x32.png',
    facebook: 'https://facebook.example/greenvalley',
    youtube: 'https://youtube.example/greenvalley',
    twitter: 'https://twitter.example/greenvalley',
    whatsapp: 'https://whatsapp.example/greenvalley',
    insta: 'https://instagram.example/greenvalley',
    ptmlink: true,
    orderOpenDt: day(-20),
    orderCloseDt: day(40),
    tcode: 'TAGS',
    tscode: 'GRN',
    tapi: 'https://tags.example/api',
    tapikey: 'sample-tag-key',
    masterEmpCat: 'Teaching,Office,Health,Transport,Support',
    masterEmpDsg:
      'Principal,Vice Principal,Teacher,Librarian,Nurse,Doctor,Counsellor,Accountant,Admissions Officer,Driver,Receptionist,Store Keeper,Tailor,Transport Officer,Clerk,Caretaker',
    masterClsCat: 'Extra,Sport',
    masterClsList: departments.map(([, name]) => name).join(','),
    masterFeeDef: 'The school fee is overdue. Please pay it soon.',
    masterFeePay: 'The next instalment of the school fee can be paid now.',
  })
  // Has optSklMini on, which GRN keeps off. The other switches of GRN are not given to it.
  add(Schools, {
    ...common,
    _id: 'MINI',
    schoolName: 'Little Steps',
    seotitle: 'Little Steps',
    address: '3 Garden Lane, Nashik',
    location: '19.9975,73.7898',
    optSklMini: true,
  })
  add(Schools, {
    ...common,
    _id: 'OWN',
    schoolName: 'Hill Top Academy',
    seotitle: 'Hill Top Academy',
    address: '7 Ridge Road, Shimla',
    ownUrl: true,
    // An address within this application, since no other site belongs to the sample.
    ownUrlLink: '/d/OWN',
    location: '31.1048,77.1734',
  })
  // Blocked although its status is '1' like that of the others, so the two fields can be told
  // apart.
  add(Schools, {
    ...common,
    _id: 'SHUT',
    schoolName: 'River Side School',
    seotitle: 'River Side School',
    address: '21 Old Bridge, Kota',
    blocked: true,
  })

  // The other two schools have no such record: everything shows.
  const optional = /^optSchool/
  // Switches whose name begins with optSchool are turned off and the remaining ones stay on. The
  // test is negated: a match gives false.
  add(SchoolOptions, {
    _id: 'MINI',
    schoolId: 'MINI',
    ...Object.fromEntries(Object.keys(allShown).map(name => [name, !optional.test(name)])),
  })
  // Admissions are for the year after the current one, the same as nextYear in the school's
  // record.
  const next = Number(year) + 1
  // The admission period runs from 30 days ago to 60 days ahead, so it is open on the day of the
  // sample. The age in the terms is counted on the first day of the next year, which is also
  // nextYearStDt.
  add(SchoolOptions, {
    _id: 'GRN',
    schoolId: 'GRN',
    ...allShown,
    optSchoolBadgeEmp: true,
    optSchoolBadgeStd: true,
    admitYear: String(next),
    admitOpen: day(-30),
    admitEnd: day(60),
    admitClass: '1,2,3,4,5,6,7,8,9',
    classVacencies: [
      { name: '1', vacancy: '40' },
      { name: '6', vacancy: '12' },
    ],
    transportDetailsOpt: true,
    hostelDetailsOpt: true,
    medicalDetailsOpt: true,
    salaryDetailsOpt: true,
    religionDetailsOpt: true,
    aboutSchool: '<p>Green Valley is a school by the lake, where every child is known by name.</p>',
    admitTerms: '<p>The admission fee is not returned once the place has been taken.</p>',
    admitTermsEligibility: `<p>Children for class 1 are six years old on ${formatDay(addMonths(yearStart, 12), 'D MMMM YYYY')}.</p>`,
    admitMessageForInterview: '<p>Please bring the birth certificate and the last report card.</p>',
  })
}

// Classes, groups and bus routes

const groups = [
  {
    class1: 'Chess',
    typeOfClass: 'Extra',
    classDescription: 'Chess Club',
    classDescriptionLong:
      '<p>Mondays at 14:30 in the library. Beginners learn from those who have played for a year.</p>',
  },
  {
    class1: 'Choir',
    typeOfClass: 'Extra',
    classDescription: 'School Choir',
    classDescriptionLong: '<p>Wednesdays at 14:30. We sing at the annual day and at the town hall.</p>',
  },
  {
    class1: 'Football',
    typeOfClass: 'Sport',
    classDescription: 'Football Team',
    enrollAuto: false,
    whoShouldAttend: '<p>Boys and girls from class 4 on, after a trial with the coach.</p>',
    classDescriptionLong:
      '<p>Tuesdays and Thursdays on the sports ground, and a match in the city’s league each month.</p>',
  },
  {
    class1: 'Garden',
    typeOfClass: 'Other',
    typeOfClassO: 'Nature',
    classDescription: 'Garden Friends',
    classDescriptionLong: '<p>Fridays after lunch. We sow, water and harvest, and sell at the summer market.</p>',
  },
]

/**
 * The period for joining is open on the sample's day. These are defaults, to be spread before a
 * group's own fields.
 */
const enrolment = ({ day }: Sample) => ({
  enroll: true,
  enrollStDt: day(-30),
  enrollEnDt: day(60),
  enrollAuto: true,
  enrollType: '1',
  publish: true,
  publishWeb: true,
})

/**
 * Adds a class of any type and returns it. Whatever is in given replaces the values worked out
 * here, even the id if one were passed.
 */
function addClass(sample: Sample, school: string, given: Partial<Classyear> & { class1: string }): Classyear {
  // Missing parts are dropped from the id: year 2025 gives 'GRN-2025-5-A' for a class with a
  // section and 'GRN-2025-Chess' for a group without one.
  const { class1, section, typeOfClass, classDescription } = given
  // A class is valid for eleven months less a day: from a start on 1 June it runs to 30 April.
  // That leaves a gap before the next year.
  const { year, yearStart } = sample
  // Only main classes get pages, subjects, terms and the class switches. For the others the spread
  // of false adds nothing.
  const isMain = typeOfClass === 'Main'
  // Compared as a number, because as text '10' would come before '6'. Class 5 has no electives and
  // class 10 has them. A name such as 'Chess' gives NaN, and the comparison is then false.
  const electives = Number(class1) >= 6
  // Seats are the average class size rounded up to a full ten, and ten more: 300 students in 12
  // classes make 25, which gives 30 + 10 = 40. The ids in subList and termList are built just as
  // master() builds them, so an entry in a class can be traced to its subject or term. Subjects
  // start with an empty teacherId and the lists of teachers and students are empty.
  return sample.add(Classes, {
    _id: [school, year, class1, section].filter(Boolean).join('-'),
    schoolID: school,
    year,
    status: true,
    hideClass: false,
    validStDt: yearStart,
    validEnDt: dateOf(addDays(addMonths(yearStart, 11), -1)),
    maxSeats: Math.ceil(sample.size / mainClasses.length / 10) * 10 + 10,
    classDescriptionLong: `<p>${classDescription} meets at ${sample.get(Schools, school).schoolName}.</p>`,
    classTeacher: [],
    studentList: [],
    ...(isMain && {
      content: '<p>Reading, writing, reckoning, and a project in every term.</p>',
      pgmDir: '<p>Harish Menon, Vice Principal</p>',
      page: `<h3>${classDescription} this month</h3><p>We plant a tree, visit the observatory and read a story together.</p>`,
      Timetable: '<p>Every day begins with the assembly at 8:00. On Saturday school ends at 11:00.</p>',
      reslist: '<ul><li>Notebooks, one for each subject</li><li>A dictionary</li></ul>',
      subList:
        school === 'GRN'
          ? subjects
              .filter(([, , category]) => electives || category !== 'Electives')
              .map(([subId, subject, subjectCategory, assessmentType]) => ({
                _id: `GRN-course-${subId}`,
                subId,
                subject,
                subjectCategory,
                assessmentType,
                elective: subjectCategory === 'Electives',
                teacherId: '',
              }))
          : [],
      termList:
        school === 'GRN'
          ? terms.map(([termId, desc, contribution]) => ({ _id: `GRN-termid-${termId}`, termId, desc, contribution }))
          : [],
      ...Object.fromEntries(classSwitches.map(name => [name, true])),
    }),
    ...given,
  })
}

/** Stops from the far end of the route to the one nearest to the school. */
const routes = {
  'Lake Road': ['Lake Gate', 'Old Mill', 'Rose Garden', 'Water Tower', 'Pearl Colony', 'Post Office'],
  'Station Road': ['Station', 'Market Cross', 'Temple Square', 'Clock Tower', 'Library Lane', 'River Bridge'],
  'Hill View': ['Hill View', 'Bamboo Park', 'Mango Grove', 'Stadium Gate', 'Fountain Circle', 'Sunrise Corner'],
}

/**
 * Makes one class of type BusRoute for each route and a BusStops record for each of its stops. The
 * stops are also copied into the class, so a change to fares or positions has to reach both.
 */
function busRoutes(sample: Sample) {
  // The same point as the location of GRN, from which the routes spread out.
  const [latitude, longitude] = [18.5204, 73.8567]
  for (const [route, [name, stops]] of Object.entries(routes).entries()) {
    // Spreads the three routes evenly round the school, at 0, 120 and 240 degrees. A fourth route
    // would fall on the first, as the divisor is fixed.
    const direction = (route * 2 * Math.PI) / 3
    const busStop = stops.map((stopName, index) => {
      // In degrees, shrinking towards the school: of six stops the first is 0.036 away and the
      // last 0.006.
      const away = (stops.length - index) * 0.006
      // Longitude comes first, the order a GeoJSON point needs. The small turn by index in the
      // sine alone bends the line a little, so the stops do not lie on a ruler.
      const at = [longitude + away * Math.cos(direction), latitude + away * Math.sin(direction + index / 20)] as const
      // Five decimals, about a metre, keep the numbers short.
      const coordinates = at.map(degrees => Number(degrees.toFixed(5)))
      // Route 1 has R11 to R16, and route 3 ends with R36. The two numbers are not separated, so
      // stop 11 of route 1 and stop 1 of route 11 would both be R111.
      const code = `R${route + 1}${index + 1}`
      // The position is kept twice: loc with longitude first, and location as text with latitude
      // first, like that of a school. Fares fall from 1200 at the far end to 700 at the sixth
      // stop.
      const stop = sample.add(BusStops, {
        ...master('map', code),
        stopName,
        rates: String(1200 - index * 100),
        loc: { type: 'Point', coordinates },
        location: coordinates.toReversed().join(','),
      })
      // The far end is picked up first and dropped last: six stops give 07:05 to 07:40 in the
      // morning and 14:50 down to 14:15 in the afternoon. The hour is fixed, so a ninth stop would
      // leave it, with 07:61 and a negative minute.
      const minutes = (from: number, each: number) => String(from + each * index).padStart(2, '0')
      return {
        id: stop._id,
        code,
        stopName,
        stopNum: index + 1,
        loc: { type: 'Point', coordinates },
        pickUp: `07:${minutes(5, 7)}`,
        drop: `14:${minutes(50, -7)}`,
        chrg: String(1200 - index * 100),
      }
    })
    // There is no section, so the id is like 'GRN-2025-Route1'. The stops are passed in given,
    // which is spread last in addClass.
    addClass(sample, 'GRN', {
      class1: `Route${route + 1}`,
      typeOfClass: 'BusRoute',
      classDescription: `Route ${route + 1}: ${name}`,
      classDescriptionLong: `<p>From ${stops[0]} by ${stops.slice(1).join(', ')} to the school.</p>`,
      busNoReg: `MH 12 AB 100${route + 1}`,
      busDriver: [],
      busStop,
    })
  }
}
