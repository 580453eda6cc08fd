/*
 * Checks what comes out on paper, in two ways: by measuring the page under print styles, and by
 * making a PDF and reading its pages. `printed` does the first for pages that must adapt to the
 * width of a sheet, `pagesOf` counts sheets for the second. Print styles stay on until a test sets
 * the medium back, so those that go on to another page or look at the screen again do that first.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { fill, press, sees } from './hands.ts'
import { journey } from './school.ts'

const { visit } = journey()

/** Measures an A4 sheet as the browser lays it out: in one go, before anything can follow the new width. */
async function printed<T>(page: Page, measure: () => T) {
  await page.emulateMedia({ media: 'print' })
  // The function is pasted in as its source text and runs in the browser, so it can use nothing
  // from this file and must return plain data. `beforeprint` is sent by hand because emulating the
  // medium changes styles but fires no such event.
  return page.evaluate(`(() => {
    dispatchEvent(new Event('beforeprint'))
    document.documentElement.style.width = '680px'
    return (${measure})()
  })()`) as Promise<T>
}

/**
 * Read as latin1, each byte becomes one character, so the pattern can search the raw file. The
 * `\b` keeps out `/Type /Pages`, the node that holds the pages together. Without a match the
 * result is undefined, not 0.
 */
async function pagesOf(page: Page) {
  const paper = await page.pdf({ format: 'A4', preferCSSPageSize: true })
  return paper.toString('latin1').match(/\/Type \/Page\b/g)?.length
}

test('a long table is printed with all its rows, without the bars, and scrolls again afterwards', async () => {
  const page = await visit('principal', undefined, '/repStudent')
  await press(page, 'Student List')
  await sees(page, /^300 rows$/)
  const rows = page.locator('.report tbody tr[data-key]')
  const drawn = await rows.count()
  // On screen only some of the 300 rows are in the document. Were they all there, the count on
  // paper would say nothing.
  expect(drawn).toBeLessThan(100)

  await page.emulateMedia({ media: 'print' })
  // What the browser does first of all when people print.
  const printed = await page.evaluate(() => {
    // The rows are counted in the same call, so the table has to add the missing ones while the
    // event is being handled.
    dispatchEvent(new Event('beforeprint'))
    const table = document.querySelector('.report')!
    return {
      rows: table.querySelectorAll('tbody tr[data-key]').length,
      fits: table.getBoundingClientRect().right <= innerWidth,
      bars: [...document.querySelectorAll<HTMLElement>('.top-bar, .bottom-bar, .btn')].filter(bar => bar.offsetHeight)
        .length,
    }
  })
  // A bar counts only if it takes up height, so hidden ones may remain in the document.
  expect(printed).toEqual({ rows: 300, fits: true, bars: 0 })

  await page.evaluate(() => dispatchEvent(new Event('afterprint')))
  await page.emulateMedia({ media: 'screen' })
  await expect.poll(() => rows.count()).toBe(drawn)
  // So many columns can be read on paper that lies on its side.
  const paper = await page.pdf({ format: 'A4', preferCSSPageSize: true })
  // An A4 sheet measures about 595 by 842 points. The box gives its width first, so 842 there
  // means a sheet on its side.
  expect(paper.toString('latin1')).toMatch(/MediaBox \[0 0 842/)
})

test('a child’s page is printed with the numbers to call, and two charts each in their place', async () => {
  const page = await visit('principal', undefined, '/stdInfoMain?student=GRN-S1001')
  await sees(page, '5550038488')
  // Counts only the links that take up height, as others may be in the document but hidden on
  // paper.
  const numbers = () =>
    [...document.querySelectorAll<HTMLElement>('a[href^="tel:"]')].filter(link => link.offsetHeight).length
  expect(await printed(page, numbers)).toBe(2)

  await page.emulateMedia({ media: 'screen' })
  await page.goto(new URL('/repAdminDash', page.url()).href)
  // Waits for the second chart to be drawn, for without charts the count of those too wide would
  // be 0 as well.
  await page.locator('figure:not(.skeleton) > canvas').nth(1).waitFor()
  const tooWide = () => {
    // Replaces the 680px that `printed` has just set, and measures at once. A chart that kept its
    // width from the screen would reach past 400.
    document.documentElement.style.width = '400px'
    return [...document.querySelectorAll('canvas')].filter(chart => chart.getBoundingClientRect().right > 400).length
  }
  expect(await printed(page, tooWide)).toBe(0)
})

test('a report card in large type is one page, with its remarks and for three to sign', async () => {
  const page = await visit('principal', undefined, '/stdResultsMain?student=GRN-S1297')
  const result = page.getByRole('article').filter({ hasText: 'Half-Yearly Report' })
  const card = await result.locator('a[href^="/stdShowresultsprint/"]').getAttribute('href')
  await page.goto(new URL(card!, page.url()).href)
  await sees(page, /^Computer Science$/)
  await sees(page, /^Parent \.+/)
  expect(await page.getByText(/^HALF - /).count()).toBe(4)
  expect(await pagesOf(page)).toBe(1)
})

test('a picture that is open large is printed alone, and whole', async () => {
  const page = await visit('teacher', undefined, '/msglist/Clear')
  await page
    .getByRole('link', { name: /Annual day.jpg/ })
    .first()
    .click()
  // The viewer may hold neighbouring slides and placeholders; this picks the real picture of the
  // slide in view.
  const picture = page.locator('.pswp__item[aria-hidden=false] img:not(.pswp__img--placeholder)')
  await picture.waitFor()
  expect(await pagesOf(page)).toBe(1)
  await page.emulateMedia({ media: 'print' })
  await page.setViewportSize({ width: 680, height: 900 })
  const [around, { x, y, width, height }] = [await page.locator('.pswp').boundingBox(), (await picture.boundingBox())!]
  expect([x >= 0, x + width <= 680, width > 300]).toEqual([true, true, true])
  // Nothing cuts it off.
  expect(around!.y + around!.height).toBeGreaterThanOrEqual(y + height)
})

test('a month is printed with every entry by its whole title', async () => {
  const page = await visit('parent', undefined, '/futureevents')
  // A day with four to nine entries has to be there first, as a crowded day is where titles would
  // be cut or entries left out.
  await page
    .getByRole('button', { name: /, [4-9] entries$/ })
    .first()
    .waitFor()
  // Text wider than its box gives a `scrollWidth` above `clientWidth`, and a small text that
  // starts with "+" stands for entries not shown. The first value guards against a month without
  // bars, where both counts would be 0 anyway.
  const cutOff = () => {
    const bars = [...document.querySelectorAll<HTMLElement>('section button[aria-hidden]')]
    const further = [...document.querySelectorAll('section small')].filter(({ textContent }) => /^\+/.test(textContent))
    return [bars.length > 0, bars.filter(bar => bar.scrollWidth > bar.clientWidth).length, further.length]
  }
  expect(await printed(page, cutOff)).toEqual([true, 0, 0])
})

test('an attendance report is printed with all classes, as tables', async () => {
  const page = await visit('principal', undefined, '/repAdminAbsReport')
  await press(page, 'Classwise Attendance Report')
  await page.getByLabel('Class wise Attendance Details').check()
  const to = today()
  // Three months don’t fit a page, whoever was absent.
  await fill(page, { 'Date From': addDays(to, -90), 'Date To': to })
  await press(page, 'Get Report')
  // The screen shows the report in pages and now stands on the second, while the paper must hold
  // all 12 classes.
  await press(page, 'Page 2')
  const sheet = () => ({
    classes: document.querySelectorAll('.card-box h2, .card-box h3').length,
    titles: document.querySelector<HTMLElement>('.plain-table thead')!.offsetHeight > 0,
  })
  expect(await printed(page, sheet)).toEqual({ classes: 12, titles: true })
})
