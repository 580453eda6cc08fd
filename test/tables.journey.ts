/*
 * Drives the workshop pages for tables, sheets, charts and reports in a real browser, mostly by
 * keyboard and by what a reader would see or hear. Each test opens a page of its own, so none
 * relies on what another left. Expected counts and cell texts follow from the rows that those
 * pages generate or that the test pastes, so a change to the sample rows changes the numbers here.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { desk, journey, phone } from './school.ts'

const { workshop } = journey()

test('20,000 rows are narrowed, ordered, scrolled and saved', async () => {
  const page = await workshop('tables', phone)
  await page.getByRole('tab', { name: 'Many' }).click()
  await page.getByText('20000 rows').waitFor()
  // Capitals don't matter to the filter. The matches are row 199, rows 1990 to 1999 and rows 19900
  // to 19999: 1 + 10 + 100 = 111.
  await page.getByLabel('Filter Column 2', { exact: true }).fill('ROW 199')
  await page.getByText('111 of 20000 rows').waitFor()
  const firstCell = page.getByRole('row', { name: /^row/ }).first().getByRole('cell').first()
  const order = page.getByRole('button', { name: 'Column 1', exact: true })
  // Two clicks leave the column in descending order, so that 19999, the highest of the 111, comes
  // first.
  await order.click()
  await order.click()
  await expect.poll(() => firstCell.textContent()).toBe('row 19999 cell 0')
  // The order outlives the emptied filter: counted down by number from 19999, row 19990 is the
  // tenth and still in view for the mouse.
  await page.getByLabel('Filter Column 2', { exact: true }).fill('')
  await page.getByText('row 19990 cell 0').hover()
  // Row 5999 stands 14,000 rows below row 19999 and row 5000 stands 14,999 below. Landing among
  // them after 500,000 pixels means rows of about 33 to 36 pixels, and a scroll height that counts
  // rows not yet drawn.
  await page.mouse.wheel(0, 500_000)
  await page
    .getByText(/^row 5\d\d\d cell 0$/)
    .first()
    .waitFor()
})

test('what the filters leave goes into the file, as texts that run nowhere', async () => {
  const page = await workshop('tables')
  await page.getByLabel('Filter Name').fill('=1')
  await page.getByText('7 of 60 rows').waitFor()
  // The wait begins before the click, since a download that starts at once would otherwise be
  // missed.
  const saving = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Download Data' }).click()
  const file = await saving
  expect(file.suggestedFilename()).toBe('data.csv')
  const [titles, first] = (await readFile(await file.path(), 'utf8')).split('\r\n')
  // The file opens with a byte order mark, by which spreadsheet programs recognise UTF-8.
  expect(titles).toBe('\ufeffBook Id,Name,DOB,Class,Points,Comment,Subjects,Back,Aging')
  // The name =1+1 gets an apostrophe in front, so that a spreadsheet program shows it as text and
  // doesn't calculate it.
  expect(first).toContain("B6,'=1+1,2012-07-07,7-B,3,")
})

test('a row opens by keyboard, and the links in it by themselves', async () => {
  const page = await workshop('tables')
  await page.getByRole('row', { name: /^B1 / }).focus()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await page.getByRole('heading', { name: 'B2' }).waitFor()
  // Tab goes past the others.
  expect(await page.locator('tr[tabindex="0"]').count()).toBe(1)
})

test('rows pasted from a spreadsheet program are checked, taken back, kept and sent', async () => {
  const page = await workshop('sheet')
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  // Row n holds i = n - 1, and its formula points at column G of its own row: row 200 has 199 and
  // =G200*10. The name is quoted, with doubled quotes and a line break inside, which must not
  // begin a new row. The first row alone has the faulty “x”.
  const copied = Array.from(
    { length: 200 },
    (_, i) => `${i ? 'i' : 'x'}\t00${i}\t"Asha ""A""\nRao"\tfemale\t31/05/2014\t9:30\t${i}\t=G${i + 1}*10`,
  )
  await page.evaluate(text => navigator.clipboard.writeText(text), copied.join('\r\n'))

  const cell = page.getByRole('textbox', { name: /, row \d+$/ })
  await cell.focus()
  await page.keyboard.press('Control+v')
  await page.getByText('“x” is none of I, U, D').waitFor()
  await page.keyboard.press('Control+ArrowDown')
  // The jump ends at the last pasted row, whose code is 00 followed by 199.
  await expect.poll(() => cell.getAttribute('aria-label')).toBe('Check, 00199, row 200')
  await page.setViewportSize(phone)
  await page.getByRole('cell', { name: '00199' }).waitFor()

  // One undo takes back the whole paste and the jump with it: the label is that of row 1 again,
  // without a code. One redo brings all of it back.
  await page.keyboard.press('Control+z')
  await expect.poll(() => cell.getAttribute('aria-label')).toBe('Check, row 1')
  await page.keyboard.press('Control+y')
  // The data attributes count from 0, so 198 and 7 mean row 199 and its eighth column, the one
  // with the formula.
  await page.locator('[data-row="198"][data-column="7"]').click()
  await page.keyboard.type('=G199*20\n')
  await page.getByRole('button', { name: 'Update Application' }).click()
  // What is sent has been put into standard form: i became I, female became Female, 31/05/2014
  // became 2014-05-31 and 9:30 became 09:30. The pasted formula goes out as its text, while the
  // one typed above goes out as its result, 198 × 20 = 3960.
  await expect
    .poll(() => page.locator('output').textContent())
    .toContain('["I","00199","Asha \\"A\\"\\nRao","Female","2014-05-31","09:30",199,"=G200*10"]')
  expect(await page.locator('output').textContent()).toContain('"09:30",198,"3960"]')
  await page.getByText('Row 1: Check: “x” is none of I, U, D.', { exact: true }).waitFor()
  // Of the 200 rows one is still shown after the update, along with the message about row 1.
  expect(await page.getByRole('rowheader').count()).toBe(1)

  await page.reload()
  await page.getByRole('button', { name: 'Load Saved Data' }).click()
  // 000 is the code of row 1, where i is 0. The row that was not accepted can therefore be loaded
  // again after a reload.
  await page.getByRole('cell', { name: '000' }).waitFor()
})

test('a sheet is filled by keyboard alone, and left again', async () => {
  const page = await workshop('sheet')
  await page.getByRole('textbox', { name: 'Check, row 1' }).focus()
  // The fifth text has the form of a date, but February has no 31st; the message shows that the
  // calendar is consulted too.
  for (const typed of ['u', '1001', 'Asha', 'f', '31/02/2014']) {
    await page.keyboard.type(typed)
    await page.keyboard.press('Tab')
  }
  await page.getByText('“31/02/2014” is not a date like 2026-05-31').waitFor()
  await page.keyboard.press('Shift+F10')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await page.getByRole('row', { name: /^2/ }).waitFor()
  // Whoever skips the Enter hears what became of the text.
  await page.keyboard.type('17')
  await page.keyboard.press('Escape')
  await page.getByText('“17” was not entered').waitFor()
  await page.keyboard.type('Last')
  // The notice about 17 has to go once typing starts anew, or it would seem to speak of “Last”.
  await page.getByText('was not entered').waitFor({ state: 'detached' })
  // The keys are taken from the page's own hint and pressed in the order it names them, so the
  // hint itself is tested: it must enter the text and lead out of the table to the button after
  // it.
  for (const key of (await page.getByText('leaves the table').textContent())!.match(/Enter|Escape|Tab/g)!)
    await page.keyboard.press(key)
  await page.getByRole('cell', { name: 'Last', exact: true }).waitFor()
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent?.trim())).toBe('Add row')
})

test('where the page has no clipboard, the menu of a sheet copies all the same, and names the keys that paste', async () => {
  const page = await workshop('sheet')
  // Stands for a browser that offers the page no clipboard object, as happens on pages without a
  // secure connection.
  await page.evaluate(() => Object.defineProperty(navigator, 'clipboard', { value: undefined }))
  await page.getByRole('textbox', { name: 'Check, row 1' }).focus()
  await page.keyboard.type('u')
  await page.keyboard.press('Enter')
  const choose = async (entry: string) => {
    await page.keyboard.press('Shift+F10')
    await page.getByRole('menuitem', { name: entry }).click()
  }
  await choose('Copy')
  await choose('Paste')
  // The menu can't read a clipboard here and names the keys instead. Ctrl+V then works, because
  // the browser hands the text over with its paste event.
  await page.getByText('Press Ctrl+V to paste').waitFor()
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Control+v')
  await expect.poll(() => page.getByRole('cell', { name: 'U', exact: true }).count()).toBe(2)
})

test('charts of both forms are drawn, follow their data, and can be read as words', async () => {
  const page = await workshop('charts', phone)
  // An untouched canvas consists of zeros, so a single other value among its pixels proves that
  // something was drawn.
  const inked = (id: string) =>
    page.evaluate(name => {
      const canvas = document.getElementById(name)!.querySelector('canvas')!
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      return data.some(part => part)
    }, id)
  for (const chart of ['Bars', 'Class marks']) {
    // The id is matched as an attribute because “Class marks” contains a space, which a selector
    // with # can't express.
    await page.locator(`[id="${chart}"]:not(.skeleton)`).waitFor()
    await expect.poll(() => inked(chart)).toBe(true)
  }
  const bars = page.locator('#Bars')
  // Row 0 is the head, so index 1 is the first entry; the text joins the cells Jan and 35.
  expect(await bars.locator('tr').nth(1).textContent()).toBe('Jan35')
  await page.getByRole('button', { name: 'Other data' }).click()
  await expect.poll(() => bars.locator('tr').nth(5).textContent()).toBe('May115')
  await page.getByText('No Data available').waitFor()
})

test('two reports share a page, and a table too wide for it scrolls under its head', async () => {
  const page = await workshop('reports', desk)
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const fillPeriod = async () => {
    await page.getByLabel('Date From').fill('2026-03-01')
    await page.getByLabel('Date To').fill('2026-03-31')
  }
  await press('Run Report')
  await fillPeriod()
  await press('Get Report')
  await page.getByText('Select a type option').waitFor()
  await page.getByRole('radio', { name: 'Staff' }).check()
  await press('Get Report')
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await press('Period')
  await press('OK')
  await page.getByText('You need to select a date :)').waitFor()
  await fillPeriod()
  await press('OK')
  await page.getByRole('heading', { name: 'Summary of 2026-03-01 to 2026-03-31' }).waitFor()

  // Going to the last cell scrolls the table both down and sideways. The head of the last day must
  // still have a place within the window, and the document itself must not have grown wider than
  // the desk.
  await page.getByRole('row', { name: 'Staff 40' }).getByRole('cell').last().scrollIntoViewIfNeeded()
  const head = (await page.getByRole('columnheader', { name: '2026-03-31' }).boundingBox())!
  expect(head.y).toBeGreaterThan(0)
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(desk.width)
})
