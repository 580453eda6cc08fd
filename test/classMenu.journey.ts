/*
 * Opens the class menu by key and by click, and checks that it closes, gives the focus back and
 * leads to another page.
 */
import { expect, test } from 'vitest'
import { journey, phone } from './school.ts'

const { workshop } = journey()

test('the menu of the class opens over its page, with the finger and with the keyboard', async () => {
  const page = await workshop('classMenu', phone)
  const button = page.getByRole('button', { name: 'Class Menu' })
  const menu = page.getByRole('navigation', { name: 'Class Menu' })
  await button.press('Enter')
  await menu.getByRole('link', { name: /^5 A - \d{4} Menu$/ }).press('Escape')
  await menu.waitFor({ state: 'hidden' })
  // Escape was pressed on a link inside the menu, so the focus has to be returned to the button.
  expect(await button.evaluate(element => element === document.activeElement)).toBe(true)

  await button.click()
  await menu.getByRole('link', { name: 'Timetable - other' }).click()
  await page.waitForURL('**/timetablemgmt*')
})
