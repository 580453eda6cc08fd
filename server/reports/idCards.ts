/*
 * Makes the data for ID cards, as a list for the report page and as a workbook for download. Both
 * go through `cardsOf`, so they hold the same cards: active students in order of their number, one
 * card for each school year. The download is a plain page request, so it takes two steps. A
 * manager first calls `getDataIdTicket`, then the page exchanges that ticket for the file.
 */
import writeWorkbook from 'write-excel-file/node'
import { formatDay } from '../../contract/days.ts'
import { contactsOf } from '../../contract/people/contacts.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student, studentClsSchema } from '../../contract/people/student.ts'
import { choiceOf } from '../../contract/reports/classChoice.ts'
import { type IdCard, idCardsAddress } from '../../contract/reports/idCards.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, managers } from '../core/rights/access.ts'
import { newToken } from '../core/signIn/passwords.ts'
import type { Offer } from '../core/wire/service.ts'
import { address } from '../settings.ts'
import { active, classesIn, classNamesOf, orderedBy } from './shared.ts'

/** A card for each school year in which the student has a place: before the year turns, the next one's can be printed. */
function cardsFor(student: Student): IdCard[] {
  const { currClasses = [] } = student
  // A student without any class still gets one card: the single undefined year matches no place,
  // and the card has no classes. Otherwise the years keep the order in which the places are
  // listed.
  const years = new Set(currClasses.length ? currClasses.map(each => each.year) : [undefined])
  return [...years].map(year =>
    cardOf(
      student,
      currClasses.filter(each => each.year === year),
    ),
  )
}

/**
 * `currClasses` holds the places of one year only, while `student.currClasses` still holds them
 * all.
 */
function cardOf(student: Student, currClasses: studentClsSchema[]): IdCard {
  // This `address` is the student's and hides the imported function of that name within `cardOf`.
  const { _id, studentID, admissionNo, dob, bg, gender, address } = student
  const contacts = contactsOf(student)
  // Names the places of this card, with all the student's places given beside them as the second
  // argument.
  const { main, groups, routes } = classNamesOf({ ...student, currClasses }, student.currClasses)
  // A phone number stands in only where a contact has no mobile number. One field can hold several
  // numbers, separated by commas.
  const numbers = contacts.flatMap(each => (each.mobileNo || each.phoneNo)?.split(',') ?? [])
  return {
    id: _id,
    clsIds: currClasses.flatMap(each => each.classId ?? []),
    stdImage: student.picture,
    studentId: studentID,
    studentName: studentCalled(student),
    admissionNo,
    dob,
    bg,
    gender,
    address,
    classes: [...main, ...groups],
    busRoute: routes,
    gName: contacts[0]?.name,
    tel: [...new Set(numbers.flatMap(each => each.trim() || []))],
  }
}

/**
 * A student with places in two years gives two neighbouring cards, because the sorting comes
 * before the cards are made.
 */
const cardsOf = (store: Records, schoolID: string) =>
  orderedBy(store.find(Students, { schoolID, status: true }), each => each.studentID).flatMap(cardsFor)

/**
 * The keys are the headings of the workbook, and their order is the order of its columns.
 */
const columns: Record<string, (card: IdCard) => string | undefined> = {
  'Student Id': card => card.studentId,
  'Admission No': card => card.admissionNo,
  'Student Name': card => card.studentName,
  DOB: card => formatDay(card.dob, 'YYYY-MM-DD'),
  BloodGroup: card => card.bg,
  Gender: card => card.gender,
  Classes: card => card.classes?.join(),
  BusRoute: card => card.busRoute?.join(),
  Address: card => card.address,
  Contact: card => card.gName,
  Phone: card => card.tel?.join(),
  // Whoever prints the cards has to find the pictures from elsewhere.
  Picture: ({ stdImage }) => (stdImage?.startsWith('/') ? new URL(stdImage, address()).href : stdImage),
}

/** School code and user id can be guessed. A ticket shows that this user has just asked, signed in and with the right to. */
const tickets = new Map<string, { school: string; userId: string }>()
/**
 * In milliseconds; this is how long a ticket can be used.
 */
const minute = 60_000

export const methods: Handlers = {
  getDataId: managers(({ store }, school) => ({
    clsList: choiceOf(active(classesIn(store))),
    stdList: cardsOf(store, school),
    timestamp: new Date(),
  })),

  getDataIdTicket: managers(({ asker }, school) => {
    const ticket = newToken()
    tickets.set(ticket, { school, userId: asker.userId! })
    // An unused ticket is removed after a minute. `unref` keeps the waiting timer from holding the
    // process open.
    setTimeout(() => tickets.delete(ticket), minute).unref()
    return ticket
  }),
}

// The phone shell fetches from an address of its own.
const headers = { 'access-control-allow-origin': '*', 'cache-control': 'no-store' }

export const pages: Offer['pages'] = {
  [idCardsAddress]: async (request, response, store) => {
    // `request.url` holds only path and query, so `URL` needs the server's address as a base.
    const { pathname, searchParams } = new URL(request.url!, address())
    const ticket = searchParams.get('ticket') ?? ''
    const holder = tickets.get(ticket)
    // Removed before it is checked, so a ticket works once: even a request with the wrong path
    // uses it up.
    tickets.delete(ticket)
    // The path must name the same school and user as the ticket, each encoded by itself so that a
    // slash within an id can't pass for the separator. An unknown, used or expired ticket has no
    // holder.
    if (!holder || pathname !== idCardsAddress + [holder.school, holder.userId].map(encodeURIComponent).join('/'))
      return void response
        .writeHead(403, { ...headers, 'content-type': 'text/plain' })
        .end('Sign in, and download this from the report for ID cards.')

    // The school comes from the ticket. Cells follow the order of `columns`, as the headings do,
    // and a missing value becomes an empty text so that later cells don't shift.
    const rows = cardsOf(store, holder.school).map(card => Object.values(columns).map(cell => cell(card) ?? ''))
    const workbook = await writeWorkbook([Object.keys(columns), ...rows]).toBuffer()
    // The head is written once the workbook is finished, so a failure while building it doesn't
    // follow a status of 200.
    response.writeHead(200, {
      ...headers,
      'content-type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
      'content-disposition': 'attachment; filename="id-cards.xlsx"',
    })
    response.end(workbook)
  },
}
