/*
 * Holds the table of sheet layouts, each a title with ordered columns, and finds one by its key.
 * The helper `sheet` puts the action column in front; Medical and Events are written out without
 * it, so their rows begin with data. Columns that several sheets share are constants spread into
 * them, and the place of each spread decides where its cells stand in a row. `sheetOf` takes a key
 * as text, follows `repeats` first and then looks in the table, so an alias yields the columns of
 * one sheet under the title of another.
 */
import type { SheetColumn } from './columns.ts'

/**
 * The kinds of sheet, by their key. The order of the columns is the row format that client and service share; their names
 * are only for the code.
 */
export interface SheetLayout {
  /**
   * Need not be the title that `sheetOf` gives: key 13 has the columns of sheet 4 but bears the
   * title of sheet 0.
   */
  title: string
  /**
   * A cell belongs to a column by its position alone. In sheet 7 a row is action, code, desc,
   * applicableFor, at 0 to 3; a column put between them shifts the later cells, so both sides have
   * to change together.
   */
  columns: Readonly<Record<string, SheetColumn>>
}

/** The first column says what is done with the row. */
const sheet = <const A extends readonly string[], const C extends SheetLayout['columns']>(
  title: string,
  actions: A,
  columns: C,
) => ({ title, columns: { action: ['Check', actions] as const, ...columns } })

/**
 * In a column with a list, a text outside the list is then kept as written instead of being
 * refused: for the class type of sheet 2, "main" becomes "Main" and "Sports" stays "Sports".
 */
const lenient = { lenient: true } as const
/**
 * `readCell` stores one of these two texts, not a boolean. "Yes", "y", "1" and "Active" all become
 * "true"; "maybe" is refused.
 */
const trueFalse = ['true', 'false'] as const
/**
 * The same words are understood as for true and false, but stored in this spelling: "yes" becomes
 * "Active" and "0" becomes "Inactive".
 */
const activity = ['Active', 'Inactive'] as const
/**
 * A whole column, title included, so sheets take it by its name. "m" and "boy" are read as "Male",
 * "f" and "girl" as "Female".
 */
const gender = ['Gender', ['Male', 'Female', 'Other']] as const
/**
 * No other words are known for these: "student" is read as "Student" because case doesn't count,
 * but "Pupil" is refused.
 */
const badgeHolders = ['Student', 'Teacher', 'Other'] as const
/**
 * Spread first, these stand at 1 to 3, right after the action, and the sheet's own columns begin
 * at 4. Sheet 2 lists its columns itself, since there the year comes only after the long
 * description.
 */
const ofClass = { class1: 'Class', section: 'Section', year: 'Year' } as const
/**
 * Makes the difference between the sheets for many routes (19, 20, 30) and those for one (191,
 * 201, 301), which leave these two cells out. The stop of a passenger is thus at 7 in sheet 19 and
 * at 5 in sheet 191.
 */
const ofRoute = { route: 'BusRoute', year: 'Year' } as const
/**
 * `as const` keeps each pair a tuple with a literal 'day'; as a plain array of strings it would
 * not fit `SheetColumn`. The format in the title is for people: `readCell` goes by 'day'.
 */
const onRoute = { doj: ['DOJ\nYYYY-MM-DD', 'day'], dol: ['DOL\nYYYY-MM-DD', 'day'] } as const
/**
 * Serves sheets 19 and 191, so a change here alters the rows of both. The days are spread between
 * name and stop, and that is where their cells stand.
 */
const passenger = {
  studentID: 'Student\nID',
  name: 'Student\nName',
  ...onRoute,
  stop: 'BusStop Code',
  feeId: 'FeeId',
} as const
/**
 * Serves sheets 20 and 201. The role is a plain text here, whereas sheet 22 takes only the roles
 * of its list.
 */
const attender = { teacherID: 'Employee\nID', name: 'Employee\nName', ...onRoute, role: 'Role' } as const
/**
 * Serves sheets 30 and 301. Times are stored as HH:MM on the 24-hour clock, so "4.15 PM" becomes
 * "16:15" and "25:10" is refused. A stop number loses leading zeros: "007" becomes "7".
 */
const routeStop = {
  stop: 'BusStop Code',
  name: 'BusStop Name',
  pickUp: ['Pick up\nHH:MM', 'time'],
  drop: ['Drop\nHH:MM', 'time'],
  number: ['Stop\nNumber', 'number'],
} as const
/**
 * Serves sheets 52 and 53. Columns to be kept blank still take up their place, so the code is at 2
 * even where the cell before it is empty. An empty cell reads as undefined, which is not the null
 * that empties a field.
 */
const stockEntry = {
  internalCode: 'Internal Code\nKeep Blank',
  code: 'Code',
  desc: 'Desc\nKeep Blank',
  quantity: 'Quantity',
  date: ['Date', 'day'],
} as const
/**
 * Comes after holder and name in sheets 63 and 64. All four are titles alone, so `readCell` hands
 * them on as trimmed text: "Y" stays "Y", and the dates are not read as days.
 */
const tag = {
  tagId: 'Tag Id',
  active: 'Active(Y/N)\nFor update must be Y',
  from: 'Date From\nYYYY-MM-DD',
  to: 'Date To\nYYYY-MM-DD\nFor update must be blank for Active',
} as const

// biome-ignore format: a sheet reads like its heading
export const sheetLayouts = {
  0: sheet('Employee', ['I'], {
    teacherID: 'Employee\nId', altId: 'Alternate\nId', name: 'Employee Name', gender, status: ['Status', activity],
    phone: 'Phone No', mobile: 'Mobile No', mail: 'Mail Id', address: 'Address', designation: 'Designation',
    category: 'Employee\nCategory', dob: ['dob', 'day'], doj: ['doj', 'day'], maritalStatus: 'MaritalStatus',
    contactName: 'Contact Name', relation: 'Relation', contactMobile: 'RMobile Number',
    graduation: ['Graduation', ['UG', 'PG', 'DR', 'Others']], highestGraduation: 'Highest Graduation',
  }),
  1: sheet('Student', ['I'], {
    studentID: 'Student\nID', admissionNo: 'Admission\nNo', aadhaar: 'Aadhaar\nNo', altId: 'Alternate Id/EMIS\nNo',
    otherId: 'Other\nId', name: 'Student\nName', status: ['Status', activity], gender, dob: ['DOB', 'day'],
    doj: ['DOJ', 'day'], bloodGroup: 'BG', house: 'House Id', community: 'Community', caste: 'Caste',
    casteCertificate: 'Caste Certificate\nNo', religion: 'Religion', nationality: 'Nationality',
    motherTongue: 'Mother Tongue', studentType: ['StudentType', ['Normal', 'RTE']], address: 'Address',
    mail: 'Student\nMailId', mobile: 'Student\nMobileNo',
    name1: 'Relation1\nName', relation1: 'Relationship', mobile1: 'Mobile\nNo', phone1: 'Phone\nNo', mail1: 'MailId',
    office1: 'Office\nAddress', occupation1: 'Occupation', qualification1: 'Qualification',
    name2: 'Relation2\nName', relation2: 'Relationship', mobile2: 'Mobile\nNo', phone2: 'Phone\nNo', mail2: 'MailId',
    office2: 'Office\nAddress', occupation2: 'Occupation', qualification2: 'Qualification',
    photo: 'Student\nPhoto URL', spare1: '', spare2: '', spare3: '',
  }),
  2: sheet('Class List', ['Update', 'Insert'], {
    class1: 'Class', section: 'Section', status: ['Status', activity, lenient],
    typeOfClass: ['Class Type', ['Main', 'Others', 'Extra', 'BusRoute'], lenient], desc: 'Class\nDescription',
    longDesc: 'Class\nLong Description', year: 'Year', maxSeats: ['Max Seat', 'number'],
    filledSeats: ['Filled Seat', 'number'], enrol: ['Enrollment', trueFalse], autoEnrol: ['Auto Enroll', trueFalse],
    enrolFrom: ['Enroll\nStart Date', 'day'], enrolTo: ['Enroll\nEnd Date', 'day'], teacherID: 'Class\nTeacher Id',
    teacherName: 'Class\nTeacher Name', feeTemplate: 'Fee\nTemplate',
  }),
  3: sheet('Class-Student List', ['I'], {
    ...ofClass, studentID: 'Student Id', admissionNo: 'Admission No', name: 'Name', rollNo: 'Roll No',
    doj: ['DOJ', 'day'], feeId: 'FeeId',
  }),
  4: sheet('Class-Teacher List', ['I'], {
    ...ofClass, teacherID: 'Teacher Id', name: 'Teacher Name', doj: ['DOJ', 'day'], role: 'Role',
  }),
  5: sheet('FeeTemplate', ['I'], {
    code: 'Code', desc: 'Description', total: ['Total\nAmount', 'number'], title: 'Title', id: 'Id', payment: 'Payment',
    validFrom: ['Valid\nStart Date', 'day'], validTo: ['Valid\nEnd Date', 'day', lenient],
    payFrom: ['Payment\nStart Date', 'day'], payTo: ['Payment\nEnd Date', 'day'],
  }),
  6: sheet('Assessment List', ['I'], {
    code: 'Assessment ID', subject: 'Assessment Area', subjectCategory: 'Assessment\nCategory',
    assessmentType: ['Assessment\nType', ['sub', 'test', 'oth']], applicableFor: 'Applicable Classes',
    overview: 'Overview', content: 'Content',
  }),
  7: sheet('Term List', ['I'], { code: 'Term ID', desc: 'Description', applicableFor: 'Applicable Classes' }),
  8: sheet('Badge List', ['I'], {
    code: 'Badge ID', type: ['Type', ['Badge', 'Note']], desc: 'Description', image: 'Badge\nImage Url',
    points: 'Points', applicableFor: ['Applicable For\nStudent/Teacher', badgeHolders],
  }),
  9: sheet('Time Table', ['I'], {
    cls: 'Class', validFrom: ['Valid From\nYYYY-MM-DD', 'day'], validTo: ['Valid To\nYYYY-MM-DD', 'day'],
    start: 'Start Time\nHH:MM', end: 'End Time\nHH:MM',
    monSubject: 'Monday\nSubject', monTeacher: 'Monday\nTeacher',
    tueSubject: 'Tuesday\nSubject', tueTeacher: 'Tuesday\nTeacher',
    wedSubject: 'Wednesday\nSubject', wedTeacher: 'Wednesday\nTeacher',
    thuSubject: 'Thursday\nSubject', thuTeacher: 'Thursday\nTeacher',
    friSubject: 'Friday\nSubject', friTeacher: 'Friday\nTeacher',
    satSubject: 'Saturday\nSubject', satTeacher: 'Saturday\nTeacher',
    sunSubject: 'Sunday\nSubject', sunTeacher: 'Sunday\nTeacher',
  }),
  10: sheet('Fee Details', ['I'], {
    code: 'Badge ID', type: 'Type', desc: 'Description', image: 'Image Url', points: 'Points',
    applicableFor: ['Applicable For', badgeHolders],
  }),
  11: sheet('Other Fee Details', ['I'], {
    year: 'Year', studentID: 'Student Id', name: 'Student Name', cls: 'class Id', desc: 'Description', payBy: 'PayBY',
    amount: 'Amount',
  }),
  12: sheet('Class-Subject-Teacher', ['I'], {
    ...ofClass, subject: 'Subject Id', elective: ['Elective', ['False', 'True']], teacherID: 'Teacher Id',
  }),
  17: sheet('Bus Route List', ['I', 'D'], {
    route: 'Bus Route Code(no spaces)', year: 'Year', desc: 'Bus Route Description', busNo: 'Bus No',
    driverID: 'Driver Id', driverName: 'Driver Name', status: 'Status',
  }),
  18: sheet('Bus Stop List', ['I', 'D'], {
    code: 'BusStop Code', name: 'Stop Name', position: 'Google Map Coordinates(Lat, Long)', charge: 'Charge Per Month',
    spare1: '', spare2: '',
  }),
  19: sheet('Bus Passengers List', ['I', 'D'], { ...ofRoute, ...passenger }),
  20: sheet('Bus Attenders List', ['I', 'D'], { ...ofRoute, ...attender }),
  21: sheet('Subject', ['', 'U'], {
    subject: 'Subject Id', name: 'Subject\nOptional', teacherID: 'Teacher Id', teacherName: 'Teacher Name\n(optional)',
  }),
  22: sheet('Teacher/Employee List', ['', 'U'], {
    teacherID: 'Teacher Id', name: 'Teacher Name\nOptional', doj: ['DOJ\nYYYY-MM-DD', 'day'],
    role: ['Role', ['Teacher', 'Class-Teacher', 'Driver', 'Assistant', 'Support-staff', 'Coordinator', 'Hostel-Warden']],
  }),
  23: sheet('Student List', ['', 'U'], {
    studentID: 'Student Id', name: 'Name\nOptional', rollNo: 'Roll No', doj: ['DOJ\nYYYY-MM-DD', 'day'],
    dol: ['DOL\nYYYY-MM-DD', 'day'], stop: 'bstop', feeId: 'FeeId', pickDrop: 'PickDropType',
  }),
  24: sheet('Term List', ['', 'U'], { term: 'Term Id', desc: 'Description\nOptional', share: 'Contribution\nin %' }),
  30: sheet('Bus Route Stops List', ['I', 'D'], { ...ofRoute, ...routeStop }),
  31: sheet('Vehicle List', ['I', 'D', 'U'], {
    status: ['Status', trueFalse], code: 'vCode', registration: 'Registration No', make: 'Make', model: 'Model',
    capacity: 'Capacity', insurance: ['Insurance', 'day'], serviced: ['Service Done On', 'day'],
  }),
  32: sheet('GPS Device List', ['I', 'D', 'U'], {
    status: ['status', trueFalse], code: 'Device Code', name: 'Device Name', imei: 'imei', sim: 'sim',
  }),
  51: sheet('Inventory List', ['I', 'D'], { code: 'Inventory Code', desc: 'Description', applicableFor: 'Applicable for' }),
  52: sheet('Incoming Inventory List', ['I', 'D'], { ...stockEntry, rate: 'Rate per Piece', comment: 'Comment' }),
  53: sheet('Outgoing Inventory List', ['I', 'D'], {
    ...stockEntry, studentID: 'Student Id', name: 'Student Name\nBlank', comment: 'Comment',
  }),
  54: sheet('Pack Definition', ['I', 'D'], {
    internalCode: 'Internal Code\nKeep Blank', packId: 'Pack Id', packDesc: 'Pack Desc', code: 'Code',
    desc: 'Code Desc\nKeep Blank', quantity: 'Quantity',
  }),
  61: sheet('Uniform Code Definition', ['I', 'U', 'D'], {
    code: 'Dress Code', desc: 'Description', sizes: 'Sizes', applicableFor: 'Applicable for',
    inventoryCode: 'Inventory Code',
  }),
  62: sheet('Measurement ', ['I', 'U', 'D'], {
    studentKey: 'StudentKey', studentID: 'Student ID', name: 'Student Name\nKeep Blank', neck: 'Neck',
    shoulder: 'Shoulder', chest: 'Chest', waist: 'Waist', sleeve: 'Sleeve', jacket: 'Jacket', bicep: 'Bicep',
    wrist: 'Wrist', hip: 'Hip', inseam: 'inseam', outsideLeg: 'Outside Leg', rise: 'Rise', thigh: 'Thigh', knee: 'Knee',
  }),
  63: sheet('Tags Load (Student)', ['', 'U'], { holder: 'Student ID', name: 'Student Name\n(Ignored)', ...tag }),
  64: sheet('Tags Load (Staff)', ['', 'U'], { holder: 'Staff ID', name: 'Staff Name\n(Ignored)', ...tag }),
  191: sheet('Passengers for route', ['', 'U'], passenger),
  201: sheet('Support Staff for route', ['', 'U'], attender),
  301: sheet('Bus Stops for route', ['', 'U'], routeStop),
  Results: sheet('Marks', ['Insert'], {
    studentID: 'Student ID', class1: 'Class', section: 'Section', reference: 'Reference', year: 'Year',
    resultType: 'Result Type', category: 'Category', subjectCode: 'Subject Code', subject: 'Subject',
    range: 'Marks Range', marks: 'Marks', status: ['Status', ['Hide', 'Show']], pdfRef: 'PdfRef',
  }),
  Medical: {
    title: 'Medical Details',
    columns: {
      studentID: 'Student ID', cls: 'Class Id', date: ['Observation Date', 'day'], hgt: 'Height (cm)',
      wgt: 'Weight (kg)', visionL: 'Vision (L)', visionR: 'Vision (R)', dental: 'Dental hygine',
      aler: 'Allergy/Other Health condition', drnote: "Doctor's note",
    },
  },
  book: sheet('Books', ['NoAction', 'Insert', 'Delete'], {
    _id: 'Internal\nId', bookId: 'Book\nId', bookTitle: 'Book Title', bookAuthor: 'Book Author',
    bookCategory: 'Genre\nCategory', bookSubCategory: 'Sub Genre\nSub Category', bookISBNCode: 'ISBN Code',
    bookLanguage: 'Language', bookPublisher: 'Publisher', bookPublishYear: ['Publish\nYear', 'year'],
    bookPurchaseDate: ['Buy\nDate', 'day'], bookPurchasePrice: 'Price', bookDescription: 'Synopsis\nDescription',
    bookStatus: 'Status', bookAvailable: 'Availability',
  }),
  Events: {
    title: 'Events',
    columns: {
      eventId: 'Event Id', type: ['Event Type\n(TimeTable/ Holiday/ Others)', ['TimeTable', 'Holiday', 'Others']],
      eventFor: 'Event For', title: 'Title', allDay: ['AllDay\n(true/false)', trueFalse],
      recurring: ['Recurring\n(true/false)', trueFalse], days: 'Days', startTime: ['Start Time', 'time'],
      startDate: ['Start Date', 'day'], endTime: ['End Time', 'time'], endDate: ['End Date', 'day'],
    },
  },
} as const satisfies Record<string, SheetLayout>

/**
 * The numbered sheets are number literals in this type, though at run time the keys of an object
 * are texts. That is why `repeats` names 4 and not '4', and why `sheetOf` has to cast. The aliases
 * 13 to 16 are not among them.
 */
export type SheetKey = keyof typeof sheetLayouts

/** Keys that stand for another's sheet: that one, and the one whose title they bear. */
const repeats = new Map<string, readonly [sheet: SheetKey, title: SheetKey]>([
  ['13', [4, 0]],
  ['14', [3, 1]],
  ['15', [12, 12]],
  ['16', [7, 7]],
])

/** The sheets that hold the lists of one class. */
export const classSheets = ['21', '22', '23', '24']

/** The same for one bus route. */
export const routeSheets = ['191', '201', '301']

/** The sheet of a key as addresses and calls have it. */
export function sheetOf(dtype: string): (SheetLayout & { key: string }) | undefined {
  // An alias gives two keys, one for the columns and one for the title; any other key serves as
  // both. The cast proves nothing about `dtype`: the next line does the checking.
  const [key, titled] = repeats.get(dtype) ?? [dtype as SheetKey, dtype as SheetKey]
  // Asks for own keys, as `in` would also find inherited names such as "toString". Testing `key`
  // is enough: `titled` is either the same or comes from `repeats`, where the type admits only
  // keys of the table.
  if (!Object.hasOwn(sheetLayouts, key)) return undefined
  // The key returned is that of the columns, not the one asked for: "13" gives key "4", the title
  // "Employee" and the columns of the class-teacher list. `String` is needed because `repeats`
  // holds numbers.
  return { key: String(key), title: sheetLayouts[titled].title, columns: sheetLayouts[key].columns }
}
