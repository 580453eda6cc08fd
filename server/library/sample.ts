/*
 * Fills the library of the sample school GRN and its gate book. Books are put in the store first,
 * then loans, holds and requests are made on them through the same functions of the shelf that
 * serve real lending, so availability and lendings agree. The gate entries stand apart from these.
 * Students and employees have to be in the store beforehand, because borrowers and visitors are
 * picked from them. Dates are offsets in days from the sample's own day, negative ones in the
 * past.
 */
import { dayOf } from '../../contract/days.ts'
import type { Borrower } from '../../contract/library/books.ts'
import type { GateEntry } from '../../contract/library/gate.ts'
import { Books, GateEntries } from '../../contract/library/kinds.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { Sample } from '../sample/sample.ts'
import { employeeAsBorrower, note, studentAsBorrower, takeFromShelf } from './shelf.ts'

export default function library(sample: Sample) {
  sample.store.update(Schools, 'GRN', { set: { optSklLib1: 14, optSklLib2: 3 } })
  stock(sample)
  lend(sample)
  admit(sample)
}

/**
 * `stock` reads these by position. The index of a title also sets its ISBN, publisher, price and
 * year, so moving a row changes them.
 */
const titles = [
  ['The Kite over the Lake', 'Mira Joshi', 'Fiction', 'Adventure', 'Two cousins follow a lost kite across the hills.'],
  ['Grandmother’s Monsoon Tales', 'Leela Varma', 'Fiction', 'Folk tales', 'Twelve stories for rainy afternoons.'],
  ['How Rivers Work', 'Arun Bhatt', 'Science', 'Earth', 'From the spring to the sea, with experiments.'],
  ['Birds of Our Garden', 'Tara Menon', 'Science', 'Nature', 'Sixty birds, their songs and their nests.'],
  ['Forts and Their Stories', 'Vikram Desai', 'History', 'India', 'Who built them, and who lived in them.'],
  ['Poems for the School Bus', 'Imran Sethi', 'Poetry', 'Humour', 'Short verses to read aloud.'],
  ['My First Atlas', 'Gauri Nath', 'Reference', 'Geography', 'Maps of the states and the continents.'],
  ['Jungle ki Kahaniyan', 'Prem Lata', 'Fiction', 'Animals', 'Animal stories in easy Hindi.'],
  ['Teaching with Questions', 'Joseph Mathew', 'Education', 'Teaching', 'A handbook for the classroom.'],
] as const
const publishers = ['Banyan Leaf Books', 'Lakeside Press', 'Red Kettle Publishing']
/**
 * Nine titles in five copies make 45 books, numbered B1001 to B1045.
 */
const copies = 5
const numberOf = (index: number) => `B${1001 + index}`

function stock({ add, at, day, year }: Sample) {
  for (let index = 0; index < titles.length * copies; index++) {
    // The index runs through the titles before it starts on the next copy: 0 and 9 are two copies
    // of the first title. What hangs on `title` is the same for its copies, while the purchase
    // date goes by the round, from 400 days back for 0 to 8 to 520 for 36 to 44. Index 17 is the
    // second copy of the last title; `lend` names it nowhere.
    const title = index % titles.length
    const [bookTitle, bookAuthor, bookCategory, bookSubCategory, bookDescription] = titles[title]!
    add(Books, {
      _id: `GRN-${numberOf(index)}`,
      schoolID: 'GRN',
      bookId: numberOf(index),
      bookTitle,
      bookAuthor,
      bookCategory,
      bookSubCategory,
      bookDescription,
      bookISBNCode: `978-93-0000-${100 + title}-${title % 10}`,
      bookLanguage: bookTitle.startsWith('Jungle') ? 'Hindi' : 'English',
      bookPublisher: publishers[title % publishers.length],
      bookPublishYear: String(Number(year) - 3 - (title % 8)),
      bookPurchaseDate: dayOf(day(-400 - 30 * Math.floor(index / titles.length))),
      bookPurchasePrice: 150 + 25 * title,
      bookStatus: index === 17 ? 'Retired' : 'Active',
      bookAvailable: 'Available',
      creationDate: at(-200),
    })
  }
}

function lend({ store, all, get, at, day, pick, employee }: Sample) {
  // Only those with a status can borrow here, so no sample lending starts out as a leaver's.
  const students = all(Students).filter(each => each.schoolID === 'GRN' && each.status)
  // Without a name, or with one that no student bears, a picked student stands in.
  const student = (name?: string) =>
    studentAsBorrower(students.find(each => each.studentName === name) ?? pick(students))
  const teacher = employeeAsBorrower(employee('Asha Sundaram'))
  const book = (index: number) => get(Books, `GRN-${numberOf(index)}`)
  // The id joins book and borrower, so the same pair twice would be one record. The `creationDate`
  // given here replaces the present moment that `note` would set.
  const made = (index: number, whose: Borrower, offset: number) => ({
    ...whose,
    _id: `GRN-${numberOf(index)}-${whose.loanerId}`,
    creationDate: at(offset, '11:00'),
  })

  // No book may stand twice among loans and holds, since `takeFromShelf` throws unless the book is
  // available.
  const loans: [index: number, Borrower, dueIn: number][] = [
    [1, student('Ishaan Krishnan'), 5],
    [5, student('Diya Krishnan'), -3],
    [7, student('Kabir Anand'), 2],
    [13, teacher, 9],
    [19, student('Zoya Sheikh'), -8],
    [26, student(), -16],
    [33, student(), 11],
  ]
  // A loan runs 14 days: one due in 5 was made 9 days ago, one due 8 days ago was made 22 days
  // ago.
  for (const [index, whose, dueIn] of loans)
    takeFromShelf(store, book(index), {
      ...made(index, whose, dueIn - 14),
      recType: 'Allotted',
      returnDate: day(dueIn),
    })

  const holds: [index: number, Borrower, lastDay: number][] = [
    [3, student('Rohan Krishnan'), 2],
    [11, student('Kabir Anand'), 1],
    [21, teacher, 2],
    [24, student(), -2],
  ]
  // Here `pickupBy` makes `takeOut` mark the book as reserved. A hold with last day 2 was made
  // yesterday and frees the book on day 3; the one with -2 has run out.
  for (const [index, whose, lastDay] of holds)
    takeFromShelf(store, book(index), {
      ...made(index, whose, lastDay - 3),
      recType: 'Reserved',
      pickupBy: day(lastDay),
    })

  const requests: [index: number, Borrower][] = [
    [7, student('Ishaan Krishnan')],
    [1, student('Kabir Anand')],
    [5, teacher],
  ]
  // These books are out on loan to others. `note` alone leaves the availability as the loan has
  // set it.
  for (const [index, whose] of requests) note(store, book(index), { ...made(index, whose, -1), recType: 'Requested' })
}

const callers = [
  { desc: 'Suresh Pawar, courier', tomeet: 'The office, with a parcel', contact: '9800000101' },
  { desc: 'Latha Iyer, book seller', tomeet: 'The librarian', contact: '9800000102' },
  { desc: 'Manoj Gupta, electrician', tomeet: 'The computer room', contact: '9800000103' },
]

/** Somebody of each kind on each day of the last week. Those of today are still in. */
function admit({ add, all, at, day, pick }: Sample) {
  const students = all(Students).filter(each => each.schoolID === 'GRN' && each.status)
  const employees = all(Employees).filter(each => each.schoolID === 'GRN' && each.status)
  // The default is evaluated at each call, so each gets a fresh pick, and only number and name go
  // into the entry.
  const child = ({ studentID, studentName } = pick(students)) => ({ studentID, studentName })
  for (let offset = -6; offset <= 0; offset++) {
    const { teacherID: staffID, teacherName } = pick(employees)
    const parent = { desc: pick(['Mother', 'Father']), tomeet: 'The class teacher', contact: '9800000104' }
    const comers: [time: string, left: string, Pick<GateEntry, 'person'> & Partial<GateEntry>][] = [
      ['07:40', '16:10', { person: 'Staff', staffID, teacherName }],
      [
        '08:25',
        '15:00',
        { person: 'Student', ...child(), action: pick(['Late: missed the bus', 'Late: at the dentist']) },
      ],
      ['08:40', '09:15', { person: 'Parent', ...child(), ...parent }],
      [
        '08:55',
        '09:30',
        { person: 'Others', ...pick(callers), ...(offset === -2 && { allowedInside: 'No', action: 'No appointment' }) },
      ],
    ]
    // The entry is spread last, so its own `allowedInside: 'No'` beats the 'Yes' above it and also
    // keeps `leftAt` away. Each kind comes once a day, which makes day and kind enough for an id.
    for (const [time, left, entry] of comers)
      add(GateEntries, {
        _id: `GRN-gate${offset}-${entry.person}`,
        schoolID: 'GRN',
        type: 'gate',
        gateNo: pick(['1', '2']),
        regDate: dayOf(day(offset)),
        creationDate: at(offset, time),
        allowedInside: 'Yes',
        ...(offset < 0 && !entry.allowedInside && { leftAt: at(offset, left) }),
        ...entry,
      })
  }
}
