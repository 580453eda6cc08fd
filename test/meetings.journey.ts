/*
 * Walks through feedback campaigns and one-to-one meetings in real browser pages, as the teacher,
 * principal, student and parent who take part. Several pages usually stay open at once, and what
 * one person does is awaited on the page of another. All pages and direct connections belong to
 * the single school that `journey()` gives, and the students and campaigns named here have to
 * exist in it. The helpers at the top lead to a class's screen, fill in what the forms have in
 * common and close a meeting with notes.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { panel, press, read, sees, way } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name })
/**
 * Days are counted from the day of the run, so the tests don't expire: -1 is yesterday, 9 is nine
 * days ahead.
 */
const inDays = (days: number) => addDays(today(), days)

/**
 * The paths passed in, such as '/clsptm', name no class, so the class is entered through its card
 * before the path is opened.
 */
async function inClass(path: string) {
  const page = await visit('teacher', desk)
  await page.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).first().click()
  // The click alone doesn't say that the class has been entered. Opening the next path before its
  // home is there could overtake that step.
  await page.locator('[data-screen=clsHome]').waitFor()
  await open(page, path)
  return page
}

/**
 * Fills in but doesn't submit, so the caller decides which button follows. The period runs from
 * yesterday to three days ahead, so today lies within it.
 */
async function describe(form: Locator, description: string) {
  await form.getByLabel('Description').fill(description)
  await form.getByLabel('Start Date').fill(inDays(-1))
  await form.getByLabel('End Date').fill(inDays(3))
}

/**
 * Needs the panel of a meeting that has no notes yet. The first Update is meant to be turned down
 * for want of them, the second goes through, and the panel is closed again on return.
 */
async function complete(page: Page, notes: string) {
  await panel(page).getByLabel('Status').selectOption('Completed')
  await press(panel(page), 'Update')
  await sees(panel(page), 'You have to enter notes')
  await panel(page).getByRole('textbox', { name: 'Meeting notes and actions' }).fill(notes)
  await press(panel(page), 'Update')
  // The select offers an option 'Completed' as well, so the text only counts inside a definition,
  // where the panel shows the status it holds.
  await panel(page).getByRole('definition').getByText('Completed').waitFor()
  await press(panel(page), 'Close')
}

test('a campaign is launched, a parent answers from the dashboard, and the grid says so', async () => {
  const teacher = await inClass('/clsptm')
  await press(teacher, 'Add')
  const form = dialog(teacher, 'Create Feedback Campaign')
  await form.getByLabel('Feedback Code').fill('winter')
  await describe(form, 'The winter term')
  await form.getByRole('group', { name: 'Parents can give feedback for their ward' }).getByLabel('Yes').check()
  await press(form, 'Insert')
  await sees(teacher, 'Updated.')
  // More than one button can bear this name, and Playwright refuses a click on an ambiguous
  // locator, hence `last()`.
  await form.getByRole('button', { name: 'Close' }).last().click()
  // A name given as a string matches in any case and as part of a longer name, so the card is
  // found however the code typed as 'winter' is written there.
  await teacher.getByRole('article', { name: 'WINTER' }).getByRole('link').click()
  await press(teacher, 'Launch Feedback Campaign')
  await read(teacher, 'has been launched.')
  // A locator is looked up anew at each use, so `cells` keeps showing the current row while others
  // answer. The row's header counts as a cell and counting starts at 0: `nth(4)` is the fifth
  // cell.
  const cells = teacher.getByRole('row', { name: 'Ishaan Krishnan' }).locator('th, td')
  await expect.poll(() => cells.nth(4).innerText()).toBe('Not Done')

  const parent = await visit('parent', phone, '/dash1')
  await parent.getByRole('link', { name: 'WINTER-The winter term' }).click()
  await press(parent, 'Click here')
  await press(panel(parent), 'Submit')
  await sees(panel(parent), 'Select answer')
  await panel(parent).getByLabel('Lessons are explained').selectOption('Agree')
  await press(panel(parent), 'Submit')
  // The teacher's page hasn't been reloaded since 'Not Done' was read, so the change has to reach
  // it by itself. `innerText()` reads once, hence the polling.
  await expect.poll(() => cells.nth(4).innerText()).toBe('Done')

  await press(teacher, 'Student-Peer Feedback for Ishaan Krishnan')
  await panel(teacher).getByLabel('I am bullied').selectOption('Not at all')
  await press(panel(teacher), 'Submit')
  await expect.poll(() => cells.nth(8).innerText()).toBe('Done')
  await press(panel(teacher), 'Close')
  await press(teacher, 'Delete')
  await press(teacher, 'Yes, delete it!')
  await read(teacher, 'Feedback has been deleted.')
  // The card of another campaign shows that the teacher is back at the list after the deletion.
  await teacher.getByRole('article', { name: 'TERM2' }).waitFor()
})

test('a meeting is prepared, two remark at once, and report and history have both', async () => {
  const principal = await visit('principal', desk, '/ptmschool')
  await press(principal, 'Add')
  await describe(panel(principal), 'Open day')
  await press(panel(principal), 'Insert')
  await sees(principal, 'Record has been posted')
  await press(panel(principal), 'Close')
  const card = (page: Page) => page.getByRole('article', { name: 'Open day' })
  // The entries come in the order written, so the meeting is prepared first and shown second. Each
  // action has to be confirmed before its outcome is read.
  for (const [action, outcome] of Object.entries({ Prepare: 'Record has been sent.', Show: 'PTM is now shown' })) {
    await press(card(principal), action)
    await press(principal, 'Yes, do it!')
    await read(principal, outcome)
  }

  const teacher = await visit('teacher', phone)
  const remarks = new Map([
    [principal, 'Polite and punctual'],
    [teacher, 'Reads very well'],
  ])
  // Both pages get as far as a filled form before either is saved. Were the saving part of this
  // loop, the teacher would open the student after the principal's remark was stored, and the two
  // would no longer overlap.
  for (const [page, remark] of remarks) {
    await open(page, '/ptmlink')
    await card(page).getByRole('link', { name: 'Select' }).click()
    await page.getByRole('searchbox', { name: 'Search Student here' }).fill('ishaan kri')
    await press(page.getByRole('article', { name: 'Ishaan Krishnan' }), 'Select')
    // Who came says that the family attended, though the question itself was left alone.
    await panel(page).getByLabel('Mother', { exact: true }).check()
    await press(panel(page), 'Add to Teach')
    await panel(page).getByRole('textbox', { name: 'Remark' }).fill(remark)
  }
  // The principal saves first, then the teacher from a form opened before that. If saving replaced
  // the whole record, 'Polite and punctual' would be the remark lost. The report is checked for
  // both.
  for (const page of remarks.keys()) {
    await press(panel(page), 'Update')
    await panel(page).waitFor({ state: 'detached' })
  }

  await open(principal, '/ptmschool')
  await card(principal).getByRole('link', { name: 'Report' }).click()
  for (const remark of remarks.values()) await sees(principal, `Ishaan Krishnan: ${remark}`)
  await open(principal, '/ptmstd')
  await principal.getByLabel('Select Student').fill('Ishaan Kri')
  await principal.getByRole('option', { name: 'Ishaan Krishnan' }).click()
  await sees(principal, 'Polite and punctual')

  const parent = await visit('parent', phone)
  await parent.getByRole('tab', { name: 'Ishaan Krishnan' }).click()
  // The address goes on after the slash, so only its beginning is matched, and links hidden in the
  // phone's layout are passed over.
  await parent.locator('a[href^="/stdHome/"]:visible').first().click()
  await way(parent, '/ptmStdRep').click()
  await sees(parent, 'Reads very well')
})

test('a meeting with a student reaches the dashboard, is completed with notes and enters the history', async () => {
  const teacher = await inClass('/onemain')
  await press(teacher, 'Setup a Meeting')
  const form = dialog(teacher, 'Setup Meeting')
  // The lookup by role takes part of a name, but `selectOption` wants the whole label, so the
  // option's full text is read first.
  const kabir = await form.getByRole('option', { name: 'Kabir Anand' }).innerText()
  await form.getByLabel('Select Student').selectOption(kabir)
  await press(form, 'Insert')
  await sees(form, 'Start date time has to be present')
  // Ishaan's family is expected then.
  await form.getByLabel('Start Date/Time').fill(`${inDays(1)}T10:00`)
  await press(form, 'Insert')
  await sees(teacher, 'You have a meeting at that time already: Ishaan Krishnan')
  // Cancelling leaves the form open with the student still chosen, so only the time has to be
  // changed to one that is free.
  await press(dialog(teacher, 'Are you sure?'), 'Cancel')
  await form.getByLabel('Start Date/Time').fill(`${inDays(9)}T15:00`)
  await form.getByLabel('Meeting Info').fill('In the library')
  await press(form, 'Insert')
  await sees(teacher, 'Noted.')
  await form.getByRole('button', { name: 'Close' }).last().click()
  const student = await visit('student', phone, '/dash1')
  await student.getByRole('link', { name: 'Meeting of Kabir Anand' }).click()
  // Without `exact`, headings that merely contain the word 'Meeting' would let other cards through
  // as well.
  await sees(
    student.locator('.card-box').filter({ has: student.getByRole('heading', { name: 'Meeting', exact: true }) }),
    'In the library',
  )

  const row = teacher.getByRole('row', { name: 'Kabir Anand' })
  // Looked up again at each click: the first click takes one meeting, and once that is completed
  // the second takes the next one still to be done. The row therefore needs two of them, one to
  // complete and one to delete.
  const toBeDone = row.getByRole('button', { name: 'To be done' }).first()
  await toBeDone.click()
  await complete(teacher, 'Will read a book a week')
  await toBeDone.click()
  await press(panel(teacher), 'Delete Meeting')
  await press(teacher, 'Yes, delete it!')
  await read(teacher, 'It has been deleted.')
  // The history is opened after the deletion, so it also shows that the completed meeting's notes
  // outlast the deleted one.
  await press(row, 'View')
  await sees(panel(teacher), 'Will read a book a week')
})

test('the management meets an employee, who reads the notes', async () => {
  const principal = await visit('principal', desk, '/onemainstaff')
  const row = principal.getByRole('row', { name: 'Asha Sundaram' })
  await press(row, 'Set')
  const form = dialog(principal, 'Setup Meeting')
  await form.getByLabel('Start Date/Time').fill(`${inDays(9)}T15:00`)
  await press(form, 'Insert')
  await sees(principal, 'Noted.')
  await form.getByRole('button', { name: 'Close' }).last().click()
  await row.getByRole('button', { name: 'Scheduled' }).first().click()
  await complete(principal, 'Will lead the science fair')

  const teacher = await visit('teacher', phone)
  // Links to this path may also exist where the phone's layout hides them, and only a visible one
  // can be pressed.
  await way(teacher, '/onemainstafftile').filter({ visible: true }).click()
  await press(teacher, 'View Meeting Notes')
  await sees(panel(teacher), 'Will lead the science fair')
})

test('a student gives feedback, and a parent of two in one class says for which', async () => {
  const teacher = await inClass('/clsptm')
  await teacher.getByRole('article', { name: 'TERM2' }).getByRole('link').click()
  // Returns the polling assertion unfinished; the caller adds `toBe` and awaits it. Columns count
  // from 0 with the row's header included, so 7 is the eighth cell.
  const status = (name: string, column: number) =>
    expect.poll(() => teacher.getByRole('row', { name }).locator('th, td').nth(column).innerText())
  const agree = async (page: Page) => {
    await panel(page).getByLabel('Lessons are explained').selectOption('Agree')
    await press(panel(page), 'Submit')
  }

  const student = await visit('student', phone, '/ptmlaunch/GRN-feedback-1')
  await student.locator('#bstdSelf').click()
  await agree(student)
  await status('Kabir Anand', 7).toBe('Done')

  const office = await connectTo(school, 'principal')
  // The header reads like 'S1004-Kabir Anand', of which the part before the first hyphen, 'S1004',
  // is kept.
  const kabir = (await teacher.getByRole('rowheader', { name: /^S\d+-Kabir Anand/ }).innerText()).split('-')[0]
  // Makes the parent responsible for two students of this class. It is done before the parent's
  // page is opened, so that the visit starts with both.
  const roles = { userId: 'user-parent', schoolId: 'GRN', parent: true, parentOf: ['S1001', kabir] }
  expect(await office.call('users.roleUpdate', { ...roles, oDate: new Date() })).not.toHaveProperty('error')
  office.close()
  const parent = await visit('parent', phone, '/ptmlaunch/GRN-feedback-1')
  await parent.locator('#bsklParent').click()
  // The first attempt gives every answer but names no student, and is turned down. After the
  // choice the same steps are repeated.
  await agree(parent)
  await sees(panel(parent), 'Please choose the student.')
  await panel(parent).getByLabel('Select Student').selectOption(`Kabir Anand(${kabir})`)
  await agree(parent)
  await status('Kabir Anand', 2).toBe('Done')
  // The other child's row must stay as it was: the answer counts for the chosen student only.
  await status('Ishaan Krishnan', 2).toBe('Not Done')
})

test('the staff come in numbered pages', async () => {
  const page = await visit('principal', phone, '/onemainstaff')
  // Row 0 holds the headings, so `nth(1)` is the first employee.
  const first = await page.getByRole('row').nth(1).textContent()
  await press(page, 'Page 3')
  // Waits until the first page's rows have gone, so that the number read next belongs to the new
  // page.
  await page.getByText(first!).waitFor({ state: 'detached' })
  expect(await page.locator('[aria-label=Pages] [aria-current]').textContent()).toBe('3')
})

test('a history tells the time by the same clock as the meeting beside it', async () => {
  // The Chatham Islands are 45 minutes off the full hour: 09:00 UTC is 9:45 PM there in standard
  // time. A time told by another clock would thus usually differ in its minutes too, not just in
  // its hour.
  const page = await visit('principal', desk, '/onemainstaff', 'Pacific/Chatham')
  const row = page.getByRole('row', { name: 'Asha Sundaram' })
  await row
    .getByRole('button', { name: /Completed/ })
    .first()
    .click()
  // The pattern only finds the element, by its ending in a time. `time` takes the element's whole
  // text, which the history must repeat before '(Completed)'.
  const time = await panel(page)
    .getByText(/\d:\d\d [AP]M$/)
    .textContent()
  await press(panel(page), 'Close')
  await press(row, 'View')
  await sees(panel(page), `${time} (Completed)`)
})

test('who has left the school still stands on a campaign of that time, without any feedback', async () => {
  const office = await connectTo(school, 'principal')
  // The tests above work with Kabir Anand as a current student, so the exit comes after them. The
  // last day is yesterday, so he has already left when the teacher looks.
  const leaving = { idSelected: 'GRN-S1004', lastDate: new Date(addDays(today(), -1)) }
  expect(await office.call('exitStd', leaving)).not.toHaveProperty('error')
  office.close()
  const teacher = await inClass('/clsptm')
  await teacher.getByRole('article', { name: 'TERM1' }).getByRole('link').click()
  await teacher.getByRole('row', { name: 'Kabir Anand' }).waitFor()
})
