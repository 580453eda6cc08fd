/*
 * Looks at the public pages of several schools as somebody who isn't signed in: pictures, the way
 * in and out, the start page for each kind of school, and the courses. Addresses are checked as
 * well as texts, because a school's code decides where a visitor lands. The last test changes a
 * course through a client while the visitor's page stays open.
 */
import { expect, test } from 'vitest'
import { addDays, type Day, dateOf, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { journey, phone } from './school.ts'

const { visit, school } = journey()

test('a visitor looks at the pictures of a school, signs in, signs out and is back', async () => {
  // The code is given in small letters; after signing out, the address has it in capitals.
  const page = await visit(undefined, phone, '/a/grn')
  await page.getByRole('button', { name: /^Arts/ }).click()
  await page.getByRole('region', { name: 'Arts in pictures' }).getByRole('button', { name: 'Annual day' }).click()
  const large = page.getByRole('dialog')
  await large.getByText('Annual day – The choir opens the evening').waitFor()
  // Until it is fully open, it doesn't close.
  await expect.poll(() => page.keyboard.press('Escape').then(() => large.count())).toBe(0)

  await page.getByRole('link', { name: 'Login' }).click()
  await page.getByLabel('Username or email').fill('parent')
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.locator('[data-screen=schlHome]').waitFor()
  await page.getByRole('button', { name: 'Quick Menu' }).click()
  await page.getByRole('button', { name: 'Logout' }).click()
  await page.waitForURL('**/a/GRN')
  await page.getByRole('heading', { name: 'Green Valley' }).first().waitFor()
})

test.each([
  ['MINI', '/b/MINI', 'Little Steps'],
  ['OWN', '/d/OWN', 'Programs and Courses Offered'],
  ['SHUT', '/blocked', 'Access to Application has been blocked'],
])('a visitor of %s starts at %s', async (code, path, text) => {
  // The code is sent in small letters here too, while the address that is waited for has capitals.
  const page = await visit(undefined, phone, `/?s=${code.toLowerCase()}`)
  await page.waitForURL(`**${path}*`)
  await page.getByText(text).filter({ visible: true }).first().waitFor()
})

test('whoever comes from one school to another sees only what that one says', async () => {
  const page = await visit(undefined, phone, '/a/GRN')
  const admissions = page.getByRole('link', { name: 'Admissions open' })
  await admissions.waitFor()
  // Follows a link inside the running page. `goto` would load everything anew, and nothing of the
  // first school could be left over.
  await page.evaluate(() => {
    const link = Object.assign(document.createElement('a'), { href: '/b/MINI' })
    document.body.append(link)
    link.click()
  })
  await page.getByRole('button', { name: 'News' }).click()
  const news = page.getByRole('dialog', { name: 'School News' })
  await news.getByText('We have planted a mango tree').waitFor()
  // Exactly one item, so the news of the school visited before isn't mixed in.
  expect(await news.getByRole('listitem').count()).toBe(1)
  expect(await admissions.count()).toBe(0)
})

test('a course is announced until its last day', async () => {
  const page = await visit(undefined, phone, '/d/GRN')
  const club = page.getByRole('listitem').filter({ hasText: 'Chess Club' })
  await club.waitFor()
  const admin = await connectTo(school, 'principal')
  await admin.subscribe('course', 'GRN')
  const { _id } = [...admin.documents.values()].find(each => each.classDescription === 'Chess Club')!
  const end = (day: Day) => admin.write('classyear', { update: _id, change: { set: { validEnDt: dateOf(day) } } })
  // With yesterday as its last day the course goes from the open page; with today it returns, so
  // the last day itself still counts.
  await end(addDays(today(), -1))
  await club.waitFor({ state: 'detached' })
  await end(today())
  await club.waitFor()
  admin.close()
})
