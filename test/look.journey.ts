/*
 * Checks in a real browser what people see and can reach: contrast, focus, motion, widths and
 * shadows, and who is shown what. Most tests measure the drawn page through evaluate, in pixels or
 * computed styles, and first wait for the content, because an empty page would pass many of these
 * checks. Where a case needs special data, such as a very long name or a class badge, it is
 * written over a separate connection before the page that shows it is opened.
 */
import axe from 'axe-core'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { fill, press, sees } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit, workshop } = journey()

test.each(['', 'lime', 'yellow', 'cyan', 'red'])(
  'every colour can be read, in a school that wears "%s"',
  async colour => {
    const page = await workshop(`colours&school=${colour}`, { width: 1280, height: 1600 })
    await page.getByText('Badge').first().waitFor()
    // Running the source defines axe in the page, which the next call relies on. That call is a
    // string because it is run in the page and not here.
    await page.evaluate(axe.source)
    const { violations, incomplete, passes } = await page.evaluate<axe.AxeResults>(
      'axe.run({ runOnly: ["color-contrast"] })',
    )
    // axe puts what it can't decide under incomplete, and that counts as a failure here too.
    // Comparing the HTML of the elements makes a failing test name them.
    expect([...violations, ...incomplete].flatMap(({ nodes }) => nodes.map(node => node.html))).toEqual([])
    // With a single rule run, the first entry of passes is that rule. The minimum shows that the
    // colours were really drawn and measured, as an empty page has no violations either.
    expect(passes[0]!.nodes.length).toBeGreaterThan(150)
  },
)

test('the keyboard skips the bar and the tiles, and the tile of the open screen is marked', async () => {
  const page = await visit('parent')
  const marked = page.locator('main .tile[aria-current]')
  await marked.getByText('Dashboard').waitFor()
  await page.getByRole('link', { name: 'Messages HW,CW' }).click()
  await page.locator('[data-screen=msgList]').waitFor()
  await marked.getByText('Messages').waitFor()
  expect(await marked.count()).toBe(1)

  // The skip link comes just before "Back" in the order of the Tab key, so one step backwards
  // reaches it and one forwards returns to the button.
  await page.getByRole('button', { name: 'Back', exact: true }).focus()
  await page.keyboard.press('Shift+Tab')
  expect(await page.locator(':focus').textContent()).toBe('Skip to content')
  await page.keyboard.press('Tab')
  const ring = () => page.locator(':focus').evaluate(one => getComputedStyle(one).outlineColor)
  // The focus ring on "Back" must have the colour of the bar's own text. Both are computed styles,
  // so they come in the same notation and can be compared as strings.
  expect(await ring()).toBe(await page.locator('.top-bar').evaluate(bar => getComputedStyle(bar).color))
  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Enter')
  // Enter on the skip link has to move the focus to the screen itself, past the bar and the tiles.
  expect(await page.locator(':focus').getAttribute('data-screen')).toBe('msgList')
})

test('nothing pulses for whoever wants less motion', async () => {
  const page = await workshop('colours')
  const pulsing = () =>
    page
      .locator('.status')
      .first()
      .evaluate(dot => dot.getAnimations().length)
  // The first count shows that there is an animation to stop. The setting then changes on the open
  // page, without a reload.
  expect(await pulsing()).toBe(1)
  await page.emulateMedia({ reducedMotion: 'reduce' })
  expect(await pulsing()).toBe(0)
})

async function toClass(page: Page) {
  await page.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).first().click()
  await page.locator('[data-screen=clsHome]').waitFor()
}

test('a long name widens no page of its family', async () => {
  const studentName = 'Venkatanarasimharajuvaripeta Subramanyam Krishnan'
  const office = await connectTo(school, 'principal')
  expect(
    (await office.write('student', { update: 'GRN-S1002', change: { set: { studentName } } })).error,
  ).toBeUndefined()
  office.close()
  const page = await visit('parent', phone)
  await page.getByRole('tab', { name: studentName }).click()
  // The order matters: the last two paths name no student, so they follow the home of GRN-S1002.
  for (const path of ['/', '/stdHome/GRN-S1002', '/stdInfo', '/stdAttendence']) {
    await open(page, path)
    await sees(page, studentName)
    // scrollWidth grows beyond the window as soon as something inside is too wide. The name is
    // looked for first, since a page without it would prove nothing, and the path is passed along
    // to tell which page failed.
    expect(await page.locator('.region').evaluate(region => region.scrollWidth), path).toBe(phone.width)
  }
})

test('a long name pushes no column out of its class’s table', async () => {
  const office = await connectTo(school, 'principal')
  // The first word is long and has no space to break at, which is the hard case for a narrow
  // column.
  const studentName = 'Venkatanarasimharajuvaripetasubramanya Anand'
  await office.write('student', { update: 'GRN-S1004', change: { set: { studentName } } })
  office.close()
  const page = await visit('teacher', phone)
  await toClass(page)
  await open(page, '/pickupcls')
  const { width } = (await page.getByRole('rowheader', { name: studentName }).first().boundingBox())!
  expect(width).toBeLessThan(phone.width / 2)
})

test('a phone shows the lessons of the week in words', async () => {
  const page = await visit('teacher', phone)
  await toClass(page)
  await open(page, '/clsTimetable')
  // Searching by role leaves out elements with aria-hidden, so these buttons are found by a CSS
  // selector.
  const lessons = page.locator('button[aria-hidden]', { hasText: 'Mathematics' })
  await lessons.first().click()
  await sees(page, 'Calendar Event Detail')
  const size = await lessons
    .first()
    .evaluate(bar => [getComputedStyle(bar).fontSize, bar.scrollWidth - bar.clientWidth])
  // A difference of 0 means that the text isn't wider than its bar, so the word is readable in
  // full at 12 pixels.
  expect(size).toEqual(['12px', 0])
})

test('the leave report fits a desk, and on a phone a shadow tells that there is more', async () => {
  const page = await visit('principal', desk, '/repleavesapplications')
  await press(page, 'Run Report')
  await fill(page, { 'Date From': addDays(today(), -90), 'Date To': today() })
  await page.getByLabel('All', { exact: true }).check()
  await press(page, 'Get Report')
  const box = page.locator('.cells-box')
  // Both places at once: the cells are drawn anew as the sheet scrolls.
  const edge = async () => {
    // Takes a strip of 4 by 2 pixels just inside the right edge of the box, next to the first
    // cells. The images are compared byte by byte, so the strip is kept small and away from text.
    const { right, top } = await box.evaluate(one => ({
      right: one.getBoundingClientRect().right,
      top: one.querySelector('td[aria-colindex]')!.getBoundingClientRect().top,
    }))
    return page.screenshot({ clip: { x: right - 6, y: top + 2, width: 4, height: 2 } })
  }
  // At desk width nothing is left to scroll, so the strip taken now shows the edge without a
  // shadow and serves as the measure for the other two.
  expect(await box.evaluate(one => one.scrollWidth - one.clientWidth)).toBe(0)
  const plain = await edge()
  await page.setViewportSize(phone)
  // The "Logout" button is gone in the phone layout, so its absence tells that the page has
  // adapted to the new size.
  await page.getByRole('button', { name: 'Logout' }).waitFor({ state: 'detached' })
  expect(await edge()).not.toEqual(plain)
  // Scrolls as far right as the box allows. With nothing more to come, the edge must look as it
  // did on the desk.
  await box.evaluate(one => one.scrollTo(one.scrollWidth, 0))
  expect(await edge()).toEqual(plain)
})

test('a class wears its badge before its families', async () => {
  const page = await visit('student', phone)
  await toClass(page)
  const office = await connectTo(school, 'principal')
  // The class id is the last part of the address, decoded so that it matches the id in the store.
  const id = decodeURIComponent(new URL(page.url()).pathname.split('/').at(-1)!)
  await office.write('classyear', { update: id, change: { set: { classbadgeId: 'STAR' } } })
  // The subscription brings the school's badges into office.documents, where the address of STAR
  // is read before the connection is closed.
  await office.subscribe('schoolsother', 'GRN', 'badge')
  const { badgeUrl } = [...office.documents.values()].find(each => each.code === 'STAR')!
  office.close()
  for (const path of [`/clsHome/${id}`, '/']) {
    await open(page, path)
    await page.locator(`img[src$="${badgeUrl}"]`).waitFor()
  }
})

test('a teacher has the tiles for fees and uniform, and is told whose they are', async () => {
  const page = await visit('teacher', desk, '/stdHome/GRN-S1001')
  for (const [tile, office] of [
    ['Fees Info', 'fee'],
    ['Size & Uniform', 'uniform'],
  ]) {
    await page.getByRole('link', { name: tile }).click()
    await sees(page, `between the family and the ${office} office`)
  }
})

test('a family hears nothing of the map’s key', async () => {
  const page = await visit('parent', phone)
  await page
    .getByRole('link', { name: /^Track/ })
    .first()
    .click()
  // The map must be there before the text is counted, because count doesn't wait and a page still
  // loading would give 0 too.
  await page.locator('.leaflet-container').waitFor()
  expect(await page.getByText('needs a key').count()).toBe(0)
})
