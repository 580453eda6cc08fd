import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { button, press, sees } from './hands.ts'
import { desk, journey } from './school.ts'
import { hastyKeys } from './sweep/hasty.ts'

const { school, visit } = journey()

const fifth = `GRN-${sampleYear().year}-5-A`

const focused = (page: Page) =>
  page.evaluate(() => {
    const { labels, ariaLabel, textContent } = document.activeElement as HTMLInputElement
    return (labels?.[0]?.textContent || ariaLabel || textContent)?.trim()
  })

test('Enter in a line goes on, and sends only what is complete', async () => {
  const teacher = await visit('teacher', desk, `/createmsgclsFrmHome?class=${fifth}`)
  await teacher.getByLabel('Message for').selectOption('Class')
  const subject = teacher.getByLabel('Subject')
  await subject.fill('Trip on Friday is')
  await teacher.getByRole('textbox', { name: 'Message' }).waitFor()
  await subject.press('Enter')
  expect(await focused(teacher)).toBe('Message')
  await press(teacher, 'Send')
  await sees(teacher, 'You need to write something')
})

test('keys choose whom they name, and drop nobody', async () => {
  const page = await visit('teacher', desk, `/createmsgclsFrmHome?class=${fifth}`)
  await page.getByLabel('Message for').selectOption('Student')
  const students = page.getByRole('combobox', { name: 'Student' })
  const chosen = page.getByRole('button', { name: /^Remove / })
  for (const typed of ['3', '7', '7', '12']) {
    await students.focus()
    await page.keyboard.type(typed)
    await page.keyboard.press('Enter')
    await page
      .getByRole('status')
      .filter({ hasText: `Roll No:${typed}) added` })
      .waitFor()
  }
  expect(await chosen.count()).toBe(3)

  // A slip, and Backspace held until it is gone.
  await page.keyboard.type('Isx')
  for (let i = 0; i < 9; i++) await page.keyboard.down('Backspace')
  await page.keyboard.up('Backspace')
  expect([await students.inputValue(), await chosen.count()]).toEqual(['', 3])

  // A name in part is neither dropped nor sent without.
  await page.keyboard.type('Isha')
  await page.getByLabel('Subject').fill('Chess')
  await page.getByText('isn’t chosen yet').waitFor()
  await page.getByRole('textbox', { name: 'Message' }).fill('On Monday')
  await press(page, 'Send')
  expect(await focused(page)).toBe('Student Name/s')
  await page.keyboard.press('Enter')
  expect(await chosen.count()).toBe(4)
  await page.keyboard.press('Backspace')
  await page.getByRole('status').filter({ hasText: 'removed' }).waitFor()
  expect(await chosen.count()).toBe(3)
})

test('a question before harm names whom it is about, and takes no key of before', async () => {
  const page = await visit('parent', desk, '/pickShow?student=GRN-S1001')
  const person = page.getByRole('article').first()
  const name = (await person.getAttribute('aria-label'))!
  await button(person, 'Delete').focus()
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  const question = page.getByRole('dialog', { name: 'Are you sure?' })
  await question.getByText(name).waitFor()
  expect(await focused(page)).toBe('Cancel')
  await page.waitForTimeout(500)
  await page.keyboard.press('Enter')
  await question.waitFor({ state: 'detached' })
  expect(await page.getByRole('article', { name }).count()).toBe(1)
})

test('who is sad is asked about help before the check-in closes, and can say it anew', async () => {
  const page = await visit('student')
  await press(page, 'Help')
  const moods = page.locator('.side-panel').getByRole('radio')
  await moods.nth(3).focus()
  await page.keyboard.press('Space')
  await page.keyboard.press('Enter')
  expect(await focused(page)).toBe('Yes')
  await press(page, 'Submit')
  await sees(page, /You haven’t said whether .+ wants help/)
  await press(page, 'Yes, that is all')
  await sees(page, 'Noted.')
  await page.reload()
  await press(page, 'User')
  await page.getByRole('button', { name: 'Correct Check-in' }).click()
  await moods.first().waitFor()
  // Whoever holds the phone next doesn't read what was confided.
  expect(await moods.and(page.locator(':checked')).count()).toBe(0)
})

const fromAudience = (page: Page) => page.getByLabel('Message for').selectOption('Class')
const by = (name: string | RegExp) => (page: Page) => page.getByRole('button', { name }).first().click()

test.each<[person: string, path: string, open?: (page: Page) => Promise<unknown>]>([
  ['teacher', `/createmsgclsFrmHome?class=${fifth}`, fromAudience],
  ['teacher', `/classAward?class=${fifth}`, by(/^Add/)],
  ['teacher', `/pickupcls?class=${fifth}`, by(/^Pick/)],
  ['parent', '/pickShow?student=GRN-S1001', by('Add new')],
  ['parent', '/stdDiary?student=GRN-S1001', by(/^(Enter|Edit) Parent Entry/)],
  ['principal', '/schoolDept', by(/^Add/)],
  ['parent', '/AdmissionStage1'],
  ['parent', '/change-password'],
])('Enter in any line or choice sends no form of the %s at %s that has more to fill in', async (person, path, open) => {
  const page = await visit(person, desk, path)
  await open?.(page)
  const { count, early } = await hastyKeys(page)
  expect(count).toBeGreaterThan(1)
  expect(early).toEqual([])
})

test('the page takes the keys once nothing lies over it', async () => {
  const teacher = await visit('teacher')
  const page = await teacher.context().newPage()
  await page.goto(`${school.address}/msglist/Clear`)
  const reminder = page.getByRole('dialog', { name: 'Please Note!' })
  await reminder.waitFor()
  await page.keyboard.press('Escape')
  await reminder.waitFor({ state: 'detached' })
  await page.keyboard.press('PageDown')
  await expect.poll(() => page.locator('.region-right').evaluate(region => region.scrollTop)).toBeGreaterThan(100)
})
