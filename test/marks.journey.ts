/*
 * Drives a browser through the sheet in which a teacher enters the marks of Class 5 A, and reads
 * back what the sheet shows. The tests share one school and build on each other in order: the
 * first stores the result “Register”, which the second and third open again. Cells are found by
 * numbers that start at 0. Of the columns used here, 0 holds the student's id, 2 the roll number,
 * 3 the name, 4 the mark and 7 the remarks. A second connection, as principal, changes the class
 * behind the teacher's back in the last test.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { press, sees } from './hands.ts'
import { desk, journey, open, phone, slowLine } from './school.ts'

const { school, visit } = journey()

const cell = (page: Page, row: number, column: number) => page.locator(`[data-row="${row}"][data-column="${column}"]`)
const textOf = async (page: Page, row: number, column: number) => (await cell(page, row, column).innerText()).trim()

/**
 * The click chooses the cell and the keys go to whatever has the focus, so nothing else may take
 * it in between. The newline at the end presses Enter, which completes the entry.
 */
async function type(page: Page, row: number, column: number, text: string) {
  await cell(page, row, column).click()
  await page.keyboard.type(`${text}\n`)
}

async function openClass(page: Page) {
  await page.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  await page.getByRole('button', { name: 'Group Menu' }).click()
}

test('a pasted register gives each child the own mark, and shows who would have 0 before it is stored', async () => {
  const page = await visit('teacher', desk)
  await openClass(page)
  await open(page, '/intResultsAdd')
  await page.getByLabel('Term').selectOption('UT2')
  await page.getByLabel('Unique Test Identifier').fill('Register')
  await page.getByLabel('Test Description').fill('From the register')
  await page.getByLabel('Subject ID').selectOption('ENG')
  await page.getByLabel('Type of Result Entry').selectOption('Mark')
  await page.getByLabel('Marks Range').fill('0-20')
  await page.getByLabel('Max Marks').fill('20')

  const count = await page.locator('[data-column="3"]').count()
  // Roll number and name of each row, read before anything is pasted. The lines below need at
  // least three children, and the rest go into others.
  const [first, second, third, ...others] = await Promise.all(
    Array.from({ length: count }, async (_, row) => [await textOf(page, row, 2), await textOf(page, row, 3)]),
  )
  // The lines are out of order on purpose. The third child comes first, with a 0 before the roll
  // number and an initial in the name, and the first child is in capitals; both must still be
  // recognised. The second child's number stands beside the first child's name, so that line fits
  // nobody. The others have a number and no name, which is enough for their 9.
  const lines = [
    ['Roll No', 'Name', 'Marks'],
    [`0${third![0]}`, third![1]!.replace(' ', ' K. '), '13'],
    [first![0]!, first![1]!.toUpperCase(), '11'],
    ['', '', ''],
    [second![0]!, first![1]!, '12'],
    ...others.map(([number]) => [number!, '', '9']),
    ['Average', '', '12'],
  ]
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  // Tabs between cells and CRLF between rows are how a spreadsheet puts a table on the clipboard.
  await page.evaluate(text => navigator.clipboard.writeText(text), lines.map(line => line.join('\t')).join('\r\n'))
  // The paste starts at the roll number of the first row, yet the marks have to land in column 4
  // of each child's own row.
  await cell(page, 0, 2).click()
  await page.keyboard.press('Control+v')
  // Rows 0 and 2 get the 11 and the 13 from lines that stood elsewhere in the text. Row 1 stays at
  // 0.00, because its only line names another child.
  expect([await textOf(page, 0, 4), await textOf(page, 1, 4), await textOf(page, 2, 4)]).toEqual([
    '11.00',
    '0.00',
    '13.00',
  ])

  await sees(page, /There is no row for “Average 12”/)
  await sees(page, new RegExp(`There is no row for “${second![0]} ${first![1]} 12”`))
  await press(page, 'Save')
  const look = page.getByRole('dialog', { name: 'This is what changes' })
  // Only the second child is left with 0, since all the others were given 9. Back leaves the sheet
  // open, so the missing 12 can be typed before anything is stored.
  await look.getByText(new RegExp(`^1 student with 0: ${second![1]}`)).waitFor()
  await press(look, 'Back')
  await type(page, 1, 4, '12')
  await press(page, 'Save')
  // With the 12 typed, every row has a new mark, so the number of students is the number of rows.
  await look.getByText(`Marks is new for ${count}: ${first![1]}: 11`).waitFor()
  await press(look, 'Store')
  await page.getByText('posted').waitFor()
  // The next test has marks of its own.
  await expect.poll(() => textOf(page, 0, 4)).toBe('0.00')
})

test('a mark that is typed while others are on their way stays to be saved', async () => {
  const page = await visit('teacher', desk)
  const line = await slowLine(page)
  await page.reload()
  await openClass(page)
  await page.getByRole('link', { name: 'Results Entry' }).click()
  await page.getByRole('link', { name: /^Open UT2 - English Register/ }).click()
  await page.getByRole('link', { name: 'Edit' }).click()
  await page.getByText('Current Information').waitFor()
  await type(page, 0, 4, '7')
  // The line is held before Save, so the 7 is still on its way when the 3 is typed into the next
  // row. Were it released earlier, the answer could arrive first and the test would prove nothing.
  line.hold()
  await press(page, 'Save')
  await press(page.getByRole('dialog', { name: 'This is what changes' }), 'Store')
  await type(page, 1, 4, '3')
  line.release()
  await page.getByText('Success!').first().waitFor()
  // The answer to the first save must not put the old mark back over the 3. The second save then
  // stores it, and the page of details shows both.
  expect(await textOf(page, 1, 4)).toBe('3.00')
  await press(page, 'Save')
  await press(page.getByRole('dialog'), 'Store')
  await page.getByText('Class Results Details').waitFor()
  expect([await textOf(page, 0, 4), await textOf(page, 1, 4)]).toEqual(['7.00', '3.00'])
})

test('marks aren’t made final over corrections that wait unsaved, unless the teacher says so', async () => {
  const page = await visit('teacher', desk)
  await openClass(page)
  await page.getByRole('link', { name: 'Results Entry' }).click()
  await page.getByRole('link', { name: /^Open UT2 - English Register/ }).click()
  await page.getByRole('link', { name: 'Edit' }).click()
  await page.getByText('Current Information').waitFor()
  // These corrections are never stored. The 0 in row 2 is the only one in the class by now, so the
  // look before saving names one student.
  await type(page, 0, 4, '8')
  const name = await textOf(page, 2, 3)
  await type(page, 2, 4, '0')
  await page.getByLabel('status').selectOption('Final')
  await press(page, 'Save')
  await sees(page, new RegExp(`^1 student with 0: ${name}`))
  await press(page, 'Back')
  // Leaves the form with its corrections still waiting. Finalising from the details must then warn
  // about them, and after Cancel the form still has the 8 that was typed.
  await page.goBack()
  await press(page, 'Finalise')
  await press(page, 'Yes, make it final!')
  await sees(page, /has not been saved, and can’t be after this/)
  await press(page, 'Cancel')
  await page.getByRole('link', { name: 'Edit' }).click()
  await expect.poll(() => textOf(page, 0, 4)).toBe('8.00')
})

test.each([desk, phone])(
  'what was chosen in a sheet is copied, and the whole list where nothing was: %o',
  async size => {
    const page = await visit('teacher', size)
    await page.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
    await page.locator('[data-screen=clsHome]').waitFor()
    await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
    await open(page, '/intResultsAdd')
    const fromMenu = async (entry: string) => {
      await press(page, 'Row menu')
      await page.getByRole('menuitem', { name: entry }).click()
    }
    const remarks = () => Promise.all([0, 1, 2, 3, 4].map(row => textOf(page, row, 7)))
    await cell(page, 0, 0).waitFor()
    await fromMenu('Copy')
    // Nothing has been clicked in the sheet yet, so Copy takes the whole list; the pattern expects
    // a number of two digits.
    await sees(page, /^\d\d rows copied$/)

    // Whole rows don't fit into the last column, which a phone draws when the keys get there.
    await cell(page, 0, 4).click()
    await page.keyboard.press('End')
    await type(page, 0, 7, 'Neat')
    await cell(page, 1, 7).click()
    await fromMenu('Paste')
    await sees(page, /^Nothing was pasted/)
    // The refused paste must leave the column as it was, with “Neat” in the first row alone.
    expect(await remarks()).toEqual(['Neat', '', '', '', ''])

    await cell(page, 0, 7).click()
    await fromMenu('Copy')
    await sees(page, '1 cell copied')
    await cell(page, 2, 7).click()
    await fromMenu('Paste')
    // remarks is handed over as a function, so that each try reads the cells anew until the paste
    // has arrived.
    await expect.poll(remarks).toEqual(['Neat', '', 'Neat', '', ''])

    // A thumb that rests on a cell opens the menu without a press.
    await cell(page, 4, 7).dispatchEvent('contextmenu', { pointerType: 'touch' })
    await page.getByRole('menuitem', { name: 'Paste' }).click()
    await expect.poll(remarks).toEqual(['Neat', '', 'Neat', '', 'Neat'])
  },
)

test('on a phone the sheet says whose cell it is', async () => {
  const page = await visit('teacher', phone)
  await page.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  await page.locator('[data-screen=clsHome]').waitFor()
  await open(page, '/intResultsAdd')
  await cell(page, 3, 4).click()
  const whose = page.locator('.sheet-whose').getByText(/, Student Roll No 4$/)
  // True when the label lies within the width of the screen from edge to edge. It is asked again
  // after the sheet has moved sideways.
  const isWhole = async () => {
    const { x, width } = (await whose.boundingBox())!
    return x >= 0 && x + width <= phone.width
  }
  expect(await isWhole()).toBe(true)
  // No child's mark goes in passing.
  await page.getByRole('button', { name: 'Row menu' }).click()
  await page.getByRole('menuitem', { name: 'Remove row' }).click()
  await page.getByText(/What stands here for .+, Student Roll No 4 goes too/).waitFor()
  await press(page, 'Cancel')
  await cell(page, 3, 4).click()
  // Three steps lead from column 4 to column 7. The names only say which column each step reaches.
  for (const _ of ['Grade', 'Include/Exclude', 'Remarks']) await page.keyboard.press('ArrowRight')
  await page.getByRole('textbox', { name: /^Remarks, .+, Student Roll No 4$/ }).waitFor()
  expect(await isWhole()).toBe(true)
})

test('the marks of an earlier day list who was in the class then, and keep what was typed', async () => {
  const [page, office] = [await visit('teacher', desk), await connectTo(school, 'principal')]
  await openClass(page)
  await open(page, '/intResultsAdd')
  const student = await textOf(page, 0, 0)
  const cls = new URL(page.url()).searchParams.get('class')!
  // The mark goes to the second row, as the first row's student is about to leave. It has to
  // outlast each change of the day below.
  await type(page, 1, 4, '9')
  const kept = await textOf(page, 1, 3)
  expect((await office.call('removeStd', `GRN-${student}`, student, cls, 'remove', 'GRN')).error).toBeUndefined()
  office.close()
  const day = page.getByLabel('Observation Date')
  const gone = page.getByRole('cell', { name: student, exact: true })
  await day.fill(today())
  // The student left today, so the list for tomorrow is without them and the list for yesterday
  // has them again.
  await day.fill(addDays(today(), 1))
  await gone.waitFor({ state: 'detached' })
  await day.fill(addDays(today(), -1))
  await gone.waitFor()
  const given = page.getByRole('row', { name: `${kept} 9.00` })
  await given.waitFor()

  // What is discarded goes with its marks.
  await open(page, '/inputResults')
  await sees(page, 'Results Management')
  await open(page, '/intResultsAdd')
  await given.waitFor()
  await press(page, 'Discard')
  await given.waitFor({ state: 'detached' })
  // About eight years back nobody had joined yet, so the sheet has no rows at all.
  await day.fill(addDays(today(), -3000))
  await sees(page, /^Joined the class after this day, and so can’t have marks here/)
  expect(await page.locator('[data-column="3"]').count()).toBe(0)
})
