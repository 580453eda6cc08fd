/*
 * Drives data sheets in a browser and then checks what the server has stored over a second
 * connection. Rows go in by paste or by typing into cells, are sent with "Update Application", and
 * in many cases pass through a dialog that lists the changes before anything is kept. Several
 * tests let somebody else write between the moment a sheet is filled and the moment it is sent, so
 * the order of those steps is what they test. One call to journey() serves the whole file, and
 * each connection opened with connectTo is closed by the test or helper that opened it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { collections } from '../contract/collections.ts'
import { today } from '../contract/days.ts'
import type { HeldRows } from '../contract/sheets/load.ts'
import { sheetLayouts } from '../contract/sheets/sheets.ts'
import { connectTo } from './client.ts'
import { press, signInFirst, updateApplication } from './hands.ts'
import { desk, journey, open, pasteRows, phone } from './school.ts'

const { school, visit } = journey()

/** Pastes rows whose cells are parted by "|" into a sheet, and sends them. */
async function load(page: Page, path: string, ...rows: string[]) {
  // The wait for the exact path keeps the paste from landing in the sheet that was open before,
  // since load is called several times in a row on one page.
  await open(page, path)
  await page.waitForURL(({ pathname }) => pathname === path)
  // A message left over from an earlier load would satisfy the wait at the end of this function at
  // once, so it has to be gone before new rows are sent.
  await page.getByText(/(was|were) loaded/).waitFor({ state: 'detached' })
  await pasteRows(page, ...rows)
  await updateApplication(page)
  // Waits for the report of this load, in the singular or the plural. It doesn't check how many
  // rows were accepted, so a load with refused rows returns too, and the caller looks at the
  // details.
  await page
    .getByRole('status')
    .filter({ hasText: /(was|were) loaded/ })
    .first()
    .waitFor()
}

/**
 * The undefined role gives a page on which nobody is signed in yet, so the name and password typed
 * here decide who it is.
 */
async function signIn(username: string, password: string) {
  const page = await visit(undefined, phone, '/sign-in')
  await signInFirst(page, username, password)
  return page
}

/** Answers the page of its first administrator, signed in. */
async function newSchool(password: string) {
  // The operator enters the school, which sends a mail to its administrator. The link in that mail
  // is opened on a fresh page, where the password is set. The operator's page is closed first, and
  // the page returned belongs to the administrator.
  const operator = await visit('operator', desk, '/msadm')
  await press(operator, 'Add School')
  await operator.getByLabel('School ID').fill('hill')
  await operator.getByLabel('School Name').fill('Hill Side')
  await operator.getByLabel('Admin Name').fill('Ila Roy')
  await operator.getByLabel('Admin email').fill('ila@hill.example')
  await operator.getByLabel('Start Academic year').fill(today().slice(0, 4))
  await press(operator, 'Insert')
  await operator.getByText(/HILLAdmin will be/).waitFor()
  await operator.close()

  // Takes the first link in the first mail to this address, up to the next white space. If there
  // is no mail or no link, the test stops here with an error. The school's own address is cut off
  // because visit is given paths, as in the other calls.
  const [link] = school.sentTo('ila@hill.example')[0]!.body.match(/http\S+/)!
  const admin = await visit(undefined, desk, link.replace(school.address, ''))
  // Without the exact match, this label would also fit "New Password (again)", and a locator that
  // fits two fields fails.
  await admin.getByLabel('New Password', { exact: true }).fill(password)
  await admin.getByLabel('New Password (again)').fill(password)
  await press(admin, 'Set New Password')
  await admin.getByText('Ila Roy').waitFor()
  return admin
}

/** The office gives an employee an account, and lets teachers create ids. */
async function admitTeacher(adminPassword: string, username: string, password: string, employeeId: string) {
  // Connects without a role and signs in as HILLAdmin, so adminPassword has to be the one that
  // newSchool has set. The account is made first, then looked up by its username, because the role
  // has to name the user by the rid from that list.
  const office = await connectTo(school)
  await office.call('signIn', 'HILLAdmin', adminPassword)
  await office.call('usrInSchool', [username, `${username}@hill.example`, password])
  const users = (await office.call('getuserlistp')).result as { rid: string; username: string }[]
  const userId = users.find(user => user.username === username)!.rid
  // The employeeId ties the account to a row of the employee sheet. With T1, leela becomes the
  // employee whom the class sheet names for class 1-A.
  const role = { userId, schoolId: 'HILL', oDate: new Date(), employee: true, teacher: true, employeeId }
  expect((await office.call('users.roleUpdate', role)).error).toBeUndefined()
  // A call or write that is refused is noticed through its error field, so each result is checked
  // here and not left to surface later as a missing button.
  const allowing = { update: 'HILL', change: { set: { optSklAllowTeacherCreateId: true } } }
  expect((await office.write(collections.School, allowing)).error).toBeUndefined()
  office.close()
}

// The sheets build on one another: employees, then students, then classes that name employees,
// then the placing of students in classes. Students 1 and 2 go to 1-A and student 3 to 2-B, so the
// parent of student 2 has both a classmate and a child of another class who must not appear.
test('a new school is pasted together, and a parent finds exactly the own child in it', async () => {
  const admin = await newSchool('a new start')
  await load(admin, '/inputdata/0', 'I|T1||Leela Rao|Female', 'I|T2||Omar Khan|Male')
  await load(admin, '/inputdata/1', 'I|1|A1||||Kabir Sen', 'I|2|A1||||Tara Bose', 'I|3|A3||||Nila Iyer')
  // Kabir and Tara both come with admission number A1. Kabir's row is taken and Tara's is refused
  // and stays in the sheet, where its number is typed over with A2 and sent again. That second
  // sending reports one row.
  await admin.getByText('Row 1: Admission No already exists!', { exact: true }).waitFor()
  await admin.getByRole('cell', { name: 'A1' }).last().click()
  await admin.keyboard.type('A2\n')
  await updateApplication(admin)
  await admin.getByText('1 row was loaded.').waitFor()
  await press(admin, 'Load Application Data')
  // Three row headers show that the corrected row has joined the two that were accepted at once.
  // The count is polled because the rows appear some time after the button is pressed.
  await expect.poll(() => admin.getByRole('rowheader').count()).toBe(3)
  await admin.getByRole('cell', { name: 'Tara Bose' }).waitFor()
  await load(admin, '/inputdata/2', 'Insert|1|A||||||||||||T1', 'Insert|2|B||||||||||||T2')
  await load(admin, '/inputdata/3', 'I|1|A||1', 'I|1|A||2', 'I|2|B||3')
  // The path of the class sheet opened next names no class, so the home of class 1-A is visited
  // first. The year in the class id is the current one, which matches the start year that
  // newSchool has entered.
  await admin.goto(`${school.address}/clsHome/HILL-${new Date().getFullYear()}-1-A`)
  await admin.locator('[data-screen=clsHome]').waitFor()
  // Cell 1 holds the student and cell 3 the roll number, so this gives number 17 to student 2. The
  // row is then looked for as "Tara Bose 17".
  await load(admin, '/inputdatacls/23', 'U|2||17')
  await press(admin, 'Load Application Data')
  await admin.getByRole('row', { name: /Tara Bose 17/ }).waitFor()
  await admitTeacher('a new start', 'leela', 'chalk and board', 'T1')

  const teacher = await signIn('leela', 'chalk and board')
  await teacher.getByRole('article', { name: '1-A' }).getByRole('link', { name: 'More options' }).click()
  await teacher.getByRole('link', { name: /^Access/ }).click()
  await press(teacher, 'Create IDs')
  await teacher.getByRole('radio', { name: 'Parent' }).check()
  await press(teacher, 'Create Ids')
  const made = teacher.getByRole('dialog', { name: /^Inserted IDs/ })
  // Waiting for Kabir's row makes sure that the list is filled. The count on the next line doesn't
  // wait, and would be 0 in an empty dialog as well.
  await made.getByRole('row', { name: /Kabir Sen/ }).waitFor()
  expect(await made.getByText('Nila Iyer').count()).toBe(0)
  // The first cell is skipped, and the second and third are the username and password with which
  // the parent signs in below.
  const [, username, password] = await made
    .getByRole('row', { name: /Tara Bose/ })
    .getByRole('cell')
    .allInnerTexts()

  const parent = await signIn(username!, password!)
  await parent.getByText('Tara Bose').first().waitFor()
  await parent.getByRole('article', { name: '1-A' }).waitFor()
  // Checked after both the child and its class are on the screen, so that zero means the others
  // are left out and not that the page is still empty.
  expect(await parent.getByText(/Kabir Sen|Nila Iyer|2-B/).count()).toBe(0)
})

// First five unchanged rows are pasted in reverse order, which must count as no change. Then three
// rows come with new dates, again out of order, and one of the dates can't be read.
test('rows that a spreadsheet has put in another order come back to whom they belong, and what can’t be read stays', async () => {
  const [page, office] = [await visit('principal', desk, '/inputdata/1'), await connectTo(school, 'principal')]
  const held = async () => ((await office.call('returnData', { schl: 'GRN', dtype: '1' })).result as HeldRows).alist
  const before = await held()
  await press(page, 'Load Application Data')
  await page.getByRole('cell', { name: String(before[0]![1]), exact: true }).waitFor()
  const text = (row: (string | number)[]) => row.join('|')
  // slice makes a copy, so reverse leaves the array before as it is. It is still needed in its old
  // order for the comparison at the end.
  await pasteRows(page, ...before.slice(0, 5).reverse().map(text))
  await press(page, 'Update Application')
  await page.getByText('No row has been changed.').waitFor()

  // Sets the mark in cell 0 and the date of birth in cell 9. The with method answers a new array,
  // so the rows in before keep their old values.
  const born = (row: (string | number)[], day: string) => text(row.with(0, 'I').with(9, day))
  await pasteRows(page, born(before[1]!, '29/02/2016'), born(before[0]!, 'soon'), born(before[2]!, '1-Mar-2016'))
  await updateApplication(page)
  await page.getByText('2 rows were loaded. 1 row was refused.').first().waitFor()
  await page.getByText('Row 1: DOB: “soon” is not a date').first().waitFor()
  // The two accepted rows have left the sheet and the refused one stays. Its bad date is deleted,
  // and sending it again stores an empty date.
  expect(await page.getByRole('rowheader').count()).toBe(1)
  await page.getByRole('cell', { name: 'soon' }).click()
  await page.keyboard.press('Delete')
  await updateApplication(page)
  await page.getByText('1 row was loaded.').waitFor()
  // The dates follow the order of before and not that of the paste: row 0 had "soon" and ends
  // empty, row 1 had 29/02/2016, row 2 had 1-Mar-2016. From row 3 on, the old dates are expected.
  const days = ['', '2016-02-29', '2016-03-01', ...before.slice(3).map(row => row[9])]
  expect(await held()).toEqual(before.map((row, at) => row.with(9, days[at]!)))
  office.close()
})

// The teacher's sheet is loaded while both students are in the class. Then the second one is
// removed over the other connection, and the teacher changes the first one's roll number in the
// sheet that is now out of date.
test('a sheet that was open meanwhile doesn’t undo what others have done', async () => {
  const [teacher, office] = [await visit('teacher'), await connectTo(school, 'principal')]
  const cls = (await office.call('classList', 'GRN')).result as { a: { value: string; label: string }[] }
  const id = cls.a.find(({ label }) => label.startsWith('5-A'))!.value
  const roll = async () => {
    const { result } = await office.call('returnData', { schl: 'GRN', dtype: '23', cls: id })
    return (result as { alist: string[][] }).alist.map(([, student, , rollNo, , dol]) => ({ student, rollNo, dol }))
  }
  await open(teacher, `/clsHome/${id}`)
  await teacher.locator('[data-screen=clsHome]').waitFor()
  await open(teacher, '/inputdatacls/23')
  await press(teacher, 'Load Application Data')
  const [first, second] = await roll()
  // The sheet has to be filled before the removal. If it were loaded afterwards, it would already
  // know of it, and the test would prove nothing.
  await teacher.getByRole('cell', { name: first!.student! }).waitFor()
  await office.call('removeStd', `GRN-${second!.student}`, second!.student, id, 'remove', 'GRN')
  // Column 3 is the roll number, the same position that roll reads. One loaded row is expected, so
  // the untouched second row isn't sent along.
  await teacher.locator('[data-row="0"][data-column="3"]').click()
  await teacher.keyboard.type('99\n')
  await updateApplication(teacher)
  await teacher.getByText('1 row was loaded.').first().waitFor()
  // The second student keeps today's leaving date. Had the old row been stored with the new one,
  // dol would be empty again.
  expect((await roll()).slice(0, 2)).toMatchObject([{ rollNo: '99', dol: '' }, { dol: today() }])
  office.close()
})

test('marks are loaded hidden, then shown and deleted by class, year and reference', async () => {
  const page = await visit('principal')
  const office = await connectTo(school, 'principal')
  const { result } = await office.call('returnData', { schl: 'GRN', dtype: '3' })
  office.close()
  // Class, section, year and student come from a row that the school already holds, so that the
  // marks fit a student who really is in that class.
  const [, class1, section, year, student] = (result as { alist: string[][] }).alist[0]!
  await load(
    page,
    '/inputdatamarks',
    `Insert|${student}|${class1}|${section}|77|${year}|FA1|Main|ENG|English|100-0|81|Hide`,
  )
  // The order matters: the marks are shown, then deleted, and the second deletion finds none under
  // the same class, year and reference, so it has to report a failure.
  for (const [deed, said] of [
    ['Change status - show', 'Marks status changed to Show!'],
    ['Delete Marks', 'Marks deleted!'],
    ['Delete Marks', 'Something went wrong!'],
  ] as const) {
    await press(page, deed)
    // The page asks for the three answers one after another. Object.entries keeps the order in
    // which these keys are written, so they must stand in the order of the questions.
    for (const [step, answer] of Object.entries({
      'Class-Section': `${class1}-${section}`,
      Year: year!,
      Reference: '77',
    })) {
      await page.getByRole('textbox', { name: `Enter ${step}` }).fill(answer)
      await press(page, 'Next →')
    }
    await page.getByRole('dialog').getByText(said).waitFor()
    await press(page, 'OK')
  }
})

// One page moves from GRN to MINI and back. A row pasted for GRN but never sent must be absent in
// MINI and still be there on return.
test('what the operator enters for one school stays with it, and a sheet holds the school that it names', async () => {
  const page = await visit('operator')
  async function sheetOf(code: string) {
    // The school is chosen by its own path, and the sheet's path is the same for both schools. The
    // heading is awaited at the end, so callers can count cells knowing whose sheet they see.
    await open(page, `/a/${code}`)
    await page.waitForURL(`**/${code}`)
    await open(page, '/inputdata/1')
    await page.getByRole('heading', { name: `School ID : ${code}` }).waitFor()
  }
  const draft = page.getByRole('cell', { name: 'Nila Draft' })
  await sheetOf('GRN')
  await pasteRows(page, 'I|9|A9||||Nila Draft')
  await draft.waitFor()

  await sheetOf('MINI')
  expect(await draft.count()).toBe(0)
  await pasteRows(page, 'I|M1|M1||||Mina Small')
  await updateApplication(page)
  await page.getByText('1 row was loaded.').first().waitFor()
  await press(page, 'Load Application Data')
  await page.getByRole('cell', { name: 'Mina Small' }).waitFor()
  expect(await page.getByRole('cell', { name: 'Ishaan Krishnan' }).count()).toBe(0)

  await sheetOf('GRN')
  await page.setViewportSize(phone)
  await draft.waitFor()
})

// Houses are pasted one row too high, as happens when a column slips. The test reads the list of
// changes, goes back, and then has somebody else store one of them before "Store" is pressed.
test('a list shows what it would change, and what is stored is what was shown', async () => {
  const [page, office] = [await visit('principal', desk, '/inputdata/1'), await connectTo(school, 'principal')]
  const held = async () => ((await office.call('returnData', { schl: 'GRN', dtype: '1' })).result as HeldRows).alist
  const before = await held()
  const house = Object.keys(sheetLayouts.students.columns).indexOf('house')
  const people = before.slice(0, 8)
  // Each of the eight people gets the house of the next one, and the last gets none: houses A, B,
  // C would become B, C and nothing.
  const slipped = [...people.slice(1).map(row => row[house]), '']
  await press(page, 'Load Application Data')
  await page.getByRole('cell', { name: String(people[0]![1]), exact: true }).waitFor()
  await pasteRows(page, ...people.map((row, at) => row.with(0, 'I').with(house, slipped[at]!).join('|')))
  await press(page, 'Update Application')
  const look = page.getByRole('dialog', { name: 'This is what changes' })
  const last = people.at(-1)!
  await look.getByText(`House Id is emptied for 1: ${last[6]} (${last[1]}): ${last[house]} → nothing`).waitFor()
  await look.getByText(/^House Id changes for \d/).click()
  // Finds the first person whose house really changes to another. Neighbours in the same house
  // show no change: with TIGER, TIGER, FALCON the first is unaffected and the second is found. The
  // last person is left out because the new value is empty.
  const second = people.findIndex((row, at) => slipped[at] && row[house] !== slipped[at])
  await look
    .getByText(`${people[second]![6]} (${people[second]![1]}): ${people[second]![house]} → ${slipped[second]}`)
    .last()
    .waitFor()
  await press(look, 'Back')
  // Going back stores nothing, and the pasted rows stay in the sheet to be sent again below.
  expect(await held()).toEqual(before)
  await page.getByRole('cell', { name: String(last[1]), exact: true }).waitFor()

  // Somebody else is faster.
  await press(page, 'Update Application')
  await look.waitFor()
  // Writes for this one person the very house that the sheet would set. The list on the screen
  // then names a change that no longer exists, so it doesn't match what storing would do.
  const changed = { update: `GRN-${people[second]![1]}`, change: { set: { 'house.badgeId': slipped[second] } } }
  expect((await office.write(collections.Student, changed)).error).toBeUndefined()
  await press(look, 'Store')
  const again = page.getByRole('dialog', { name: /^Something else has been stored since/ })
  await again.getByText(/^House Id changes for \d/).waitFor()
  // The first "Store" must keep nothing, since the list was out of date. The last person's row
  // shows this, as its house would be empty otherwise. The second "Store", on the renewed list,
  // takes all eight rows.
  expect((await held()).at(people.indexOf(last))).toEqual(last)
  await press(again, 'Store')
  await page.getByText('8 rows were loaded.').first().waitFor()
  expect((await held()).slice(0, 8).map(row => row[house])).toEqual(slipped)
  office.close()
})

// Two rows are loaded, one of them is corrected elsewhere, and the saved sheet is opened again to
// change the other. Sending both would put EM1 back in place of EM9.
test('what was loaded before isn’t loaded again', async () => {
  const [page, office] = [await visit('principal', desk, '/inputdata/1'), await connectTo(school, 'principal')]
  const held = async (id: string) =>
    ((await office.call('returnData', { schl: 'GRN', dtype: '1' })).result as HeldRows).alist.find(
      row => row[1] === id,
    )!
  const emis = 4
  // The first pasted line holds column titles. The report of two rows shows that it isn't taken
  // for a student.
  await pasteRows(page, 'Check|Student ID|||Alternate Id/EMIS No', 'I|S1030|||EM1', 'I|S1031|||EM2')
  await updateApplication(page)
  await page.getByText('2 rows were loaded.').first().waitFor()

  const corrected = { update: 'GRN-S1030', change: { set: { emisNo: 'EM9' } } }
  expect((await office.write(collections.Student, corrected)).error).toBeUndefined()
  await press(page, 'Load Saved Data')
  await page.getByRole('cell', { name: 'S1031' }).waitFor()
  // Changes one cell in the second row, which makes that row the one to send. The report must
  // therefore speak of one row and not two.
  await page.locator('[data-row="1"][data-column="5"]').click()
  await page.keyboard.type('Other 7\n')
  await updateApplication(page)
  await page.getByText('1 row was loaded.').first().waitFor()
  expect([(await held('S1030'))[emis], (await held('S1031'))[emis]]).toEqual(['EM9', 'EM2'])
  office.close()
})

// Follows one dialog through two answers. The costs shown depend on the answer, so each new answer
// is shown with its costs before it is stored.
test('a charge that is corrected in the list of stops is shown with what the riders owe by it', async () => {
  const [page, office] = [await visit('principal', desk, '/inputdata/18'), await connectTo(school, 'principal')]
  const held = async () => ((await office.call('returnData', { schl: 'GRN', dtype: '18' })).result as HeldRows).alist
  const [, code, , , charge] = (await held())[0]!
  await press(page, 'Load Application Data')
  await page
    .getByRole('cell', { name: String(code), exact: true })
    .first()
    .waitFor()
  await page.locator('[data-row="0"][data-column="0"]').click()
  await page.keyboard.type('I\n')
  await page.locator('[data-row="0"][data-column="4"]').click()
  // Appends a zero to the charge as text, so 500 becomes 5000. That raises what the riders owe,
  // and the same text is expected in the store at the end.
  await page.keyboard.type(`${charge}0\n`)
  // The window is made this small so that the dialog can't show all of its content and has to
  // scroll.
  await page.setViewportSize({ width: 360, height: 320 })
  await press(page, 'Update Application')
  const look = page.getByRole('dialog', { name: 'This is what changes' })
  await look.getByText(`→ ${charge}0`).waitFor()
  await look.getByText(/ and \d+ others owe [\d,]+ more for /).waitFor()
  // However long it is, and though it ends with a choice, people read it from its beginning.
  const content = look.locator('form').locator('..')
  // The second value guards the first: content that fits has a scrollTop of 0 in any case, so the
  // content must be taller than its box for the test to mean something.
  expect(
    await content.evaluate(({ scrollTop, scrollHeight, clientHeight }) => [scrollTop, scrollHeight > clientHeight]),
  ).toEqual([0, true])
  await page.setViewportSize(desk)
  await press(look, 'Store')
  await look.getByText('Please choose one of the two.').waitFor()
  // Names of roles are matched in part and without regard to case, so look also finds the later
  // dialog "So this is what changes". That is why this function can read the costs in both.
  const costs = () => look.getByText(/ and \d+ others owe /).innerText()
  const less = await costs()
  await look.getByText('It was entered wrongly.').click()
  await press(look, 'Store')
  // That costs more, so it is shown first. The last answer counts.
  const again = page.getByRole('dialog', { name: 'So this is what changes' })
  await again.waitFor()
  expect(await costs()).not.toBe(less)
  await again.getByText('It changes now.').click()
  await press(again, 'Store')
  // With "It changes now." the costs return to the first amount. The same dialog is redrawn, so
  // the text is polled, and a further "Store" is needed to accept it.
  await expect.poll(costs).toBe(less)
  await press(again, 'Store')
  await page
    .getByText(/loaded/)
    .first()
    .waitFor()
  expect((await held()).find(row => row[1] === code)![4]).toBe(`${charge}0`)
  office.close()
})

// The status stands in cell 7, and the name is left empty in the paste. The dialog must still name
// the student and the change, and going back leaves the row in the sheet unsent.
test('a status that slipped makes nobody leave unseen', async () => {
  const page = await visit('principal', desk, '/inputdata/1')
  await pasteRows(page, 'I|S1040||||||Inactive')
  await press(page, 'Update Application')
  const look = page.getByRole('dialog', { name: 'This is what changes' })
  await look.getByText(/^Status changes for 1: .* \(S1040\): Active → Inactive/).waitFor()
  await press(look, 'Back')
  await page.getByRole('cell', { name: 'Inactive', exact: true }).waitFor()
})

test('a pasted date that may be two is asked about once, and read as the person says', async () => {
  const page = await visit('principal', desk, '/inputdata/1')
  // 9/7/2026 can be 9 July or 7 September. Choosing 07-Sep-26 settles that the month comes first,
  // so 10/7/2026 is later read as 2026-10-07 with no further question.
  await pasteRows(page, 'I|S1|A1||||Nila Iyer||||9/7/2026')
  await page.getByRole('dialog', { name: 'Which day is 9/7/2026?' }).getByText('07-Sep-26').click()
  await press(page.getByRole('dialog'), 'OK')
  await page.getByRole('cell', { name: '2026-09-07' }).waitFor()
  await pasteRows(page, 'I|S1|A1||||Nila Iyer||||10/7/2026')
  await page.getByRole('cell', { name: '2026-10-07' }).waitFor()

  // One that is none is named, beside what else keeps the rows back.
  await pasteRows(page, '|S1|A1||||Nila Iyer||||31.2.2017', '|S2|A2||||Dev Iyer||||1.2.2017')
  await press(page, 'Update Application')
  await page.getByText(/In row 1: .*passed over for an empty "Check" cell/).waitFor()
})

test('first tags for a whole school need no mark in their rows', async () => {
  const [page, office] = [await visit('principal', desk, '/inputdata/63'), await connectTo(school, 'principal')]
  const tags = async () => ((await office.call('returnData', { schl: 'GRN', dtype: '63' })).result as HeldRows).alist
  const held = await tags()
  // Each tag in use is first sent back with N in its last cell, so that the pasted tags are meant
  // to be the first ones. The rows without a tag need no such step.
  const closed = held.filter(row => row[3]).map(row => ['U', row[1]!, '', row[3]!, 'N'])
  await office.call('load', { schl: 'GRN', dtype: '63', data: closed })
  // The cell before the first "|" is empty, so no row carries a mark. In the student sheet such
  // rows are passed over, and here all of them must be loaded.
  const rows = held.map(([, id]) => `|${id}||FIRST-${id}`)
  await pasteRows(page, ...rows)
  await updateApplication(page)
  await page.getByText(`${rows.length} rows were loaded.`).first().waitFor()
  expect((await tags()).map(row => row[3])).toEqual(held.map(([, id]) => `FIRST-${id}`))
})

// Compares two ways in which an old address can be in a sheet. Pasted, it counts as entered and
// appears among the changes. Loaded and left alone, it must not be sent at all.
test('a list that was copied days ago shows what it would undo, and what stands untouched in a sheet says nothing', async () => {
  const [page, office] = [await visit('principal', desk, '/inputdata/1'), await connectTo(school, 'principal')]
  const ofIshaan = async () => {
    const { result } = await office.call('returnData', { schl: 'GRN', dtype: '1' })
    return (result as HeldRows).alist.find(row => row[1] === 'S1001')!
  }
  const columns = Object.keys(sheetLayouts.students.columns)
  const [house, address, other] = ['house', 'address', 'otherId'].map(name => columns.indexOf(name))
  const copied = await ofIshaan()
  const parent = await connectTo(school, 'parent')
  const moves = async (to: string) => {
    const change = { set: { address: to } }
    expect((await parent.write(collections.Student, { update: 'GRN-S1001', change })).error).toBeUndefined()
  }
  await moves('7 Mango Grove')
  // Picks a house other than the present one, so that the pasted row has a wanted change besides
  // the address that it would undo.
  const otherHouse = copied[house!] === 'TIGER' ? 'FALCON' : 'TIGER'
  await pasteRows(page, copied.with(0, 'I').with(house!, otherHouse).join('|'))
  await press(page, 'Update Application')
  const look = page.getByRole('dialog', { name: 'This is what changes' })
  const undone = `Address changes for 1: Ishaan Krishnan (S1001): 7 Mango Grove → ${copied[address!]}`
  await look.getByText(undone).waitFor()
  await press(look, 'Back')
  expect((await ofIshaan())[address!]).toBe('7 Mango Grove')

  await press(page, 'Load Application Data')
  // The pasted row is still in the sheet after "Back", so loading the stored data asks first
  // whether it may be thrown away.
  await press(page.getByRole('dialog'), 'Discard')
  // Reading this attribute waits for the cell, so the sheet already holds 7 Mango Grove when the
  // family moves again on the next line.
  const row = await page.getByRole('cell', { name: 'S1001', exact: true }).getAttribute('data-row')
  await moves('8 Mango Grove')
  for (const [column, text] of [
    [0, 'I'],
    [other, 'N-7'],
  ]) {
    await page.locator(`[data-row="${row}"][data-column="${column}"]`).click()
    await page.keyboard.type(`${text}\n`)
  }
  await updateApplication(page)
  // Polled because no message is awaited after sending. Once N-7 is stored, the address can be
  // checked: 8 Mango Grove shows that the sheet's older value didn't come along.
  await expect.poll(async () => (await ofIshaan())[other!]).toBe('N-7')
  expect((await ofIshaan())[address!]).toBe('8 Mango Grove')
  parent.close()
  office.close()
})
