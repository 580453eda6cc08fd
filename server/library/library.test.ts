/*
 * Plays the library and the gate through as signed-in users of a sample school, and compares what
 * the calls answer, what the store holds and what people are told. The store is made once for the
 * whole file, so the tests depend on their order: a book left lent, retired or renamed stays so
 * for those that follow. That is why many of them end by taking a book back or by restoring a
 * setting. The helpers at the top shorten the calls and look books up by their printed number.
 */
import { describe, expect, test } from 'vitest'
import { addDays, dateOf, dayOf, momentOn, today } from '../../contract/days.ts'
import type { GateEntry } from '../../contract/library/gate.ts'
import { Books, GateEntries, Lendings } from '../../contract/library/kinds.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, sentTo, student: pupil } = sampleSchool()

/**
 * The key by which a borrower is picked among the asker's own persons: an S and the record's id,
 * not the student number.
 */
const keyOf = (name: string) => `S${pupil(name)._id}`
/**
 * Reads the store anew at each use, so the state after a call is seen without keeping an old copy.
 */
const book = (bookId: string) => store.first(Books, { bookId })!
const lendings = (bookId: string) => store.find(Lendings, { bookId }).map(each => `${each.recType} ${each.loanerName}`)
/**
 * Everything sent to a user as one string, to be searched for a phrase or compared as a whole.
 */
const heard = async (user: string) => JSON.stringify(await sentTo(`user-${user}`))
const refused = /not authori/i

type Person = Awaited<ReturnType<typeof as>>
/**
 * Three days is the longest hold that the sample school allows, so the default just passes.
 */
const reserve = (by: Person, bookId: string, name: string, days = 3) =>
  by.call('reservelibBook', 'GRN', book(bookId)._id, '', '', addDays(today(), days), keyOf(name))
const request = (by: Person, bookId: string, name: string) =>
  by.call('requestlibBook', 'GRN', book(bookId)._id, '', '', new Date(), keyOf(name))
/**
 * Names no lending that the desk has seen, so the check for a change meanwhile is skipped.
 */
const takeBack = (by: Person, bookId: string) => by.call('returnlibBook', 'GRN', book(bookId)._id, bookId, new Date())
/**
 * Wants the student number, unlike reserve, which goes by the record's id. Negative days give a
 * return date in the past.
 */
const issue = (by: Person, bookId: string, studentID?: string, days = 7) =>
  by.call('libAssignUpd', {
    schoolID: 'GRN',
    bookInternalId: book(bookId)._id,
    personType: 'Student',
    studentID,
    returnDate: dateOf(addDays(today(), days)),
  })

describe('lending', () => {
  test('the desk sees who has a copy, and takes back only what it has seen', async () => {
    const [desk, parent] = [await as('librarian'), await as('parent')]
    await reserve(parent, 'B1003', 'Diya Krishnan')
    const { _id } = book('B1003')
    const { out } = await desk.call('libBookOut', 'GRN', _id)
    expect(out).toMatchObject({ recType: 'Reserved', loanerName: 'Diya Krishnan' })
    const hold = await desk.call('getLibBookReserveDetails', 'GRN', _id)
    // The hold becomes a loan here, which makes the id in "out" outdated.
    await desk.call('allocateResLibBook', 'GRN', momentOn(today()), new Date(), hold)
    const back = (meant?: string) => desk.call('returnlibBook', 'GRN', _id, 'B1003', new Date(), meant)
    // Diya has the book in both cases, yet the return is refused, because the desk saw her hold
    // and not her loan.
    await expect(back(out!._id)).rejects.toThrow('Meanwhile Diya Krishnan has this book')
    await back((await desk.call('libBookOut', 'GRN', _id)).out!._id)
    // The copy is free again, as later tests reserve it.
    expect(lendings('B1003')).toEqual([])
  })

  test('a hold becomes a loan, and who asked meanwhile hears of the return', async () => {
    const [desk, parent, student] = [await as('librarian'), await as('parent'), await as('student')]
    // Sent without waiting in between. allSettled keeps the failure as a result, and the first
    // call is expected to win.
    const both = await Promise.allSettled([
      reserve(parent, 'B1001', 'Diya Krishnan'),
      reserve(student, 'B1001', 'Kabir Anand'),
    ])
    expect(both.map(each => each.status)).toEqual(['fulfilled', 'rejected'])
    // Returning a book that is merely held ends the hold, and its holder is told.
    await takeBack(desk, 'B1001')
    expect(await heard('parent')).toContain('is no longer reserved')
    await reserve(parent, 'B1001', 'Diya Krishnan')
    // A hold keeps the book even from the desk, if it lends to somebody else.
    await expect(issue(desk, 'B1001', pupil('Kabir Anand').studentID)).rejects.toThrow('no longer available')
    await request(student, 'B1001', 'Kabir Anand')
    await expect(request(student, 'B1001', 'Kabir Anand')).rejects.toThrow('already')

    const hold = await desk.call('getLibBookReserveDetails', 'GRN', book('B1001')._id)
    const due = addDays(today(), 14)
    await desk.call('allocateResLibBook', 'GRN', momentOn(due), new Date(), hold)
    // A second press with the same hold must not lend the book twice.
    await expect(desk.call('allocateResLibBook', 'GRN', momentOn(due), new Date(), hold)).rejects.toThrow(
      'no longer reserved',
    )
    // Sorted, since the order in the store is of no interest. The request outlives the change from
    // hold to loan.
    expect(lendings('B1001').sort()).toEqual(['Allotted Diya Krishnan', 'Requested Kabir Anand'])
    // While the book is out, the day it may be back is the day the loan is due.
    expect([book('B1001').bookAvailable, dayOf(book('B1001').earliestDtAvailable!)]).toEqual(['InCirculation', due])

    await takeBack(desk, 'B1001')
    expect([book('B1001').bookAvailable, book('B1001').earliestDtAvailable]).toEqual(['Available', undefined])
    expect(await heard('student')).toContain('(B1001) has come back')
    // The books that the student's notices open: an invitation to reserve one that has come back.
    const invited = () =>
      store.find(Notices, { userId: 'user-student' }).flatMap(each => each.data.post?.opens?.record ?? [])
    expect(invited()).toEqual([book('B1001')._id])
    // A book is renewed by lending it again, and so is a loan put right. Nobody who waits for it hears of that.
    await issue(desk, 'B1001', pupil('Diya Krishnan').studentID)
    // The invitation is withdrawn once the book is lent again, as there is nothing left to
    // reserve.
    expect(invited()).toEqual([])
    const told = await heard('student')
    // The undefined skips the check of the lending, and "slip" marks a loan that is put right.
    await desk.call('returnlibBook', 'GRN', book('B1001')._id, '', new Date(), undefined, 'slip')
    await issue(desk, 'B1001', pupil('Diya Krishnan').studentID, 21)
    expect(lendings('B1001').sort()).toEqual(['Allotted Diya Krishnan', 'Requested Kabir Anand'])
    // The very same string as before, so neither the return nor the new loan sent the student
    // anything.
    expect(await heard('student')).toBe(told)
    await takeBack(desk, 'B1001')
    await reserve(student, 'B1001', 'Kabir Anand')
    const own = await desk.call('getLibBookReserveDetails', 'GRN', book('B1001')._id)
    await desk.call('allocateResLibBook', 'GRN', momentOn(due), new Date(), own)
    // His request is gone too, now that he has the book himself.
    expect(lendings('B1001')).toEqual(['Allotted Kabir Anand'])
    await takeBack(desk, 'B1001')
  })

  // In order: the end of the title, the book, the student number, the days until the return and a
  // part of the expected message.
  test.each([
    ['to nobody', 'B1003', undefined, 7, 'choose who'],
    ['to a placeholder', 'B1003', 'Select', 7, 'no student Select'],
    ['until a past day', 'B1003', 'S1001', -2, 'in the past'],
    ['once it is retired', 'B1018', 'S1001', 7, 'not in use'],
  ])('no book is lent %s', async (_, bookId, studentID, days, why) => {
    await expect(issue(await as('librarian'), bookId, studentID, days)).rejects.toThrow(why)
  })

  test('people see and cancel only what is their own or their children’s', async () => {
    const other = await as('parent2')
    const hold = store.first(Lendings, { recType: 'Reserved', loanerName: 'Rohan Krishnan' })!
    // Asks for a stranger's lendings along with those of their own child; only the child's may
    // arrive.
    other.subscribe('libBookRequest', 'GRN', [hold.loanerInternalId, pupil('Zoya Sheikh')._id])
    other.subscribe('libBookListAll', 'GRN')
    // A set, as one child may have several lendings.
    expect(new Set(other.holds(Lendings).map(each => each.loanerName))).toEqual(new Set(['Zoya Sheikh']))
    expect(other.holds(Books)[0]).not.toHaveProperty('bookPurchasePrice')
    await expect(reserve(other, 'B1003', 'Diya Krishnan')).rejects.toThrow(refused)
    await expect(reserve(other, 'B1003', 'Zoya Sheikh', 60)).rejects.toThrow('at most 3 days')
    await expect(other.call('removeLibBookReserve', 'GRN', hold._id, '', '')).rejects.toThrow(refused)
    // This lending is their child's own, but it is not a request, so the wrong method must not
    // remove it.
    await expect(other.call('removeLibBookRequest', 'GRN', other.holds(Lendings)[0]!._id, '')).rejects.toThrow(refused)
    // The same call succeeds for the parent of the child who holds the book.
    await (await as('parent')).call('removeLibBookReserve', 'GRN', hold._id, '', '')
    expect(book(hold.bookId!).bookAvailable).toBe('Available')
  })

  test('the jobs remind of overdue books and release only the holds that have run out', async () => {
    const desk = await as('librarian')
    const loans = await desk.call('getlibBookListAgeRep', 'GRN', today())
    // Days past the due date, the longest first; -2 is a book that is due in two days. The three
    // positive ones are the three that the job reports below.
    expect(loans.slice(0, 4).map(each => each.aging)).toEqual([16, 8, 3, -2])
    const remind = () => desk.call('notifyDefaulterLibBookSkl', 'GRN', new Date())
    expect(await remind()).toMatch(/^3 books overdue.* Nobody has a sign-in to be told for .*\(S\d+\)\.$/)
    await remind()
    const lines = store.find(Notices, { userId: 'user-parent' }).map(each => each.data.post?.msg)
    // The job has run twice, yet a single notice about this book remains.
    expect(lines.filter(each => each?.includes('(B1006)'))).toHaveLength(1)
    expect(await heard('parent')).toContain('(B1006) was due')
    expect(await heard('parent')).not.toContain('(B1002) was due')
    const parent = await as('parent')
    // Looks at what the parent's open connection holds, so a notice has to vanish there and not
    // just in the store.
    const asked = () => parent.holds(Notices).some(each => each.data.post?.msg.includes('(B1006) was due'))
    expect(asked()).toBe(true)
    // Read before the return, which removes the lending. It serves as the student number when the
    // book is lent again.
    const { loanerId } = store.first(Lendings, { bookId: 'B1006' })!
    await takeBack(desk, 'B1006')
    expect(asked()).toBe(false)
    // Lends the book once more, which a later test needs when it tries to delete it.
    await issue(desk, 'B1006', loanerId)
    expect(await desk.call('cleanReserveLibBookSkl', 'GRN', new Date())).toBe('1 reservation released.')
    // One hold had run out and was freed; the other still has time and stays.
    expect([book('B1025').bookAvailable, book('B1012').bookAvailable]).toEqual(['Available', 'Reserved'])
  })

  test('“Return” frees a book that was not collected in time', async () => {
    await reserve(await as('parent'), 'B1009', 'Diya Krishnan')
    const { _id } = store.first(Lendings, { bookId: 'B1009' })!
    // Set in the store directly, because reserving refuses a day in the past.
    await store.change(() => store.update(Lendings, _id, { set: { pickupBy: dateOf(addDays(today(), -1)) } }))
    await takeBack(await as('librarian'), 'B1009')
    expect([book('B1009').bookAvailable, lendings('B1009')]).toEqual(['Available', []])
    expect(await heard('parent')).toContain('(B1009) was not collected')
  })
})

test('a reminder leads to no library that the school has closed to its users', async () => {
  const desk = await as('librarian')
  // Collects the pages that the notices of this run lead to, leaving out those that were there
  // before.
  const ways = async () => {
    const before = new Set(store.find(Notices).map(each => each._id))
    await desk.call('notifyDefaulterLibBookSkl', 'GRN', new Date())
    return new Set(store.find(Notices).flatMap(each => (before.has(each._id) ? [] : each.data.post?.opens?.page)))
  }
  expect(await ways()).toEqual(new Set(['library']))
  await store.change(() => store.update(Schools, 'GRN', { set: { optSklLib: false } }))
  // The reminder is still sent, but it opens no page.
  expect(await ways()).toEqual(new Set([undefined]))
  // Opened again, since the tests below reserve books as users.
  await store.change(() => store.update(Schools, 'GRN', { set: { optSklLib: true } }))
})

test('a hold is not lent to who has left since, and keeps the book from nobody', async () => {
  const [desk, leaver] = [await as('librarian'), pupil('Zoya Sheikh')._id]
  await issue(desk, 'B1007', pupil('Zoya Sheikh').studentID)
  for (const bookId of ['B1003', 'B1001']) await reserve(await as('parent2'), bookId, 'Zoya Sheikh')
  // Kept from before the student leaves, to show that the report still names this class
  // afterwards.
  const lastClass = store.first(Lendings, { bookId: 'B1007' })!.classId[0]
  // Changed by the principal through the usual rules, as it would be in the application.
  await (await as('principal')).update('Student', leaver, { set: { status: false } })
  const [loan] = (await desk.call('getlibBookListAgeRep', 'GRN', today())).filter(each => each.bookId === 'B1007')
  expect(loan).toMatchObject({ classId: [lastClass], hasLeft: true })
  const hold = await desk.call('getLibBookReserveDetails', 'GRN', book('B1003')._id)
  await expect(desk.call('allocateResLibBook', 'GRN', momentOn(today()), new Date(), hold)).rejects.toThrow('has left')
  // One hold is freed by the desk and the other by the job, although neither has run out.
  await takeBack(desk, 'B1003')
  await desk.call('cleanReserveLibBookSkl', 'GRN', new Date())
  expect([book('B1003').bookAvailable, book('B1001').bookAvailable]).toEqual(['Available', 'Available'])
})

test('a book that goes out of use is held for nobody, and who waited for it hears so', async () => {
  const [admin, parent, student] = [await as('principal'), await as('parent'), await as('student')]
  await reserve(parent, 'B1005', 'Diya Krishnan')
  await request(student, 'B1005', 'Kabir Anand')
  // A plain change of the book's status has to end the hold and the request with it.
  await admin.update(Books, book('B1005')._id, { set: { bookStatus: 'Retired' } })
  expect([book('B1005').bookAvailable, lendings('B1005')]).toEqual(['Available', []])
  for (const user of ['parent', 'student']) expect(await heard(user)).toContain('(B1005) is no longer lent')
  // Back in use, as the next test lends this book.
  await admin.update(Books, book('B1005')._id, { set: { bookStatus: 'Active' } })
})

test('a lost book that is written off is asked back from nobody, and one that retires while it is lent still is', async () => {
  const [admin, desk] = [await as('principal'), await as('librarian')]
  await issue(desk, 'B1005', pupil('Diya Krishnan').studentID)
  const become = (bookStatus: 'Active' | 'Retired' | 'Disposed') =>
    admin.update(Books, book('B1005')._id, { set: { bookStatus } })
  // A retired book can no longer be borrowed, but whoever has it still owes it, so the loan stays.
  await become('Retired')
  expect(lendings('B1005')).toEqual(['Allotted Diya Krishnan'])
  // Once the book is written off there is nothing to bring back, and the loan ends.
  await become('Disposed')
  expect([book('B1005').bookAvailable, lendings('B1005')]).toEqual(['Available', []])
  expect(await heard('parent')).toContain('(B1005) has been written off')
})

describe('the sheet of books', () => {
  // A row is an action, the record's id, the book's number, the title, the author and further
  // columns.
  const load = async (data: (string | number | null)[][]) =>
    (await as('librarian')).call('loadLibBook', { schl: 'GRN', dtype: 'book', data })

  test('sent back as it came changes nothing, whatever it says of availability', async () => {
    const before = store.find(Books)
    const rows = await (await as('librarian')).call('returnLibBook', { schl: 'GRN' })
    // Replaces the last cell, so books that are lent or held claim to be available. The sheet must
    // not decide that.
    await load(rows.map(row => ['Insert', ...row.slice(1, -1), 'Available']))
    expect(store.find(Books)).toEqual(before)
  })

  test('empties a field only by a cell that was emptied', async () => {
    const before = book('B1003')
    // Without an id, the number of an existing book changes nothing.
    await load([['Insert', '', 'B1003']])
    // A row that stops early leaves the fields of its absent cells alone.
    await load([['Insert', before._id, 'B1003', before.bookTitle!]])
    expect(book('B1003')).toEqual(before)
    // The null stands in the author's column and is what empties the field.
    await load([['Insert', before._id, '', '', null]])
    expect(book('B1003').bookAuthor).toBeUndefined()
  })

  test('puts numbers right that stood a row off, and each loan stays with its book', async () => {
    const librarian = await as('librarian')
    // Pairs each lending with the title found through its number. If a number moved without its
    // lendings, the title would differ.
    const loans = () =>
      store.find(Lendings).map(({ _id, bookId }) => [_id, store.first(Books, { bookId: bookId! })?.bookTitle])
    const [before, was] = [loans(), (await librarian.call('returnLibBook', { schl: 'GRN' })).slice(0, 6)]
    // Gives each of the six rows the number of the next, and the last that of the first: row 5
    // takes number (5 + 1) % 6 = 0. Each new number is thus still in use by another book when the
    // sheet arrives.
    const data = was.map((row, at) => ['Insert', ...row.slice(1)].with(2, was[(at + 1) % 6]![2]!))
    const sent = { schl: 'GRN', dtype: 'book' } as const
    // The sheet as it was goes along with the changed one.
    expect(await librarian.call('loadLibBook', { ...sent, data, was })).toMatchObject({ loaded: 6 })
    expect(loans()).toEqual(before)
    // Restores the numbers, which the following tests rely on.
    const back = was.map(row => ['Insert', ...row.slice(1)])
    expect(await librarian.call('loadLibBook', { ...sent, data: back, was: data })).toMatchObject({
      loaded: 6,
    })
  })

  test('adds, renames and deletes, but overwrites no other book and forgets no loan', async () => {
    const outcome = await load([
      ['Insert', '', 'N1', 'New', 'An Author'],
      ['Insert', '', 'B1003', 'Another title'],
      ['Insert', book('B1002')._id, 'B1002', 'Renamed'],
      ['Delete', '', 'B1006'],
      ['Delete', '', 'B1045'],
      ['NoAction', '', 'N2', 'Not wanted'],
    ])
    // Rows 1, 3 and 5 are loaded and row 6 is passed over. Row 2 would overwrite a book without
    // giving its id, and the book of row 4 is lent.
    expect(outcome).toMatchObject({ loaded: 3, passed: 1, refused: [{ row: 2 }, { row: 4 }] })
    // One match for three numbers: the new book is there, the unwanted one was not added and the
    // deleted one is gone.
    expect(store.find(Books, { bookId: { $in: ['N1', 'N2', 'B1045'] } })).toMatchObject([
      { bookAuthor: 'An Author', bookStatus: 'Active', bookAvailable: 'Available' },
    ])
    // A lending carries its own copy of the title, which has to follow the change.
    expect(store.first(Lendings, { bookId: 'B1002' })!.bookTitle).toBe('Renamed')
  })
})

describe('the gate', () => {
  // A valid start for an entry of today; what a test passes in replaces or completes it.
  const entry = (more: Partial<GateEntry>) =>
    ({ schoolID: 'GRN', gateNo: '1', regDate: today(), allowedInside: 'Yes', ...more }) as const

  // A blank counts as not entered, and text that is no known number is refused by the lookup.
  test.each<[Partial<GateEntry>, string]>([
    [{ person: 'Student' }, 'choose the student'],
    [{ person: 'Staff', staffID: 'Select' }, 'no employee Select'],
    [{ person: 'Others', desc: 'Ann', tomeet: ' ', contact: '1' }, 'To meet details not entered'],
    [{ person: 'Student', studentID: 'S1001', regDate: '2020-01-01' }, 'not today'],
  ])('refuses %o', async (more, why) => {
    await expect((await as('receptionist')).insert(GateEntries, entry(more))).rejects.toThrow(why)
  })

  test('takes no leaving before the arrival, but one in the same minute', async () => {
    const gate = await as('receptionist')
    await gate.insert(GateEntries, entry({ _id: 'brief', person: 'Student', studentID: 'S1001' }))
    // Cuts the arrival to its full minute, as the form sends it: 10:15:42 becomes 10:15:00.
    const minute = new Date(store.need(GateEntries, 'brief').creationDate!).setSeconds(0, 0)
    const leave = (at: number) => gate.update(GateEntries, 'brief', { set: { leftAt: new Date(at) } })
    await expect(leave(minute - 12 * 3_600_000)).rejects.toThrow('before')
    // Earlier than the arrival by some seconds, but in the same minute, so it passes.
    await leave(minute)
  })

  test('names who came, keeps the arrival as it was, and reports to administrators only', async () => {
    const gate = await as('receptionist')
    await gate.insert(GateEntries, entry({ _id: 'late', person: 'Student', studentID: pupil('Kabir Anand').studentID }))
    // The number of the gate is not among the fields that may change later.
    await expect(gate.update(GateEntries, 'late', { set: { gateNo: '2' } })).rejects.toThrow(refused)
    await expect(gate.remove(GateEntries, 'late')).rejects.toThrow(refused)
    const period = { schoolId: 'GRN', startDate: today(), endDate: today() }
    await expect(gate.call('getRegisterData', period)).rejects.toThrow(refused)
    const { student, other } = await (await as('principal')).call('getRegisterData', period)
    expect([student.find(each => each._id === 'late')?.studentName, other.length]).toEqual(['Kabir Anand', 1])
    // A teacher is no gatekeeper, so the subscription itself is turned down.
    expect((await as('teacher')).subscribe('gateRegisterSub', 'GRN', today())).toBe(false)
  })

  test('who isn’t signed out before a weekend or the holidays can be on the next day of school', async () => {
    // Far ahead, so that the other entries of this file lie outside the days that are looked at.
    const day = addDays(today(), 400)
    // Goes round the rules, because an arrival on a day other than today would be refused.
    const come = (_id: string, ago: number) =>
      store.withoutRules.put(GateEntries, { ...entry({ _id, regDate: addDays(day, -ago) }), person: 'Others' })
    await store.change(() => {
      come('friday', 17)
      come('saturday', 16)
    })
    const gate = await as('receptionist')
    gate.subscribe('gateRegisterSub', 'GRN', day)
    // The last entry is 16 days back and the list begins six days before it, 22 days back, so the
    // one from 17 days ago is included.
    expect(gate.holds(GateEntries).map(each => each._id)).toEqual(['friday', 'saturday'])
  })
})
