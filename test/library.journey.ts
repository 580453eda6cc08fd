/*
 * Library and reception work is played through from several seats at once, and a change made in
 * one page is expected in another that nobody reloads. The library tests follow one new book
 * through its whole round of loans and check that a retired one can't be borrowed. The reception
 * tests turn on the day: leaving is recorded the same evening, after midnight, or when the day's
 * list has grown too long to show in full. Where the browser's clock is moved, the entries were
 * made on the real day before.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, momentOn, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { choose, press, sees, tab, updateApplication } from './hands.ts'
import { desk, journey, open, pasteRows, phone } from './school.ts'

const { school, visit } = journey()

const onBook = (page: Page, name: string) =>
  page.getByRole('article', { name: 'Moon Garden' }).getByRole('button', { name }).click()
/**
 * Half a title in small letters is enough for the search, which also has to find the book without
 * regard to case.
 */
const find = (page: Page) => page.getByPlaceholder('Search Books here').fill('moon gar')

/**
 * Presses a button, waits for the reply and confirms it with OK. The reply must be closed before
 * the next step, and waiting for it first keeps OK from being pressed too early.
 */
async function ends(page: Page, button: string, said: string) {
  await press(page, button)
  await sees(page, said)
  await press(page, 'OK')
}

/**
 * Serves both reserving and requesting. Two presses of OK take place: the first, given to ends as
 * its button, confirms the person chosen, and the second closes the reply.
 */
async function wish(page: Page, button: string, person: string, said: string) {
  await tab(page, 'Library')
  await find(page)
  await onBook(page, button)
  await page.getByRole('radio', { name: person }).check()
  await ends(page, 'OK', said)
}

test('a book is loaded, reserved, issued, requested, returned and lent again', async () => {
  const [librarian, parent, student] = await Promise.all([
    visit('librarian', desk, '/libBookLoad'),
    visit('parent', phone, '/libForAll'),
    visit('student', phone, '/libForAll'),
  ])
  await pasteRows(librarian, 'Insert||B2000|Moon Garden|Ira Sen')
  await updateApplication(librarian)
  await sees(librarian, '1 row was loaded.')
  await open(librarian, '/libBookLibrary')
  await find(librarian)

  await wish(parent, 'Reserve', 'Diya Krishnan', 'Reserved the book')
  // The librarian's search was made before the parent reserved the book, so this passes only if
  // the change reaches the open page.
  await sees(librarian, 'Availability: Reserved')
  await onBook(librarian, 'Assign')
  await sees(librarian, /Diya Krishnan - .+ \(Student\)/)
  await ends(librarian, 'Issue the book', 'Allocated the book!')
  await tab(parent, 'Reserved/Requested')
  await parent.locator('.card-box', { hasText: 'Books with you' }).getByText('Moon Garden').waitFor()

  // The book is out with Diya at this point, which is why the student's button is Request and not
  // Reserve.
  await wish(student, 'Request', 'Kabir Anand', 'Request placed for the book.')
  await onBook(librarian, 'Return')
  // The librarian learns who is waiting before the return is confirmed.
  await sees(librarian, 'It is back. Kabir Anand asked for it')
  await ends(librarian, 'Return it!', 'Updated Records!')
  await sees(student, 'Availability: Available')

  await onBook(librarian, 'Assign')
  await librarian.getByRole('radio', { name: 'Staff' }).check()
  // Pressed too early on purpose: without a member of staff chosen, the loan must be refused and
  // the form stay open for the choice that follows.
  await press(librarian, 'Update')
  await sees(librarian, 'Please choose who takes the book.')
  await choose(librarian, 'Staff', 'Asha Sundaram')
  await press(librarian, 'Update')
  await sees(librarian, 'Allotted.')
  await open(librarian, '/libBookAge')
  await press(librarian, 'Run Report')
  await librarian.getByRole('row', { name: /Moon Garden.*Asha Sundaram/ }).waitFor()
  await sees(librarian, '>10 Days')
})

test('reception records a visitor and later the leaving; the report shows both', async () => {
  const [gate, admin] = await Promise.all([
    visit('receptionist', desk, '/gateRec'),
    visit('principal', desk, '/gateRegisterReport'),
  ])
  await tab(gate, 'Staff')
  await press(gate, 'Add')
  await gate.getByRole('radio', { name: '2' }).check()
  await gate.getByRole('radio', { name: 'Others' }).check()
  await gate.getByLabel('Information').fill('Ola Berg')
  // The first Insert lacks whom the visitor wants to meet and must be refused. Filling in the rest
  // and pressing again shows that the form kept its earlier entries.
  await press(gate, 'Insert')
  await sees(gate, 'To meet details not entered')
  await gate.getByLabel('To Meet').fill('The principal')
  await gate.getByLabel('Contact').fill('9800000999')
  await press(gate, 'Insert')
  await gate.getByLabel('Information').waitFor({ state: 'detached' })
  await gate.getByRole('row', { name: 'Ola Berg' }).getByRole('button', { name: 'Edit' }).click()
  // The last minute of the day can't lie before an arrival recorded earlier the same day, whatever
  // the hour of the run.
  await gate.getByLabel('Left At').fill(`${today()}T23:59`)
  await press(gate, 'Update')
  await gate.getByLabel('Left At').waitFor({ state: 'detached' })

  await press(admin, 'Run Report')
  // Both ends of the period are today, so the report has to count the first and the last day in.
  for (const label of ['Date From', 'Date To']) await admin.getByLabel(label).fill(today())
  await press(admin, 'OK')
  await tab(admin, 'Others')
  expect(await admin.getByRole('row', { name: 'Ola Berg' }).innerText()).toContain(`${today()} 23:59`)

  // The register stays open overnight.
  await gate.clock.setFixedTime(momentOn(addDays(today(), 1), '00:01'))
  // Only the clock of this browser page has moved, to one minute past midnight. The list must
  // empty by itself, without a reload.
  await sees(gate, 'There is no entry today.')
})

test('a visitor who stays past midnight can still be signed out', async () => {
  const evening = await connectTo(school, 'receptionist')
  const arrival = { schoolID: 'GRN', regDate: today(), gateNo: '1', person: 'Others', tomeet: 'Boiler', contact: '1' }
  // The two entries differ in whether the person was let in. Only the fitter can still be inside,
  // so the list of those not signed out must leave the other one out.
  for (const [desc, allowedInside] of Object.entries({ 'Night Fitter': 'Yes', 'Turned Away': 'No' }))
    await evening.write('gateregister', { insert: { ...arrival, desc, allowedInside } })
  evening.close()

  const tomorrow = addDays(today(), 1)
  const gate = await visit('receptionist', phone)
  // The clock is set before the register is opened, so the screen starts on the new day and the
  // entries already belong to an earlier one.
  await gate.clock.setFixedTime(momentOn(tomorrow, '00:30'))
  await open(gate, '/gateRec')
  await tab(gate, 'Others')
  await press(gate, /of earlier days not signed out/)
  const fitter = gate.getByRole('row', { name: 'Night Fitter' })
  await press(fitter, 'Edit')
  expect(await gate.getByText('Turned Away').count()).toBe(0)
  // The leaving falls on a later date than the registration and must be accepted all the same.
  await gate.getByLabel('Left At').fill(`${tomorrow}T00:30`)
  await press(gate, 'Update')
  await gate.getByLabel('Left At').waitFor({ state: 'detached' })
  await fitter.waitFor({ state: 'detached' })
})

test('the first visitor of a busy day can still be signed out', async () => {
  const otherGate = await connectTo(school, 'receptionist')
  const arrival = { schoolID: 'GRN', regDate: today(), gateNo: '1', person: 'Parent', studentID: 'S1001' }
  // Eleven entries are written here while the button below speaks of 12, so the day also holds one
  // that this test doesn't make. The number on the button has to follow if either changes.
  for (let place = 1; place <= 11; place++) {
    // The full stop belongs to the name. Rows are found by a part of their name, so "Visitor 1"
    // would also match "Visitor 10." and "Visitor 11.", while "Visitor 1." matches one row.
    const who = { desc: `Visitor ${place}.`, tomeet: 'The office', contact: '9800000999', allowedInside: 'Yes' }
    await otherGate.write('gateregister', { insert: { ...arrival, ...who } })
  }
  otherGate.close()

  const gate = await visit('receptionist', phone, '/gateRec')
  await tab(gate, 'Parent')
  await sees(gate, 'Visitor 11.')
  const first = gate.getByRole('row', { name: 'Visitor 1.' })
  // Counting waits for nothing, so it comes after the eleventh visitor is seen. By then the list
  // is drawn, and the first visitor is missing because it is shortened.
  expect(await first.count()).toBe(0)
  await press(gate, 'Show all 12 of today')
  await first.getByRole('button', { name: 'Edit' }).click()
  await gate.getByLabel('Left At').fill(`${today()}T23:59`)
  await press(gate, 'Update')
  await first.getByText('11:59 PM').waitFor()
})

test('a retired book is found, but not offered', async () => {
  const page = await visit('parent', phone)
  await open(page, '/libForAll')
  await tab(page, 'Library')
  await page.getByPlaceholder('Search Books here').fill('B1018')
  const book = page.getByRole('article').filter({ hasText: 'B1018' })
  await sees(book, 'Availability: No longer lent')
  // The search draws the book anew.
  await expect.poll(() => book.getByRole('button').allTextContents()).toEqual([expect.stringContaining('Info')])
})
