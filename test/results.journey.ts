/*
 * Follows marks from their entry by a teacher to the report card that a parent reads, and then
 * checks analytics, terms, ready-made results and a printed certificate. The first test is one
 * long chain: marks are made final, consolidated, loaded and shown, and the parent finds the card
 * only after the last step. Several people have pages open side by side, so a change made by one
 * has to arrive at the other without a reload. The helpers at the top hold the steps that the
 * chain repeats.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { formatDay, today } from '../contract/days.ts'
import { press, sees } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

/** An action that asks first and then tells its outcome. */
async function act(page: Page, button: string, confirm: string, outcome: string) {
  await press(page, button)
  await press(page, confirm)
  // Waiting for the outcome makes a failed action stop the test here, and not at some later step
  // that relied on it.
  await page.getByText(outcome).waitFor()
  await press(page, 'OK')
}

/**
 * Clicks the cell and then types key by key, so the text goes through the same handling as a
 * user's input, formulas included. Enter ends the entry. In these tests column 4 takes the mark
 * and column 7 the remark.
 */
async function typeInto(page: Page, student: string, column: number, text: string) {
  await page.getByRole('row', { name: student }).locator(`[data-column="${column}"]`).click()
  await page.keyboard.type(text)
  await page.keyboard.press('Enter')
}

/**
 * Used for the first essay and again for the one that replaces it, so that both are listed as "UT2
 * - English Essay". The maximum of 20 is the base of all percentages expected below.
 */
async function describeEssay(page: Page) {
  await page.getByLabel('Term').selectOption('UT2')
  await page.getByLabel('Unique Test Identifier').fill('Essay')
  await page.getByLabel('Test Description').fill('A day by the lake')
  await page.getByLabel('Subject ID').selectOption('ENG')
  await page.getByLabel('Type of Result Entry').selectOption('Mark')
  await page.getByLabel('Marks Range').fill('0-20')
  await page.getByLabel('Max Marks').fill('20')
}

/**
 * The print view opens in a new tab, which is announced by the context and not by the page that
 * was clicked. The wait has to begin before the click.
 */
async function printed(page: Page, link: RegExp) {
  const opening = page.context().waitForEvent('page')
  await page.getByRole('article', { name: '5-A - Spring Report' }).getByRole('link', { name: link }).click()
  return opening
}

test('marks that a teacher enters reach the parent as a report card, once it is shown', async () => {
  // Both pages stay open through the whole test; the parent's is there to receive what the teacher
  // does.
  const [teacher, parent] = await Promise.all([visit('teacher', desk), visit('parent', phone)])
  await parent.getByRole('tab', { name: 'Ishaan Krishnan' }).click()
  await parent.getByRole('link', { name: 'Results Scores' }).click()
  await parent.getByRole('article', { name: 'Half-Yearly Report' }).waitFor()

  await teacher.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  await teacher.getByRole('button', { name: 'Group Menu' }).click()
  await teacher.getByRole('link', { name: 'Results Entry' }).click()
  await teacher.getByRole('link', { name: 'New', exact: true }).click()
  await describeEssay(teacher)
  // A name stands in its own column, beside its mark.
  const name = await teacher.getByRole('cell', { name: 'Ishaan Krishnan' }).boundingBox()
  // With 0 digits, toBeCloseTo allows a difference of less than half a pixel.
  expect(name!.x).toBeCloseTo((await teacher.getByRole('columnheader', { name: 'Student Name' }).boundingBox())!.x, 0)
  // 25 is above the maximum of 20, so saving has to fail and name the student.
  await typeInto(teacher, 'Ishaan Krishnan', 4, '25')
  await press(teacher, 'Save')
  await teacher.getByText('Marks cannot be greater than Max Marks (Ishaan Krishnan)').waitFor()
  // A formula is stored as its result: 7+8 gives 15.00, and 15 of 20 is the 75.00 expected after
  // reopening.
  await typeInto(teacher, 'Ishaan Krishnan', 4, '=7+8')
  await press(teacher, 'Save')
  await teacher.getByText('posted').waitFor()

  await teacher.goBack()
  await teacher.getByRole('link', { name: 'Open UT2 - English Essay' }).click()
  await teacher.getByRole('row', { name: /Ishaan Krishnan 15.00 .*75.00/ }).waitFor()
  await teacher.getByRole('link', { name: 'Edit' }).click()
  // What is loaded anew waits for its marks, and then corrects them.
  await teacher.getByText('Current Information').waitFor()
  await teacher.reload()
  // 17.5 of 20 gives the 87.50 awaited below, and the same 87.5 later on the parent's side.
  await typeInto(teacher, 'Ishaan Krishnan', 4, '17.5')
  await typeInto(teacher, 'Ishaan Krishnan', 7, 'Vivid and well built.')
  await press(teacher, 'Save')
  // Saving a test that is already stored asks for confirmation, and the button is looked for
  // inside that dialog only.
  await press(teacher.getByRole('dialog'), 'Store')
  await teacher.getByRole('row', { name: /Ishaan Krishnan 17.50 .*87.50/ }).waitFor()
  await act(teacher, 'Finalise', 'Yes, make it final!', 'Marks made final!')

  await teacher.getByRole('button', { name: 'Group Menu' }).click()
  await teacher.getByRole('link', { name: 'Results Entry' }).click()
  await teacher.getByRole('article', { name: 'UT2 - English Summary' }).waitFor()
  await press(teacher, 'Consolidate')
  // Another test of the term is not final. Consolidating names it as left out and goes on without
  // it.
  await sees(teacher, /^Not final yet, and so left out: .*UT2 - Mathematics Tables \(Imran Qureshi\)/)
  // The report is first stored under a misspelt description and then submitted again with the
  // right one. The parent's card is looked for under the corrected name, so the edit has to reach
  // it.
  await teacher.getByLabel('Enter description for this report').fill('Sping Report')
  await teacher.getByRole('dialog').getByRole('button', { name: /^Add/ }).click()
  await teacher.getByLabel('Terms to included').fill('UT2')
  await teacher.getByLabel('Enter the subject Code').fill('ENG')
  await press(teacher, 'Submit Job')
  await teacher.getByText('Job completed').waitFor()
  await teacher.getByRole('button', { name: 'Close' }).last().click()
  await teacher.getByRole('link', { name: 'Open Sping Report' }).click()
  await press(teacher, 'Edit')
  await teacher.getByLabel('Enter description for this report').fill('Spring Report')
  await press(teacher, 'Submit Job')
  await sees(teacher, 'Remarks/Feedbacks')
  await act(teacher, 'Load Marks to Student', 'Yes, do it!', 'Marks Loaded!')
  const card = parent.getByRole('article', { name: '5-A - Spring Report' })
  // Loaded marks stay hidden until their status is changed to show. The locator is made before the
  // card exists, which is fine because it is looked up again at each use.
  expect(await card.count()).toBe(0)
  await act(teacher, 'Change status of marks loaded - show', 'Yes, change to show!', 'Marks status changed to Show!')

  const large = await printed(parent, /large type/)
  await large.getByText('NAME : Ishaan Krishnan').waitFor()
  // One test with 17.5 of 20 makes up the whole total.
  await large.getByRole('row', { name: 'Total 17.5/20' }).waitFor()
  await large.locator('footer').getByText('Ishaan Krishnan').waitFor()
  const withStanding = await printed(parent, /with standing/)
  await withStanding.getByRole('row', { name: 'English 87.5 87.5 0' }).waitFor()

  await card.getByRole('link', { name: 'Select' }).click()
  await parent.getByText('UT2 - Asha Sundaram: Vivid and well built.').waitFor()
  // The parent stays on this screen until the end of the test, where the corrected mark has to
  // appear on it.
  await parent.getByRole('link', { name: 'Check standing in Class' }).click()
  await parent.getByRole('row', { name: /Rank 1 of \d+/ }).waitFor()
  await parent.getByRole('row', { name: 'Student 87.5' }).waitFor()

  // A final mark is corrected in a new test, into which the old list is pasted.
  const fromMenu = async (entry: string) => {
    await press(teacher, 'Row menu')
    await teacher.getByRole('menuitem', { name: entry }).click()
  }
  // Kept because the teacher leaves the report to replace the test, and has to come back to this
  // very report to load the marks again.
  const report = teacher.url()
  // Copy and Paste in the row menu use the clipboard of the browser, which a page may not use
  // freely without these permissions.
  await teacher.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await open(teacher, '/inputResults')
  await teacher.getByRole('link', { name: 'Open UT2 - English Essay' }).click()
  await teacher.getByRole('cell', { name: 'Ishaan Krishnan' }).waitFor()
  await fromMenu('Copy')
  await sees(teacher, /^\d\d rows copied$/)
  // Deleting comes after copying: from here on the clipboard carries the marks and remarks over to
  // the new test.
  await act(teacher, 'Delete', 'Yes, delete it!', 'Your file has been deleted.')
  await teacher.getByRole('link', { name: 'New', exact: true }).click()
  await describeEssay(teacher)
  await fromMenu('Paste')
  await typeInto(teacher, 'Ishaan Krishnan', 4, '10')
  // The new mark replaces the pasted one, while the remark in the same row is still the pasted
  // text.
  await teacher.getByRole('row', { name: /Ishaan Krishnan 10.00 .*Vivid and well built/ }).waitFor()
  await press(teacher, 'Save')
  await press(teacher.getByRole('dialog'), 'Store')
  await teacher.getByText('posted').waitFor()
  await open(teacher, '/inputResults')
  await teacher.getByRole('link', { name: 'Open UT2 - English Essay' }).click()
  await act(teacher, 'Finalise', 'Yes, make it final!', 'Marks made final!')
  // The report still rests on the old mark, so the marks are loaded and shown once more.
  await teacher.goto(report)
  await act(teacher, 'Load Marks to Student', 'Yes, do it!', 'Marks Loaded!')
  await act(teacher, 'Change status of marks loaded - show', 'Yes, change to show!', 'Marks status changed to Show!')
  // 10 of 20 is 50, and it arrives on the parent's open page without a reload.
  await parent.getByRole('row', { name: 'Student 50' }).waitFor()
})

test('the principal analyses the marks of two classes, and finds the analysis again after a restart', async () => {
  const principal = await visit('principal', desk, '/classanalytics')
  for (const name of [/^5-A/, /^5-B/]) {
    await principal.getByRole('combobox', { name: 'Class' }).click()
    await principal.getByRole('option', { name }).click()
  }
  await principal.getByRole('heading', { name: 'Class Marks Analytics' }).click()
  // With the server gone, a press on the button must lead to a message and not to endless waiting.
  await school.kill()
  await principal.getByRole('img', { name: 'No connection' }).waitFor()
  await press(principal, 'Create Report')
  await sees(principal, /There is no connection to the school/)
  await school.start()
  // Pressing again before the sign has gone could meet the old state and bring the same message.
  await principal.getByRole('img', { name: 'No connection' }).waitFor({ state: 'detached' })
  // What was chosen is still there.
  await press(principal, 'Create Report')
  await principal.getByText('Toppers').waitFor()
  // The reload empties the memory of the page, so the row seen afterwards comes from an analysis
  // that was kept.
  await principal.reload()
  await principal.getByRole('row', { name: /^5-B \(\d+\) 1\. / }).waitFor()
})

test('the principal keeps a term, and a student reads a result that came ready-made', async () => {
  const [principal, student] = await Promise.all([visit('principal', desk, '/schoolterm'), visit('student', phone)])
  await press(principal, 'Add Term')
  // Entered in small letters, the id is listed in capitals as MOCK.
  await principal.getByLabel('Assessment/Term Id').fill('mock')
  await press(principal, 'Insert')
  await principal.getByText('Updated.').waitFor()
  await principal.getByRole('button', { name: 'Close' }).last().click()
  await principal.getByRole('article', { name: 'MOCK' }).getByRole('button', { name: 'Delete' }).click()
  await press(principal, 'Yes, delete it!')
  await principal.getByText('Term has been deleted.').waitFor()

  await student.getByRole('link', { name: 'Results Scores' }).click()
  const olympiad = student.getByRole('article', { name: 'City Olympiad' })
  await olympiad.waitFor()
  // count() doesn't wait. The result has to be on the page first, or a zero would only mean that
  // nothing had loaded yet.
  expect(await student.getByText('Grades so far').count()).toBe(0)
  await olympiad.getByRole('link', { name: 'Select' }).click()
  await student.getByRole('row', { name: /^Reasoning \d+-\d+ \d+\/50$/ }).waitFor()
  expect(await student.getByRole('button', { name: 'Remark' }).count()).toBe(0)
})

test('a certificate whose letterhead is missing still takes one page', async () => {
  const principal = await visit('principal', desk, '/stdHome/GRN-S1001')
  // The rule is set on the context and not on the page, so that it also holds in the window that
  // opens for printing.
  await principal.context().route('**/letterhead.svg', route => route.abort())
  await principal.locator('[data-screen=stdHome]').waitFor()
  await open(principal, '/stdInfo')
  await principal.getByRole('button', { name: /Bonafide/ }).click()
  const [paper] = await Promise.all([principal.waitForEvent('popup'), press(principal, 'OK')])
  // decode() resolves once the picture can be drawn and fails if it can't be, so the page is laid
  // out with the picture in place before it becomes a PDF.
  await paper.locator('img[src="/no-pic.jpg"]').evaluate((picture: HTMLImageElement) => picture.decode())
  await paper.getByText(`Date: ${formatDay(today())}`).waitFor()
  const pdf = await paper.pdf({ format: 'A4' })
  // Each page of a PDF has an object of type Page. The word boundary leaves out the Pages object
  // that lists them, and latin1 turns each byte into one character, so binary parts do no harm.
  expect(pdf.toString('latin1').match(/\/Type \/Page\b/g)).toHaveLength(1)
})
