import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { press } from './hands.ts'
import { journey, open, phone } from './school.ts'

const { visit } = journey()

test('the home follows the chosen language, until the page is loaded anew', async () => {
  const page = await visit('parent', phone, '/setlang')
  await page.getByLabel('Japanese').check()
  await page.getByRole('button', { name: 'Set Choosen Language' }).click()
  await page.getByText('Your are now set for - jp').waitFor()
  await page.getByRole('navigation', { name: 'Shortcuts' }).getByRole('link', { name: 'Home' }).click()
  const home = page.locator('[data-screen=schlHome]')
  await home.getByText('カレンダー').first().waitFor()
  expect(await page.locator('html').getAttribute('lang')).toBe('ja')
  await page.reload()
  await home.getByText('Calendar').first().waitFor()
})

test('what was entered in another language is there when the page is loaded anew in English', async () => {
  const page = await visit('teacher', phone, '/setlang')
  await page.getByLabel('Hindi').check()
  await press(page, 'Set Choosen Language')
  await page.getByText('Your are now set for - hn').waitFor()
  await open(page, `/clsAbsence?class=GRN-${sampleYear().year}-5-A`)
  await page.getByRole('button', { name: 'उपस्थिति लें' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'उपस्थिति दर्ज करें' }).click()
  const present = page.getByRole('checkbox', { name: /Ishaan Krishnan/ }).first()
  await present.uncheck()
  // What is typed goes to the device every two seconds.
  await page.waitForTimeout(3000)
  await page.reload()
  await page.getByRole('dialog', { name: 'Enter Attendance' }).waitFor()
  expect(await present.isChecked()).toBe(false)
})
