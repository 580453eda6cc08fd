/*
 * Checks how pages take presses and keys that come twice, are held down, or arrive where another
 * control stands by now. Raw mouse events at remembered coordinates are used for this, because a
 * locator's click would look for its control anew. The tests share one school and their order
 * counts: the second one expects the “First Half” sheet that the first has submitted.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { button, panel, press, sees } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { visit } = journey()

const fifth = `/clsHome/GRN-${sampleYear().year}-5-A`

/** Presses twice where a button stands, the second time once something else stands there. */
async function pressTwice(page: Page, name: string, then: string) {
  // Measured before the click, since the button may be gone afterwards. The centre is pressed: a
  // box at x 20 with width 100 is hit at 70.
  const { x, y, width, height } = (await button(page, name).last().boundingBox())!
  await page.mouse.click(x + width / 2, y + height / 2)
  await button(page, then).last().waitFor()
  // The mouse hasn't moved since the first click. The count of 2 makes the browser report the
  // second press of a double click, which a plain `click` would not.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
}

test('the second press of a double tap does nothing new, and a held key answers no question', async () => {
  const teacher = await visit('teacher', phone, fifth)
  await teacher.getByRole('link', { name: 'Take Attendance' }).click()
  await press(teacher, 'Take Attendance')
  await teacher.getByLabel('Subject').selectOption('First Half')
  await pressTwice(teacher, 'Record Attendance', 'Submit')
  // Gives a sheet submitted by mistake the time to disappear; only then does the button's presence
  // prove anything.
  await teacher.waitForTimeout(500)
  await button(teacher, 'Submit').waitFor()
  // A press of its own does what it says.
  await press(teacher, 'Submit')
  await sees(teacher, 'Success')

  const principal = await visit('principal', desk, '/schoolDept')
  await principal
    .getByRole('button', { name: /^Delete/ })
    .first()
    .focus()
  // Playwright sends a second `down` without an `up` between as a repeat, like a key that is held.
  // The first opens the question; neither the repeat nor the release may answer it.
  await principal.keyboard.down('Enter')
  await button(principal, 'Yes, delete it!').waitFor()
  await principal.keyboard.down('Enter')
  await principal.keyboard.up('Enter')
  expect(await button(principal, 'Yes, delete it!').isVisible()).toBe(true)
})

test('whoever presses “Record Attendance” again submits no sheet unseen, and goes on in it by keyboard', async () => {
  const teacher = await visit('teacher', phone, `/clsAbsence?class=GRN-${sampleYear().year}-5-A`)
  await press(teacher, 'Take Attendance')
  await teacher.getByLabel('Subject').selectOption('Second Half')
  // The place is kept because another control may stand there at the next press.
  const { x, y, width, height } = (await button(teacher, 'Record Attendance').boundingBox())!
  const again = () => teacher.mouse.click(x + width / 2, y + height / 2)
  await again()
  await button(teacher, 'Submit').waitFor()
  // After this pause the press is a single click of its own and can't be passed over as half of a
  // double tap.
  await teacher.waitForTimeout(600)
  await again()
  // The test before has recorded this one, which is said first.
  await teacher.getByLabel('Subject').selectOption('First Half')
  await button(teacher, 'Record Attendance').press('Enter')
  // The warning must have the focus, so that Enter from the keyboard goes on from there.
  await teacher.locator('[role=alert]:focus', { hasText: 'will be overwritten' }).waitFor()
  await teacher.keyboard.press('Enter')
  await press(teacher, 'Close')
  await teacher.getByRole('cell', { name: 'First Half' }).waitFor()
  // The cell of “First Half” is awaited first, so the table is drawn. A “Second Half” in it would
  // mean that the press at the old place had submitted the sheet.
  expect(await teacher.getByRole('cell', { name: 'Second Half' }).count()).toBe(0)
})

test('over a dialog a notice can be heard and closed, and goes with the next try', async () => {
  const page = await visit('principal', desk, '/schoolDept')
  await page.getByRole('button', { name: /^Add/ }).first().click()
  const dialog = page.getByRole('dialog')
  expect(await page.evaluate(() => document.activeElement?.tagName)).toBe('INPUT')
  await press(dialog, 'Insert')
  await dialog.getByRole('alert').getByRole('button', { name: 'Dismiss' }).click()
  expect(await dialog.getByRole('alert').count()).toBe(0)

  await press(dialog, 'Insert')
  await dialog.getByRole('alert').waitFor()
  // `all()` takes the fields that are there at this moment. The dialog is open already, so none is
  // missed.
  for (const field of await dialog.getByRole('textbox').all()) await field.fill('Archery')
  await press(dialog, 'Insert')
  await sees(page, 'Updated.')
  // The alert of the failed try must have gone, and the message of success may not be an alert
  // either.
  expect(await page.getByRole('alert').count()).toBe(0)
})

test('a choice closes its list, and Escape closes only what lies on top', async () => {
  const page = await visit('principal', desk, '/usersmgmt')
  await button(page.getByRole('article').filter({ hasText: 'Parent of' }).first(), 'Select').click()
  const children = panel(page).getByRole('combobox', { name: 'Children' })
  await children.click()
  await panel(page).getByRole('option').nth(3).click()
  await panel(page).getByRole('listbox').waitFor({ state: 'detached' })
  await children.click()
  await children.press('Escape')
  await panel(page).getByRole('listbox').waitFor({ state: 'detached' })
  // The first Escape has closed the list alone; the panel goes with the second.
  expect(await panel(page).count()).toBe(1)
  await children.press('Escape')
  await panel(page).waitFor({ state: 'detached' })
})

test('a key that follows a press without a click works at once', async () => {
  const page = await visit('parent', phone)
  const link = page.getByRole('link', { name: /Calendar/ }).first()
  // A right click presses the mouse without a `click` event following, so the page may still hold
  // that press as unfinished.
  await link.click({ button: 'right' })
  // By now another control stands where the press was.
  await page
    .getByRole('link', { name: /Attendance/ })
    .first()
    .evaluate(other => other.scrollIntoView({ block: 'end' }))
  // Enter on a link makes a click without a mouse press of its own. It must not be taken for the
  // rest of the earlier press and dropped.
  await link.press('Enter')
  await page.waitForURL('**/futureevents')
})
