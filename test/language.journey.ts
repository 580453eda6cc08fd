import { expect, test } from 'vitest'
import { journey, phone } from './school.ts'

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
