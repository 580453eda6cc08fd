/*
 * Walks through signing in, signing up, forgotten and forced passwords, and signing out in a real
 * browser page. Most steps end by waiting for a text, a page or a button, and this waiting is the
 * check: if it doesn't appear in time, the test fails.
 */
import { expect, test } from 'vitest'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

/** The link in the newest mail to this address. */
const mailedLink = (to: string) => school.sentTo(to)[0]!.body.match(/https?:\S+/)![0]

test('whoever forgot the password gets in by the mailed link, once', async () => {
  const page = await visit(undefined, phone, '/forgot-password')
  await page.getByLabel('Email').fill('teacher@orbilane.example')
  await page.getByRole('button', { name: 'Email Reset Link' }).click()
  await page.getByText('is on its way').waitFor()
  // Only the path and the query of the mailed link are kept, and joined to the address of the
  // school under test, so the host written in the mail doesn't matter.
  const { pathname, search } = new URL(mailedLink('teacher@orbilane.example'))

  // Run twice with the same link. The first run must sign the person in, the second must be told
  // that the link is used up.
  const set = async () => {
    await page.goto(school.address + pathname + search)
    // Labels match by part of their text, so without exact this would also find 'New Password
    // (again)', and Playwright refuses to fill when two fields match.
    await page.getByLabel('New Password', { exact: true }).fill('another one')
    await page.getByLabel('New Password (again)').fill('another one')
    await page.getByRole('button', { name: 'Set New Password' }).click()
  }
  await set()
  await page.getByRole('heading', { name: 'Welcome Asha Sundaram' }).waitFor()
  await set()
  await page.getByText('This link no longer works').waitFor()
})

test('a forced change comes before everything else, and a page asked for comes after the sign-in', async () => {
  // Opened without a sign-in, so the form comes up in place of the page asked for.
  const page = await visit(undefined, desk, '/mattend')
  await page.getByLabel('Username or email').fill('locked')
  // The wrong password comes first, to show that it is refused before the account's forced change
  // is even mentioned.
  await page.getByLabel('Password', { exact: true }).fill('wrong')
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.getByText('Login forbidden').waitFor()
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await page.getByRole('button', { name: 'Sign In' }).click()

  await page.getByText('asks you to choose a new password').waitFor()
  // Tries to get round the form by going to another page. The next step finds the field for the
  // current password there, so the change is still demanded.
  await page.goto(`${school.address}/clsHome`)
  await page.getByLabel('Current Password').fill('orbilane')
  await page.getByLabel('New Password', { exact: true }).fill('something new')
  await page.getByLabel('New Password (again)').fill('something new')
  await page.getByRole('button', { name: 'Set New Password' }).click()
  // Only after the new password is set does a screen of the application itself appear.
  await page.locator('[data-screen=schlHome]').waitFor()
})

test('a new account, its reload, and signing out in one tab for all', async () => {
  const page = await visit(undefined, phone, '/sign-up')
  await page.getByLabel('username(').fill('meera.k')
  await page.getByLabel('Password', { exact: true }).fill('my password')
  // Differs by one character, so the form must object and stay open.
  await page.getByLabel('Password (again)').fill('my password!')
  await page.getByRole('button', { name: 'Register Now' }).click()
  await page.getByText("Passwords don't match").waitFor()
  // Only the repetition is filled in again, so the first password and the username must have
  // outlasted the refusal.
  await page.getByLabel('Password (again)').fill('my password')
  await page.getByRole('button', { name: 'Register Now' }).click()
  await page.waitForURL('**/noprofile*')

  await page.reload()
  // A second tab in the same browser context shares its storage, so it is signed in without a form
  // and lands on the same page.
  const other = await page.context().newPage()
  await other.goto(school.address)
  await other.waitForURL('**/noprofile*')
  await page.getByRole('button', { name: 'Logout' }).click()
  await page.waitForURL('**/sign-in*')
  // Nothing is clicked in the second tab: it has to notice by itself that the first one signed
  // out.
  await other.waitForURL('**/sign-in*')
  // Signing out must leave nothing behind in the browser's local storage.
  expect(await other.evaluate(() => localStorage.length)).toBe(0)
})

// The password is accepted, but a notice takes the place of the application. Logging out and
// following the link must lead back to an empty form, so that nobody is stuck on the notice.
test('a blocked school’s people see why, and can leave', async () => {
  const page = await visit(undefined, phone, '/sign-in')
  await page.getByLabel('Username or email').fill('shut')
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.getByText('Access to Application has been blocked').waitFor()
  await page.getByRole('button', { name: 'Logout' }).click()
  await page.getByRole('link', { name: 'Login' }).click()
  await page.getByLabel('Username or email').waitFor()
})
