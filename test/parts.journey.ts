/*
 * Tries single parts of the interface in a browser: folders, slides, a moving text, a page made
 * for paper, and the place of buttons and toasts on a phone. The first three tests use pages from
 * `workshop`, the last one real reports opened through `visit`. Each test opens its own pages and
 * takes no state from another.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, press } from './hands.ts'
import { journey, phone } from './school.ts'

const { visit, workshop } = journey()

test('folders open within each other, and a leaf what it names, by keys alone', async () => {
  const page = await workshop('parts', phone)
  await page.getByText('Mathematics').press('Enter')
  await page.getByText('Fractions').press('Enter')
  await button(page, 'Thirds').press('Enter')
  expect(await page.getByLabel('Opened').textContent()).toBe('f2')
  // Closing the outer folder has to hide what is open two levels further in.
  await page.getByText('Mathematics').press('Enter')
  await button(page, 'Thirds').waitFor({ state: 'hidden' })
})

test('slides move on by hand, and what moves by itself can be stopped', async () => {
  const page = await workshop('parts', phone)
  const slides = page.getByRole('region', { name: 'School' })
  // Back from the first slide leads to the third, and on from there to the first again: the row is
  // a ring.
  await slides.getByRole('button', { name: 'Previous' }).click()
  await slides.getByRole('button', { name: 'Show 3', exact: true }).and(page.locator('[aria-current=true]')).waitFor()
  await slides.getByRole('button', { name: 'Next' }).click()
  await slides.getByRole('button', { name: 'Show 1', exact: true }).and(page.locator('[aria-current=true]')).waitFor()

  // Transitions are left out because they run briefly after any change; what remains is the text
  // that moves by itself.
  const moving = () =>
    page.evaluate(() => document.getAnimations().filter(each => !(each instanceof CSSTransition)).length)
  expect(await moving()).toBe(1)
  await page.getByRole('button', { name: 'Stop the text' }).click()
  expect(await moving()).toBe(0)
  await page.emulateMedia({ reducedMotion: 'reduce' })
  // Loaded with reduced motion, the text must stand still from the start and offer to be set
  // moving.
  await page.reload()
  await page.getByRole('button', { name: 'Let the text pass by' }).waitFor()
  expect(await moving()).toBe(0)
})

test('a page for paper knows what it is about until the person signs out', async () => {
  const page = await workshop('paper')
  // The wait begins before the click, or the new page could open unnoticed.
  const opening = page.context().waitForEvent('page')
  await page.getByRole('button', { name: 'Print' }).click()
  const paper = await opening
  await paper.getByText('Anna and Ben').waitFor()
  await paper.reload()
  await paper.getByText('Anna and Ben').waitFor()
  // Gathers what the tab keeps in its session storage and its history entry. The names must not be
  // in the tab that opened the paper, nor in the paper itself after the sign-out.
  const kept = (where: Page) => where.evaluate(() => JSON.stringify({ ...sessionStorage, ...history.state }))
  expect(await kept(page)).not.toContain('Anna')

  await page.getByRole('button', { name: 'Sign out' }).click()
  await paper.getByText('Anna and Ben').waitFor({ state: 'detached' })
  expect(await kept(paper)).not.toContain('Anna')
})

test('on a phone the button of a long report form is in view, and a toast stays off the page', async () => {
  const counsellor = await visit('counsellor', phone, '/gdfexcelRep')
  await press(counsellor, 'Run Report')
  // A trial click waits until the field could be clicked but doesn't press it, so the form has
  // settled before it is measured.
  await counsellor.getByLabel('Date From').click({ trial: true })
  const run = (await button(counsellor, 'Get Report').boundingBox())!
  expect(run.y + run.height).toBeLessThan(phone.height)

  const principal = await visit('principal', phone, '/repAdminMsgsRejection')
  await press(principal, 'Get Report')
  const toast = (await principal.getByRole('alert').boundingBox())!
  const page = (await principal.getByRole('main').boundingBox())!
  // The toast must begin at or below the lower edge of the main part.
  expect(toast.y).toBeGreaterThanOrEqual(page.y + page.height)
})
