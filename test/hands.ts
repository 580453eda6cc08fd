import type { Locator, Page } from 'playwright-core'

/** What people do on a page, and what they look for. Of several alike the last counts: a dialog comes after its page. */

type Within = Page | Locator
type Name = string | RegExp

/** By its name, or by its words alone where it adds whose it is. */
export function button(within: Within, name: Name) {
  const named = within.getByRole('button', { name, exact: true })
  return typeof name === 'string' ? named.or(within.locator(`button:text-is(${JSON.stringify(name)}):visible`)) : named
}
export const card = (page: Page, name: string) => page.getByRole('article', { name, exact: true })
export const panel = (page: Page) => page.locator('.side-panel.in-view')

/** The link to a page, whatever that is to be about. */
export const way = (within: Within, path: string) => within.locator(`a:is([href="${path}"], [href^="${path}?"])`)

let presses = 0
/** A hand moves: what has just come under a mouse that rests is not pressed with it. */
export const press = (within: Within, name: Name) =>
  button(within, name)
    .last()
    .click({ position: { x: 12 + 8 * (++presses % 2), y: 12 } })
/** Sends the rows of a sheet, and stores what it then shows of them. */
export async function updateApplication(page: Page) {
  await press(page, 'Update Application')
  await press(page.getByRole('dialog'), 'Store')
}
/** Approvers read first: what has only just come into its place takes no press. */
export async function approve(message: Locator, as: string) {
  await message.waitFor()
  await message.page().waitForTimeout(1000)
  await press(message, `Approve as ${as} Approver`)
}
export const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).last().click()

export const write = (within: Within, name: string, text: string) =>
  within.getByRole('textbox', { name, exact: true }).fill(text)

/** By the labels of the fields. */
export async function fill(within: Within, entries: Record<string, string>) {
  for (const [label, value] of Object.entries(entries)) await within.getByLabel(label).first().fill(value)
}

/** From a list that is searched by typing. */
export async function choose(within: Within, label: Name, typed: string) {
  const field = within.getByRole('combobox', { name: label })
  // A click waits for the dialog that still covers the field.
  await field.click()
  await field.fill(typed)
  await within.getByRole('option', { name: typed }).first().click()
}

export const sees = (within: Within, text: Name) => within.getByText(text).first().waitFor()

/** On the page for it, with a password that the school has given: the person chooses another, and is at home. */
export async function signInFirst(page: Page, username: string, given: string) {
  await page.getByLabel('Username or email').fill(username)
  await page.getByLabel('Password', { exact: true }).fill(given)
  await press(page, 'Sign In')
  await page.getByLabel('Current Password').fill(given)
  for (const name of ['New Password', 'New Password (again)'])
    await page.getByLabel(name, { exact: true }).fill(`my own, not ${given}`)
  await press(page, 'Set New Password')
  await page.locator('[data-screen=schlHome]').waitFor()
}

/** Waits for the dialog that tells an outcome, and closes it. */
export const read = (page: Page, outcome: string) => press(page.getByRole('dialog').filter({ hasText: outcome }), 'OK')

/** Waits for a toast, and closes it so that the next one of the same words is a new one. */
export const told = (page: Page, text: string) =>
  page.locator('.toast-area > div > div', { hasText: text }).locator('button').dispatchEvent('click')
