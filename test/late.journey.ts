/*
 * Here pages lose something they need, such as code, styles, a photo or the whole connection, and
 * must say so, recover and keep what was typed. Faults are made in two ways: routes that spoil
 * chosen requests, and a context switched offline. The order of steps carries the meaning, since a
 * part of the page fetched before the fault goes on working while one first needed after it fails.
 * Several tests share a half-written message as the thing that must not be lost.
 */
import { setTimeout } from 'node:timers/promises'
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { button, panel, press, sees } from './hands.ts'
import { journey, open, phone } from './school.ts'

const { visit } = journey()

const code = '**/assets/**'
const text = (page: Page) => page.getByRole('textbox', { name: 'Message' })

/** The files of the open page's build are gone, until the page is loaded anew. */
async function newBuild(page: Page) {
  // The checks run from the narrowest exception on. A navigation passes, an asset gets a 404, what
  // isn't a fetch passes, and a remaining fetch gets an HTML page with status 200, whose script
  // has an address of its own.
  await page.route(
    () => true,
    async route => {
      // The routes go only after the navigation has been passed on, so the new page then gets its
      // own assets untouched.
      if (route.request().isNavigationRequest()) return route.continue().then(() => page.unrouteAll())
      if (route.request().url().includes('/assets/')) return route.fulfill({ status: 404, body: 'Not found' })
      if (route.request().resourceType() !== 'fetch') return route.continue()
      return route.fulfill({ contentType: 'text/html', body: '<script type="module" src="/assets/new.js"></script>' })
    },
  )
}

/**
 * Stops when the choice of recipients is on screen but before one is made. The tests can thus put
 * the fault before or after begin, whose choice brings the text field.
 */
async function writing() {
  const page = await visit('teacher', phone)
  await press(page, 'Write Message')
  await page.getByRole('button', { name: 'Class 5 A' }).first().click()
  await page.getByLabel('Message for').waitFor()
  return page
}

async function begin(page: Page) {
  await page.getByLabel('Message for').selectOption('Class')
  await page.getByLabel('Subject').fill('Museum')
}

test('after a new build a typed letter is sent as it is', async () => {
  const page = await writing()
  await begin(page)
  await text(page).fill('Bring a hat.')
  // The text field is already there and filled, so its code was fetched before the files went.
  // Only the sending meets the new build.
  await newBuild(page)
  await press(page, 'Send')
  await sees(page, 'Message has been posted')
})

test('a part that went with its build says so, and the new build comes with what was typed', async () => {
  const page = await writing()
  // The order is the reverse of the test above: the files go first, so making the choice in begin
  // asks for a part that can no longer be had.
  await newBuild(page)
  await begin(page)
  await sees(page, 'has been updated')
  await press(page, 'Load anew')
  await text(page).waitFor()
  expect(await page.getByLabel('Subject').inputValue()).toBe('Museum')
  // What was typed has to survive the reload, yet must not be carried in the history entry.
  expect(await page.evaluate(() => JSON.stringify(history.state))).not.toContain('Museum')
})

test('the next page brings the new build by itself, and the letter waits', async () => {
  const page = await writing()
  await begin(page)
  await text(page).fill('Bring a hat.')
  await newBuild(page)
  await open(page, '/setlang')
  await page.getByLabel('Japanese').waitFor()
  await page.goBack()
  await expect.poll(() => text(page).textContent()).toBe('Bring a hat.')
})

test('what a lost line held up comes when it is back: a field, a side panel, a page', async () => {
  const page = await writing()
  // Nothing is pressed after the line is back. Each caller waits for the thing that was held up,
  // so the page has to ask for it again by itself.
  const without = async (doing: () => Promise<unknown>) => {
    await page.context().setOffline(true)
    await doing()
    await sees(page, 'Please check the connection')
    await page.context().setOffline(false)
  }
  await without(() => begin(page))
  await text(page).waitFor()
  await without(async () => {
    await press(page, 'User')
    await page.getByRole('button', { name: 'Update User' }).click()
  })
  await panel(page).getByRole('textbox').first().waitFor()
  await without(() => open(page, '/setlang'))
  await page.getByLabel('Japanese').waitFor()
})

test('a browser that never asks twice for code is offered the page anew', async () => {
  const page = await writing()
  // Only requests for code fail here; the context stays online, so no return of the connection can
  // prompt another try. The route must be lifted before the page is loaded anew, or that load
  // would fail as well.
  await page.route(code, route => route.abort())
  await begin(page)
  await button(page, 'Load anew').first().waitFor()
  await page.unroute(code)
  await press(page, 'Load anew')
  await text(page).waitFor()
  expect(await page.getByLabel('Subject').inputValue()).toBe('Museum')
})

test('a photo that cannot open says why and opens at the next try; Back closes it and nothing else', async () => {
  const page = await visit('parent', phone)
  await open(page, '/a/GRN')
  const photo = page.locator('[data-screen=skl2] button.cursor-zoom-in').first()
  await photo.waitFor()
  await page.context().setOffline(true)
  await photo.click()
  await sees(page.getByRole('dialog'), 'Please check the connection')
  await page.context().setOffline(false)
  await press(page, 'Try again')
  await page.locator('.pswp--ui-visible').waitFor()
  await page.goBack()
  await page.locator('.pswp').waitFor({ state: 'detached' })
  expect(page.url()).toContain('/a/GRN')

  // Pressed twice, it opens once. It isn't in the way of the next step while it still closes.
  await photo.evaluate((button: HTMLElement) => [button, button].map(each => each.click()))
  const opened = page.locator('.pswp--ui-visible')
  await opened.waitFor()
  // Escape is pressed again at each try until no open photo is counted. The Back that follows must
  // reach the home: if the closed photo had left an entry in the history, it would stay on the
  // school's page.
  await expect.poll(() => page.keyboard.press('Escape').then(() => opened.count())).toBe(0)
  await page.goBack()
  await page.locator('[data-screen=schlHome]').waitFor()
})

test('reading without a connection raises no error, and Logout leads to the sign-in', async () => {
  const page = await visit('parent2', phone)
  await open(page, '/msglist/Clear')
  await page.getByRole('article').first().waitFor()
  await page.context().setOffline(true)
  for (const message of await page.getByRole('article').all()) {
    if (!(await message.getByText('New', { exact: true }).count())) continue
    // Scrolling a new message into view stands for reading it. The second's wait gives an error
    // time to show before the toast area is checked.
    await message.scrollIntoViewIfNeeded()
    await page.waitForTimeout(1000)
    expect(await page.locator('.toast-area').textContent()).toBe('')
  }
  await press(page, 'Menu')
  await press(page.getByRole('dialog'), 'Logout')
  await page.getByLabel('Username or email').waitFor()
  expect(await page.locator('.toast-area').textContent()).toBe('')
})

// Each row gives the words for the title, the notice expected and how a script request is
// answered. The state of the line is handed over as a function, so it is read when a request
// comes: the first row aborts until it is back. The second ignores it and passes each request on
// after 12 seconds.
test.each<[string, string, (route: Route, isBack: () => boolean) => Promise<void>]>([
  ['breaks', 'The connection broke', (route, isBack) => (isBack() ? route.continue() : route.abort())],
  ['is very slow', 'This takes long', route => setTimeout(12_000).then(() => route.continue())],
])('a first visit whose line %s says so, and the page comes by itself', async (_, said, answer) => {
  const page = await visit(undefined, phone, '/sign-in')
  let isBack = false
  await page.route('**/assets/*.js', route => answer(route, () => isBack))
  // Returning at the commit matters, because waiting for the full load would mean waiting for the
  // very scripts that are held up, and the notice could come and go unseen.
  await page.reload({ waitUntil: 'commit' })
  const notice = page.getByText(said)
  await notice.waitFor()
  isBack = true
  await page.getByLabel('Username or email').waitFor()
  expect(await notice.count()).toBe(0)
})

test('a page whose style was lost gets it later', async () => {
  const page = await visit(undefined, phone, '/sign-in')
  let isLost = true
  await page.route('**/assets/*.css', route => (isLost ? route.abort() : route.continue()))
  await page.reload()
  // The custom property has a value only once the stylesheet that sets it is in force, which makes
  // it a probe for the style's arrival.
  const corners = () => page.evaluate(() => getComputedStyle(document.documentElement).getPropertyValue('--radius-box'))
  await page.getByLabel('Username or email').fill('par')
  expect(await corners()).toBe('')
  isLost = false
  await expect.poll(corners).not.toBe('')
  // The three letters typed before the style came are still there, so it was added to the running
  // page and not gained by a reload.
  expect(await page.getByLabel('Username or email').inputValue()).toBe('par')
})
