/*
 * Drives a browser through three forms and checks what they keep, refuse and send. The first two
 * run in a workshop page that shows the sent data as JSON in its output element, so their
 * assertions can look at the exact record. The last opens one teacher's profile in two pages and
 * lets their changes meet.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { desk, journey, phone } from './school.ts'

const { visit, workshop } = journey()

/**
 * This waits for the output element but not for new content in it, so callers first wait for the
 * message that follows a successful sending.
 */
const sent = async (page: Page) => JSON.parse((await page.locator('output').textContent())!)

test('a form is filled with the keyboard alone, and loses nothing when it fails', async () => {
  const page = await workshop('form', phone)
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  const type = (text: string) => page.keyboard.type(text)
  // Gives the text of the first label of whatever has the focus, or undefined where that has none.
  // A marker in the label counts too, hence 'Title *' below.
  const focused = () => page.evaluate(() => (document.activeElement as HTMLInputElement).labels?.[0]?.textContent)

  const title = page.getByLabel('Title')
  await title.focus()
  // Enter in a one-line field has to move on to the next field and not send the form.
  await press('Enter')
  expect(await focused()).toBe('About the trip')
  const add = page.getByRole('button', { name: 'Add trip' })
  await add.press('Enter')
  await page.getByText(/No trip: Title, .+ and .+ are missing/).waitFor()
  expect(await focused()).toBe('Title *')
  expect(await page.locator('.problem').allTextContents()).toEqual(Array(3).fill('This is missing'))

  await type('Mars')
  // The second Tab passes over 'About the trip'. The words are refused as a number once the field
  // is left, and the digits then go into the date: 07142026 is sent as 2026-07-14.
  await press('Tab', 'Tab')
  await type('a dozen')
  await press('Tab')
  await page.getByText('This is not a number').waitFor()
  await type('07142026')
  await page.getByLabel('Seats').fill('12')
  await page.getByLabel('Open for sign-up').focus()
  await press('Space')
  await page.getByRole('radio', { name: 'No' }).focus()
  await press('ArrowUp')
  await page.getByLabel('Which bus').focus()
  await type('Route 2')

  await page.getByLabel('Guide').focus()
  // It fits several of them.
  await type('a')
  await press('Tab')
  await page.getByText('“a” isn’t chosen yet').waitFor()
  // Tabbing back into a text input selects its content, so 'asha' replaces the 'a' and is not
  // added to it.
  await press('Shift+Tab')
  await type('asha')
  await page.getByRole('option', { name: /Asha/ }).waitFor()
  // Leaving the field with a matching option on show takes that option, which is sent as E104.
  await press('Tab')
  await type('child 499')
  await page.getByRole('option', { name: 'Child 4990' }).waitFor()
  await press('ArrowDown', 'Enter')
  // Fits no student, and is sent as typed beside the chosen S4990.
  await type('A cousin')
  await press('Tab')

  await page.getByRole('radio', { name: '4 of 5 stars' }).focus()
  await press('Space')
  await page.getByRole('button', { name: 'Add to What to bring' }).focus()
  await press('Enter')
  await type('Water')
  await press('Enter')
  await type('A hat')
  // The focus must travel with the moved row, so the button that was 'Move 2 up' is then 'Move 1
  // up'.
  await page.getByRole('button', { name: 'Move 2 up' }).focus()
  await press('Enter')
  expect(await page.evaluate(() => document.activeElement?.getAttribute('aria-label'))).toBe('Move 1 up')

  await add.focus()
  // Enter twice in a row must not plan two trips: the list compared below has one entry.
  await press('Enter', 'Enter')
  await page.getByText('No trip: Mars is too far.').waitFor()
  // Only the title is typed again, so the record below also proves that the refusal lost no other
  // field.
  await title.fill('Moon')
  await add.focus()
  await press('Enter', 'Enter')
  await page.getByText('The trip is planned.').waitFor()
  expect(await sent(page)).toEqual([
    {
      title: 'Moon',
      seats: 12,
      on: '2026-07-14T00:00:00.000Z',
      active: true,
      byBus: true,
      bus: 'Route 2',
      who: ['Students', 'Parents', 'Teachers'],
      guide: 'E104',
      children: ['S4990', 'A cousin'],
      last: 4,
      bring: ['A hat', 'Water'],
      school: 'GRN',
    },
  ])
  expect(await title.inputValue()).toBe('')
})

test('a class keeps the students whom nobody touched, and gets new ones whole', async () => {
  const page = await workshop('form')
  await page.getByRole('tab', { name: 'Stored' }).click()
  const students = page.getByRole('group', { name: 'Class Student List' })
  await students.waitFor()
  const before = await students.getByRole('listitem').count()
  await students.getByRole('button', { expanded: false }).first().click()
  await students.getByRole('button', { name: 'Remove 1' }).click()
  await students.getByRole('button', { name: 'Add to' }).click()
  await page.getByLabel('Student ID').fill('Kabir Anand')
  await page.getByRole('option', { name: /Kabir Anand/ }).click()
  await page.getByRole('button', { name: 'Submit' }).click()
  await page.getByText('Update done').waitFor()
  const [{ set, ...others }] = await sent(page)
  expect([Object.keys(set), others]).toEqual([['studentList'], {}])
  // One student was removed and one added, so the length is as before.
  expect(set.studentList).toHaveLength(before)
  expect(set.studentList.at(-1)).toMatchObject({ _id: 'GRN-S1004', studentID: 'S1004', studentName: 'Kabir Anand' })
})

test('people change their own name, and what they type outlasts what arrives', async () => {
  const [here, there] = [await visit('teacher', desk, '/userprofile'), await visit('teacher', desk, '/userprofile')]
  const nameIn = (page: Page) => page.getByLabel('Full Name')
  await nameIn(here).fill('Asha S.')
  await nameIn(there).fill('Asha Devi')
  await there.getByRole('button', { name: 'Update' }).click()
  await here.getByRole('heading', { name: 'Asha Devi' }).waitFor()
  // The new name has reached the heading, while the unsaved text in the field stays.
  expect(await nameIn(here).inputValue()).toBe('Asha S.')
  await here.getByRole('button', { name: 'Update' }).click()
  await here.getByText('has been changed by somebody else: “Asha Devi”').first().waitFor()
  expect(await nameIn(here).inputValue()).toBe('Asha S.')
  // The first Update was refused with the other name shown; pressing again after that replaces it.
  await here.getByRole('button', { name: 'Update' }).click()
  await there.getByRole('heading', { name: 'Asha S.' }).waitFor()
  expect(await nameIn(there).inputValue()).toBe('Asha S.')
})
