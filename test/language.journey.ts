/*
 * These browser tests pin down three things about changing the language: how far a choice reaches,
 * what a page leaves behind when it closes in the middle of one, and whether the screen survives a
 * translator that rewrites its text nodes. The first three tests go through the same settings
 * screen and then reload or replace the page to see what was kept. The last runs a small imitation
 * of a browser's translator inside the page, before the page changes its own text.
 */
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { press } from './hands.ts'
import { journey, open, phone } from './school.ts'

const { visit } = journey()

test('the home follows the chosen language, until the page is loaded anew', async () => {
  const page = await visit('parent', phone, '/setlang')
  await page.getByLabel('Japanese').check()
  await page.getByRole('button', { name: 'Set Chosen Language' }).click()
  await page.getByText('Your are now set for - jp').waitFor()
  await page.getByRole('navigation', { name: 'Shortcuts' }).getByRole('link', { name: 'Home' }).click()
  const home = page.locator('[data-screen=schlHome]')
  await home.getByText('カレンダー').first().waitFor()
  expect(await page.locator('html').getAttribute('lang')).toBe('ja')
  await page.reload()
  await home.getByText('Calendar').first().waitFor()
})

test('whoever closes the page while a language comes isn’t told that something was not sent', async () => {
  const page = await visit('parent', phone, '/setlang')
  // The handler neither answers nor aborts, so the request for the Hindi texts stays open and the
  // change of language is still under way when the page closes. An abort would test a failure
  // instead.
  await page.route('**/texts/hn.json', () => {})
  await page.getByLabel('Hindi').check()
  await press(page, 'Set Chosen Language')
  // What is under way goes to the device every two seconds.
  await page.waitForTimeout(3000)
  // The second page shares the browser context, and with it what the first left on the device, but
  // not the route above, which was set on the first page alone.
  const next = await page.context().newPage()
  await page.close()
  await next.goto(page.url())
  await next.getByRole('navigation', { name: 'Shortcuts' }).waitFor()
  await next.waitForTimeout(2000)
  expect(await next.getByText('not sent').count()).toBe(0)
})

test('what was entered in another language is there when the page is loaded anew in English', async () => {
  const page = await visit('teacher', phone, '/setlang')
  await page.getByLabel('Hindi').check()
  await press(page, 'Set Chosen Language')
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
  // The locator is resolved afresh, so this reads the checkbox drawn after the reload. Its name is
  // a person's, so it matches in Hindi and in English alike.
  expect(await present.isChecked()).toBe(false)
})

/** As a browser's translator does it: once, and for all that comes later. */
function translatePage() {
  const turn = (text: Text) => {
    // Skipping text inside a font element keeps the observer below from wrapping its own output
    // again and again. Blank text is left alone too.
    if (!text.data.trim() || text.parentElement?.closest('font, script, style')) return
    const [outer, inner] = [document.createElement('font'), document.createElement('font')]
    inner.textContent = `${text.data}·`
    outer.append(inner)
    text.replaceWith(outer)
  }
  const turnAll = (within: Node) => {
    const texts = document.createTreeWalker(within, NodeFilter.SHOW_TEXT)
    // The nodes are gathered before one is replaced, because the walker would lose its place if
    // its current node left the tree.
    const found: Text[] = []
    while (texts.nextNode()) found.push(texts.currentNode as Text)
    found.forEach(turn)
  }
  turnAll(document.body)
  new MutationObserver(records => {
    for (const node of records.flatMap(each => [...each.addedNodes]))
      if (node instanceof Text) turn(node)
      else if (node.nodeName !== 'FONT') turnAll(node)
  }).observe(document.body, { subtree: true, childList: true })
}

test('what changes on a page shows there, also where the browser has translated it', async () => {
  const page = await visit('parent', phone, `/pickShow?student=GRN-S1001`)
  const person = page.getByRole('article', { name: /Mohan Iyer/ })
  await person.waitFor()
  await page.evaluate(translatePage)
  // The match must be exact: by default it ignores case and accepts parts, so "Inactive·" would
  // pass for "Active·".
  await person.getByText('Active·', { exact: true }).waitFor()
  await person.getByRole('button', { name: /Change Status/ }).click()
  await page.getByRole('button', { name: /^Yes/ }).click()
  await person.getByText('Inactive·').waitFor()
})
