/*
 * Lays down what a row of each kind of sheet consists of: its columns in order, how their cells
 * are read, which of them say what the row is about and which it can't do without. Rows travel as
 * bare lists of cells, so a cell has its meaning only from its place, and moving a column changes
 * what sent or kept rows say. `sheetOf` leads from the key in a call through `keys` to a layout,
 * which the reading of rows and their division into portions then go by. `namingIn` turns the
 * names of the key's columns into places, for code that has only the cells. Columns that several
 * sheets share are defined once and spread into each, so a change to one of these reaches all
 * sheets that use it.
 */
import { far } from '../days.ts'
import type { SheetColumn } from './columns.ts'

/**
 * The kinds of sheet, by their names. The order of the columns is the row format that client and service share; their names
 * are only for the code.
 */
export interface SheetLayout extends SheetShape {
  /**
   * A title doesn't identify a sheet: `terms` and `termShares` are both called "Term List", and
   * `sheetOf` may put the title of another layout here. Go by the name or the key instead.
   */
  title: string
}

/** What a sheet is made of. */
export interface SheetShape {
  /**
   * The cell at a place belongs to the column at the same place. A column that is only a text is a
   * heading over plain text; otherwise the heading comes first and then how the cell is read,
   * either a word such as 'day' or the list of values it may have. Names must not look like whole
   * numbers, because JavaScript would move those to the front. `sheet` puts `action` first; where
   * a layout is written out without it, as for `checkUps`, the cells begin with data at place 0.
   */
  columns: Readonly<Record<string, SheetColumn>>
  /** The columns that say what a row is about. No two rows of a sheet are about the same. */
  key: readonly string[]
  /** Those of them that name a record. What else the key of a brought row says is part of that, and is corrected there. */
  record?: readonly string[]
  /** The columns that tell rows apart where several may share the key, as the lessons of a class at one time. */
  apart?: readonly string[]
  /** Of columns about somebody beside the one whom the row is about: the column that names them. */
  ofWhom?: Readonly<Record<string, string>>
  /** The columns without which a row is refused. */
  needs: readonly string[]
}

/** The places of those columns that say what a row is about. */
export function namingIn({ columns, key, apart = [] }: SheetShape) {
  // `Object.keys` keeps the order in which the columns are written, and that is the order of the
  // cells.
  const names = Object.keys(columns)
  // A name that is no column gets -1, which finds no cell. The compiler refuses such names in what
  // is passed to `sheet`, but in `record`, `ofWhom` and the layouts written out in full any text
  // would do, so take care there when renaming a column.
  const placesOf = (some: readonly string[]) => some.map(name => names.indexOf(name))
  // For `fines` the columns run action 0, year 1, studentID 2, name 3, cls 4, desc 5, payBy 6,
  // amount 7. Its key is then at 1, 2, 5 and 6, and what tells its rows apart is at 7. A sheet
  // without `apart` gets an empty list for it.
  return { key: placesOf(key), apart: placesOf(apart) }
}
export type Naming = ReturnType<typeof namingIn>

/**
 * The names of the columns that a call of `sheet` passes, so that a misspelt one in its key, its
 * needs or `apart` doesn't compile. `action` is not among them, because `sheet` adds that column
 * itself.
 */
type Names<C> = readonly (keyof C & string)[]

/** The first column says what is done with the row. What a row needs is its key, unless it says otherwise. */
const sheet = <
  const A extends readonly string[],
  const C extends SheetLayout['columns'],
  const K extends Names<C>,
  const N extends Names<C> = K,
>(
  title: string,
  actions: A,
  key: K,
  columns: C,
  needs?: N,
  apart: Names<C> = [],
) => ({
  title,
  key,
  apart,
  needs: (needs ?? key) as NoInfer<N>,
  columns: { action: ['Check', actions] as const, ...columns },
})

/**
 * Lets a list of values take others as well: with it, "Club" under a list of Main and Extra stays
 * "Club" instead of being refused.
 */
const lenient = { lenient: true } as const
/**
 * Reading answers with the spelling of the list, whatever the case of the cell. Here that is
 * "true", while the `elective` column has a list of its own and gives "True", so the two lists
 * can't be exchanged.
 */
const trueFalse = ['true', 'false'] as const
const activity = ['Active', 'Inactive'] as const
const gender = ['Gender', ['Male', 'Female', 'Other']] as const
const badgeHolders = ['Student', 'Teacher', 'Other'] as const
/**
 * Heading first, then the way of reading. A span such as "2026-27" is refused, as it is not one
 * year.
 */
const year = ['Year', 'year'] as const
/**
 * For sheets that begin with these three. `classes` and `marks` have other columns in between and
 * write them out, so a change here doesn't reach those two.
 */
const ofClass = { class1: 'Class', section: 'Section', year } as const
/**
 * The order in which the parts of a class are joined to a key. Most sheets that use it need only
 * `class1`, and a part left empty still keeps its place: class 5 without a section in 2026 gives
 * "5||2026" at first.
 */
const classKey = ['class1', 'section', 'year'] as const
const ofRoute = { route: 'BusRoute', year } as const
/**
 * The headings ask for one form of day, but the reader takes others too: "15-Mar-26" becomes
 * 2026-03-15. `roll` has these columns as well, not only the sheets of the routes.
 */
const onRoute = { doj: ['DOJ\nYYYY-MM-DD', 'day', far], dol: ['DOL\nYYYY-MM-DD', 'day'] } as const
const whose = { whose: 'name' } as const
/**
 * Serves two sheets: `passengers` is about one route and takes it as it is, while `allPassengers`
 * puts route and year before it. The key differs accordingly: `studentID` alone in the one, route,
 * year and `studentID` in the other. A column added here moves the later cells in both.
 */
const passenger = {
  studentID: 'Student\nID',
  name: ['Student\nName', 'text', whose],
  ...onRoute,
  stop: 'BusStop Code',
  feeId: 'FeeId',
} as const
/**
 * Neither case nor the hyphen matters when a cell is read: "class teacher" gives "Class-Teacher".
 * What comes out is the spelling of this list.
 */
const role = [
  'Role',
  ['Teacher', 'Class-Teacher', 'Driver', 'Assistant', 'Support-staff', 'Coordinator', 'Hostel-Warden'],
] as const
/**
 * As with the passengers, `crew` takes this as it is, and `allCrews` puts route and year before
 * it.
 */
const attender = { teacherID: 'Employee\nID', name: 'Employee\nName', ...onRoute, role } as const
/**
 * Shared by `routeStops` and `allRouteStops`. Times come out in the 24-hour form, so "4:05 pm" is
 * read as 16:05.
 */
const routeStop = {
  stop: 'BusStop Code',
  name: 'BusStop Name',
  pickUp: ['Pick up\nHH:MM', 'time'],
  drop: ['Drop\nHH:MM', 'time'],
  number: ['Stop\nNumber', 'number'],
} as const
/**
 * The beginning of both stock sheets after the action. Their key is `internalCode`, but they don't
 * need it. A row without it has no key, so `readSheet` compares it with no other: two equal
 * deliveries on one day are both taken. When `outgoing` is divided, such a row counts as a record
 * of its own.
 */
const stockEntry = {
  internalCode: 'Internal Code\nKeep Blank',
  code: 'Code',
  desc: 'Desc\nKeep Blank',
  quantity: ['Quantity', 'number'],
  date: ['Date', 'day'],
} as const
/**
 * Follows the holder and the name in both sheets of tags, so `tagId` is at place 3 in either. The
 * key of these sheets is the holder, not the tag: two rows for one holder are refused even if
 * their tags differ.
 */
const tag = {
  tagId: 'Tag Id',
  active: ['Active(Y/N)\nFor update must be Y', ['Y', 'N']],
  from: ['Date From\nYYYY-MM-DD', 'day'],
  to: ['Date To\nYYYY-MM-DD\nFor update must be blank for Active', 'day'],
} as const

// biome-ignore format: a day is a line
const lessons = {
  monSubject: 'Monday\nSubject', monTeacher: 'Monday\nTeacher',
  tueSubject: 'Tuesday\nSubject', tueTeacher: 'Tuesday\nTeacher',
  wedSubject: 'Wednesday\nSubject', wedTeacher: 'Wednesday\nTeacher',
  thuSubject: 'Thursday\nSubject', thuTeacher: 'Thursday\nTeacher',
  friSubject: 'Friday\nSubject', friTeacher: 'Friday\nTeacher',
  satSubject: 'Saturday\nSubject', satTeacher: 'Saturday\nTeacher',
  sunSubject: 'Sunday\nSubject', sunTeacher: 'Sunday\nTeacher',
} as const
/**
 * What tells the rows of `timetable` apart. Two rows for one class, first day and start may both
 * stand if any of these fourteen cells differs, say Maths in one and Art in the other on Monday.
 * If all fourteen agree, the rows are about the same: both are refused if they differ elsewhere,
 * as in their end, and only the later one if they repeat each other. The cast is needed because
 * `Object.keys` gives plain strings, which `sheet` wouldn't take as names of columns.
 */
const lessonCells = Object.keys(lessons) as (keyof typeof lessons)[]

/**
 * With 1 or 2 after them, these must be names of columns in `students`. The name of the contact is
 * missing here because the others refer to it. `mobile` and `mail` without a number are the
 * student's own and get no entry.
 */
const contactColumns = ['relation', 'mobile', 'phone', 'mail', 'office', 'occupation', 'qualification']
/**
 * Gives fourteen entries, from `relation1: 'name1'` to `qualification2: 'name2'`. So a changed
 * `mobile2` is told of the person in `name2`, not of the student whom the row is about.
 */
const ofContacts = Object.fromEntries(
  [1, 2].flatMap(place => contactColumns.map(name => [`${name}${place}`, `name${place}`])),
)

// biome-ignore format: a sheet reads like its heading
export const sheetLayouts = {
  employees: sheet('Employee', ['I'], ['teacherID'], {
    teacherID: 'Employee\nId', altId: 'Alternate\nId', name: 'Employee Name', gender, status: ['Status', activity],
    phone: ['Phone No', 'phone'], mobile: ['Mobile No', 'phone'], mail: ['Mail Id', 'mail'], address: 'Address',
    designation: 'Designation', category: 'Employee\nCategory', dob: ['dob', 'day', far], doj: ['doj', 'day', far],
    maritalStatus: 'MaritalStatus', contactName: 'Contact Name', relation: 'Relation',
    contactMobile: ['RMobile Number', 'phone'], graduation: ['Graduation', ['UG', 'PG', 'DR', 'Others']],
    highestGraduation: 'Highest Graduation',
  }),
  students: { ofWhom: ofContacts, ...sheet('Student', ['I'], ['studentID'], {
    studentID: 'Student\nID', admissionNo: ['Admission\nNo', 'code'], aadhaar: 'Aadhaar\nNo', altId: 'Alternate Id/EMIS\nNo',
    otherId: 'Other\nId', name: 'Student\nName', status: ['Status', activity], gender, dob: ['DOB', 'day', far],
    doj: ['DOJ', 'day', far], bloodGroup: 'BG', house: 'House Id', community: 'Community', caste: 'Caste',
    casteCertificate: 'Caste Certificate\nNo', religion: 'Religion', nationality: 'Nationality',
    motherTongue: 'Mother Tongue', studentType: ['StudentType', ['Normal', 'RTE']], address: 'Address',
    mail: ['Student\nMailId', 'mail'], mobile: ['Student\nMobileNo', 'phone'],
    name1: 'Relation1\nName', relation1: 'Relationship', mobile1: ['Mobile\nNo', 'phone'],
    phone1: ['Phone\nNo', 'phone'], mail1: ['MailId', 'mail'], office1: 'Office\nAddress', occupation1: 'Occupation',
    qualification1: 'Qualification',
    name2: 'Relation2\nName', relation2: 'Relationship', mobile2: ['Mobile\nNo', 'phone'],
    phone2: ['Phone\nNo', 'phone'], mail2: ['MailId', 'mail'], office2: 'Office\nAddress', occupation2: 'Occupation',
    qualification2: 'Qualification',
    photo: 'Student\nPhoto URL', spare1: '', spare2: '', spare3: '',
  }) },
  classes: sheet('Class List', ['Update', 'Insert'], classKey, {
    class1: 'Class', section: 'Section', status: ['Status', activity],
    typeOfClass: ['Class Type', ['Main', 'Others', 'Extra', 'BusRoute'], lenient], desc: 'Class\nDescription',
    longDesc: 'Class\nLong Description', year, maxSeats: ['Max Seat', 'number'], filledSeats: ['Filled Seat', 'number'],
    enrol: ['Enrollment', trueFalse], autoEnrol: ['Auto Enroll', trueFalse], enrolFrom: ['Enroll\nStart Date', 'day'],
    enrolTo: ['Enroll\nEnd Date', 'day'], teacherID: 'Class\nTeacher Id', teacherName: 'Class\nTeacher Name',
    feeTemplate: 'Fee\nTemplate',
  }, ['class1']),
  allRolls: sheet('Class-Student List', ['I'], [...classKey, 'studentID'], {
    ...ofClass, studentID: 'Student Id', admissionNo: 'Admission No', name: 'Name', rollNo: ['Roll No', 'code'],
    doj: ['DOJ', 'day', far], feeId: 'FeeId',
  }, ['class1', 'studentID']),
  allStaff: sheet('Class-Teacher List', ['I'], [...classKey, 'teacherID'], {
    ...ofClass, teacherID: 'Teacher Id', name: 'Teacher Name', doj: ['DOJ', 'day', far], role,
  }, ['class1', 'teacherID']),
  feeTemplates: { record: ['code'], ...sheet('FeeTemplate', ['I'], ['code', 'id'], {
    code: 'Code', desc: 'Description', total: ['Total\nAmount', 'amount'], title: 'Title', id: 'Id',
    payment: ['Payment', 'amount'], validFrom: ['Valid\nStart Date', 'day', far], validTo: ['Valid\nEnd Date', 'day', far],
    payFrom: ['Payment\nStart Date', 'day', far], payTo: ['Payment\nEnd Date', 'day', far], year: ['School\nYear', 'year'],
  }, ['code', 'title', 'id', 'payment', 'validFrom', 'validTo', 'payFrom', 'payTo', 'year']) },
  subjects: sheet('Assessment List', ['I'], ['code'], {
    code: 'Assessment ID', subject: 'Assessment Area', subjectCategory: 'Assessment\nCategory',
    assessmentType: ['Assessment\nType', ['sub', 'test', 'oth']], applicableFor: 'Applicable Classes',
    overview: 'Overview', content: 'Content',
  }, ['code', 'subject']),
  terms: sheet('Term List', ['I'], ['code'], {
    code: 'Term ID', desc: 'Description', applicableFor: 'Applicable Classes',
  }),
  badges: sheet('Badge List', ['I'], ['code'], {
    code: 'Badge ID', type: ['Type', ['Badge', 'Note']], desc: 'Description', image: 'Badge\nImage Url',
    points: ['Points', 'number'], applicableFor: ['Applicable For\nStudent/Teacher', badgeHolders],
  }, ['code', 'type', 'points']),
  timetable: sheet('Time Table', ['I'], ['cls', 'validFrom', 'start'], {
    cls: 'Class', validFrom: ['Valid From\nYYYY-MM-DD', 'day', far], validTo: ['Valid To\nYYYY-MM-DD', 'day', far],
    start: ['Start Time\nHH:MM', 'time'], end: ['End Time\nHH:MM', 'time'], ...lessons,
  }, ['cls', 'validFrom', 'validTo', 'start', 'end'], lessonCells),
  feeDetails: sheet('Fee Details', ['I'], ['code'], {
    code: 'Badge ID', type: ['Type', ['Badge', 'Note']], desc: 'Description', image: 'Image Url',
    points: ['Points', 'number'], applicableFor: ['Applicable For', badgeHolders],
  }, ['code', 'type', 'points']),
  // A child may lose two books on one day.
  fines: { record: ['year', 'studentID'], ...sheet('Other Fee Details', ['I'], ['year', 'studentID', 'desc', 'payBy'], {
    year, studentID: 'Student Id', name: 'Student Name', cls: 'class Id', desc: 'Description', payBy: ['PayBY', 'day'],
    amount: ['Amount', 'amount'],
  }, ['year', 'studentID', 'desc', 'payBy', 'amount'], ['amount']) },
  allTaught: sheet('Class-Subject-Teacher', ['I'], [...classKey, 'subject'], {
    ...ofClass, subject: 'Subject Id', elective: ['Elective', ['False', 'True']], teacherID: 'Teacher Id',
  }, ['class1', 'subject']),
  routes: sheet('Bus Route List', ['I', 'D'], ['route', 'year'], {
    route: 'Bus Route Code(no spaces)', year, desc: 'Bus Route Description', busNo: 'Bus No', driverID: 'Driver Id',
    driverName: 'Driver Name', status: ['Status', activity],
  }, ['route']),
  busStops: sheet('Bus Stop List', ['I', 'D'], ['code'], {
    code: 'BusStop Code', name: 'Stop Name', position: 'Google Map Coordinates(Lat, Long)',
    charge: ['Charge Per Month', 'amount'], spare1: '', spare2: '',
  }),
  allPassengers: sheet('Bus Passengers List', ['I', 'D'], ['route', 'year', 'studentID'], { ...ofRoute, ...passenger },
    ['route', 'studentID']),
  allCrews: sheet('Bus Attenders List', ['I', 'D'], ['route', 'year', 'teacherID'], { ...ofRoute, ...attender },
    ['route', 'teacherID']),
  taught: sheet('Subject', ['', 'U'], ['subject'], {
    subject: 'Subject Id', name: 'Subject\nOptional', teacherID: 'Teacher Id', teacherName: 'Teacher Name\n(optional)',
  }),
  staff: sheet('Teacher/Employee List', ['', 'U'], ['teacherID'], {
    teacherID: 'Teacher Id', name: 'Teacher Name\nOptional', doj: ['DOJ\nYYYY-MM-DD', 'day', far], role,
  }),
  roll: sheet('Student List', ['', 'U'], ['studentID'], {
    studentID: 'Student Id', name: ['Name\nOptional', 'text', whose], rollNo: ['Roll No', 'code'], ...onRoute, stop: 'bstop', feeId: 'FeeId',
    pickDrop: 'PickDropType',
  }),
  termShares: sheet('Term List', ['', 'U'], ['term'], {
    term: 'Term Id', desc: 'Description\nOptional', share: ['Contribution\nin %', 'percent'],
  }, ['term', 'share']),
  allRouteStops: sheet('Bus Route Stops List', ['I', 'D'], ['route', 'year', 'stop'], { ...ofRoute, ...routeStop }, ['route', 'stop']),
  vehicles: sheet('Vehicle List', ['I', 'D', 'U'], ['code'], {
    status: ['Status', trueFalse], code: 'vCode', registration: 'Registration No', make: 'Make', model: 'Model',
    capacity: ['Capacity', 'number'], insurance: ['Insurance', 'day', far], serviced: ['Service Done On', 'day', far],
  }),
  gpsDevices: sheet('GPS Device List', ['I', 'D', 'U'], ['code'], {
    status: ['status', trueFalse], code: 'Device Code', name: 'Device Name', imei: 'imei', sim: 'sim',
  }),
  inventory: sheet('Inventory List', ['I', 'D'], ['code'], {
    code: 'Inventory Code', desc: 'Description', applicableFor: 'Applicable for',
  }),
  // Without its internal code, each row is an entry of its own.
  incoming: sheet('Incoming Inventory List', ['I', 'D'], ['internalCode'], {
    ...stockEntry, rate: ['Rate per Piece', 'amount'], comment: 'Comment',
  }, ['code', 'quantity', 'date']),
  outgoing: sheet('Outgoing Inventory List', ['I', 'D'], ['internalCode'], {
    ...stockEntry, studentID: 'Student Id', name: 'Student Name\nBlank', comment: 'Comment',
  }, ['code', 'quantity', 'date']),
  packs: sheet('Pack Definition', ['I', 'D'], ['packId', 'code'], {
    internalCode: 'Internal Code\nKeep Blank', packId: 'Pack Id', packDesc: 'Pack Desc', code: 'Code',
    desc: 'Code Desc\nKeep Blank', quantity: ['Quantity', 'number'],
  }),
  uniforms: sheet('Uniform Code Definition', ['I', 'U', 'D'], ['code'], {
    code: 'Dress Code', desc: 'Description', sizes: 'Sizes', applicableFor: 'Applicable for',
    inventoryCode: 'Inventory Code',
  }),
  measurements: sheet('Measurement ', ['I', 'U', 'D'], ['studentKey', 'studentID'], {
    studentKey: 'StudentKey', studentID: 'Student ID', name: 'Student Name\nKeep Blank',
    neck: ['Neck', 'number'], shoulder: ['Shoulder', 'number'], chest: ['Chest', 'number'], waist: ['Waist', 'number'],
    sleeve: ['Sleeve', 'number'], jacket: ['Jacket', 'number'], bicep: ['Bicep', 'number'], wrist: ['Wrist', 'number'],
    hip: ['Hip', 'number'], inseam: ['inseam', 'number'], outsideLeg: ['Outside Leg', 'number'],
    rise: ['Rise', 'number'], thigh: ['Thigh', 'number'], knee: ['Knee', 'number'],
  }, []),
  studentTags: sheet('Tags Load (Student)', ['', 'U'], ['holder'], {
    holder: 'Student ID', name: 'Student Name\n(Ignored)', ...tag,
  }),
  staffTags: sheet('Tags Load (Staff)', ['', 'U'], ['holder'], { holder: 'Staff ID', name: 'Staff Name\n(Ignored)', ...tag }),
  passengers: sheet('Passengers for route', ['', 'U'], ['studentID'], passenger),
  crew: sheet('Support Staff for route', ['', 'U'], ['teacherID'], attender),
  routeStops: sheet('Bus Stops for route', ['', 'U'], ['stop'], routeStop),
  marks: { record: ['studentID', ...classKey, 'reference', 'resultType'], ...sheet('Marks', ['Insert'], [
    'studentID', ...classKey, 'reference', 'resultType', 'category', 'subjectCode', 'subject',
  ], {
    studentID: 'Student ID', class1: 'Class', section: 'Section', reference: 'Reference', year,
    resultType: 'Result Type', category: 'Category', subjectCode: 'Subject Code', subject: 'Subject',
    range: 'Marks Range', marks: ['Marks', 'mark'], status: ['Status', ['Hide', 'Show']], pdfRef: 'PdfRef',
  }, ['studentID', 'class1', 'reference', 'year', 'resultType', 'category', 'subject', 'marks']) },
  checkUps: {
    title: 'Medical Details',
    key: ['studentID', 'cls', 'date'],
    needs: ['studentID'],
    columns: {
      studentID: 'Student ID', cls: 'Class Id', date: ['Observation Date', 'day'], hgt: ['Height (cm)', 'number'],
      wgt: ['Weight (kg)', 'number'], visionL: ['Vision (L)', 'number'], visionR: ['Vision (R)', 'number'],
      dental: 'Dental hygiene', aler: 'Allergy/Other Health condition', drnote: "Doctor's note",
    },
  },
  books: sheet('Books', ['NoAction', 'Insert', 'Delete'], ['_id'], {
    _id: 'Internal\nId', bookId: 'Book\nId', bookTitle: 'Book Title', bookAuthor: 'Book Author',
    bookCategory: 'Genre\nCategory', bookSubCategory: 'Sub Genre\nSub Category', bookISBNCode: 'ISBN Code',
    bookLanguage: 'Language', bookPublisher: 'Publisher', bookPublishYear: ['Publish\nYear', 'year'],
    bookPurchaseDate: ['Buy\nDate', 'day', far], bookPurchasePrice: ['Price', 'amount'],
    bookDescription: 'Synopsis\nDescription', bookStatus: ['Status', ['Active', 'Retired', 'Disposed']],
    bookAvailable: ['Availability', ['Available', 'InCirculation', 'Reserved']],
  }, [], ['bookId']),
  events: {
    title: 'Events',
    key: ['eventId'],
    needs: ['eventId', 'type', 'eventFor', 'title'],
    columns: {
      eventId: 'Event Id', type: ['Event Type\n(TimeTable/ Holiday/ Others)', ['TimeTable', 'Holiday', 'Others']],
      eventFor: 'Event For', title: 'Title', allDay: ['AllDay\n(true/false)', trueFalse],
      recurring: ['Recurring\n(true/false)', trueFalse], days: 'Days', startTime: ['Start Time', 'time'],
      startDate: ['Start Date', 'day'], endTime: ['End Time', 'time'], endDate: ['End Date', 'day'],
    },
  },
} as const satisfies Record<string, SheetLayout>

/**
 * The exact names, not just any text, because the layouts are checked with `satisfies` and not
 * given a wider type. A name in `keys` without a layout therefore doesn't compile.
 */
export type SheetName = keyof typeof sheetLayouts

/** The sheets by the keys that addresses and calls have for them. Three stand for another's; two bear another's title. */
// biome-ignore format: tens are lines
const keys: Record<string, SheetName | readonly [sheet: SheetName, title: SheetName]> = {
  0: 'employees', 1: 'students', 2: 'classes', 3: 'allRolls', 4: 'allStaff', 5: 'feeTemplates', 6: 'subjects', 7: 'terms',
  8: 'badges', 9: 'timetable',
  10: 'feeDetails', 11: 'fines', 12: 'allTaught', 13: ['allStaff', 'employees'], 14: ['allRolls', 'students'],
  15: 'allTaught', 16: 'terms', 17: 'routes', 18: 'busStops', 19: 'allPassengers',
  20: 'allCrews', 21: 'taught', 22: 'staff', 23: 'roll', 24: 'termShares',
  30: 'allRouteStops', 31: 'vehicles', 32: 'gpsDevices',
  51: 'inventory', 52: 'incoming', 53: 'outgoing', 54: 'packs',
  61: 'uniforms', 62: 'measurements', 63: 'studentTags', 64: 'staffTags',
  191: 'passengers', 201: 'crew', 301: 'routeStops',
  Results: 'marks', Medical: 'checkUps', book: 'books', Events: 'events',
}
/**
 * Whole numbers come first, in rising order, then the words as they are written, since JavaScript
 * orders the keys of an object so. There are more keys than layouts: 7 and 16 both lead to
 * `terms`.
 */
export const sheetKeys = Object.keys(keys)

/** The sheets that hold the lists of one class. */
export const classSheets = ['21', '22', '23', '24']

/** The same for one bus route, each with the sheet of all routes. */
export const routeSheets: Readonly<Record<string, string>> = { 191: '19', 201: '20', 301: '30' }

/**
 * True for "19", but not for "21", "191" or "Medical". It doesn't ask whether there is such a
 * sheet: "99" passes here, and `sheetOf` then finds nothing. As only digits get past the pattern,
 * the lookup in `routeSheets` can't meet an inherited name such as "constructor".
 */
export const isOfSchool = (dtype: string) => /^\d+$/.test(dtype) && !classSheets.includes(dtype) && !routeSheets[dtype]

/** The sheet of a key as addresses and calls have it. */
export function sheetOf(dtype: string): (SheetLayout & { name: SheetName }) | undefined {
  // Without this, "99" would fail further down at the title of a layout that isn't there, and
  // "constructor" would find what every object inherits. Keys must match exactly: "07" is not "7".
  if (!Object.hasOwn(keys, dtype)) return undefined
  // `flat` makes a list of either form: "7" gives `['terms']` and leaves `titled` undefined, "13"
  // gives `['allStaff', 'employees']`.
  const [name, titled] = [keys[dtype]!].flat() as [SheetName, SheetName?]
  // The title has to come after the spread, or the layout's own would win. "13" has the columns,
  // key and name of `allStaff` under the title "Employee". Since the name remains that of the
  // layout, "14" is divided into portions just like "3". The result is a new object, but its
  // columns and lists are those of the shared layout, so they must not be changed.
  return { ...sheetLayouts[name], name, title: sheetLayouts[titled ?? name].title }
}
