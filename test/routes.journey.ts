/*
 * Follows addresses of the application in a real browser, under different roles, and checks which
 * screens each one ends on. A tour stays in one page from its first address to its last, so an
 * entry can build on what the one before left open, as `/CLSINFO` does on the class opened by
 * `/clsHome`. What is compared is the list of `data-screen` marks inside `main`. The later tests
 * add what a tour can't show: signing in on the way, reloads, steps back and a popup window.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { desk, journey, phone } from './school.ts'

const { visit } = journey()

const classId = `GRN-${sampleYear().year}-5-A`

/** Opens an address as a link on the page does. */
const follow = (page: Page, address: string) =>
  page.evaluate(address => {
    // A click on a real link leaves the page loaded, so the application can handle the address
    // itself. `page.goto` would load everything anew and drop what the page holds in memory.
    const link = document.createElement('a')
    link.href = address
    document.body.append(link)
    link.click()
    link.remove()
  }, address)

/**
 * The names come in document order, so `['clsHome', 'clsEvent']` means that clsHome stands first
 * in the markup. Without any screen the list is empty.
 */
const screens = (page: Page) =>
  page
    .locator('main [data-screen]')
    .evaluateAll(regions => regions.map(region => (region as HTMLElement).dataset.screen))

/**
 * Asks again until the whole list is equal, so one screen too many fails just as a missing one
 * does.
 */
const shows = (page: Page, expected: string[], message?: string) =>
  expect.poll(() => screens(page), { message }).toEqual(expected)

type Tour = [address: string, screens: string[]][]

/**
 * The viewport is part of the expectation: the same class address shows clsHome and clsEvent at
 * desk width, but clsHome alone on the teacher's phone.
 */
const tours: [who: string, viewport: typeof desk, tour: Tour][] = [
  [
    'a visitor',
    phone,
    [
      ['/support', ['supportOrbilane']],
      ['/b/', ['supportOrbilane']],
      ['/a/grn', ['skl2']],
      ['/applyadmission/GRN', ['applyadmission']],
      ['/stdfeechkout?parm=nonsense', ['stdFeePayCC']],
      ['/nowhere', ['notFound']],
      ['/clsInfo', ['inlogin']],
    ],
  ],
  [
    'principal',
    desk,
    [
      ['/minst', ['menuSchool']],
      ['/school1/', ['schoolForm']],
      ['/usersmgmt', ['schlUserList']],
      ['/AdmissionReport', ['admissionReport']],
      [`/clsHome/${classId}`, ['clsHome', 'clsEvent']],
      ['/CLSINFO', ['clsHome', 'clsInfo']],
      ['/class3', ['Timetable']],
      ['/gps/GRN-Route1', ['schlHome', 'gps']],
      ['/classUpdateDirect/GRN-Route1', ['gpsMenu1', 'classUpdateDirect']],
      ['/adminDash', ['schlHome', 'dash1']],
    ],
  ],
  [
    'teacher',
    phone,
    [
      [`/clsHome/${classId}`, ['clsHome']],
      ['/classhw', ['clsHW']],
      ['/inputResults', ['clsResults']],
      ['/todolist', ['todoList']],
      ['/mfee', ['schlHome']],
    ],
  ],
  [
    'parent',
    desk,
    [
      ['/futureevents', ['schlHome', 'schlEvent']],
      ['/msglist/One/?id=1', ['schlHome', 'msgList']],
      [`/clsHome/${classId}`, ['clsHome', 'clsEvent']],
      ['/clsDiary', ['schlHome', 'dash1']],
      ['/stdShowresultsprint/1', ['stdShowresultsprint']],
      ['/d/MINI', ['sklmkt']],
      ['/clsInfo', ['schlHome', 'dash1']],
    ],
  ],
]

test.each(tours)('%s finds at each address what belongs there', async (who, viewport, tour) => {
  const page = await visit(who === 'a visitor' ? undefined : who, viewport)
  // Gathered over the whole tour and compared at the end, so one failure lists every error. The
  // listeners are added after `visit`, which leaves out the sign-in.
  const errors: string[] = []
  page.on('pageerror', error => errors.push(error.message))
  page.on('console', message => message.type() === 'error' && errors.push(message.text()))
  for (const [address, expected] of tour) {
    await follow(page, address)
    await shows(page, expected, address)
  }
  expect(errors).toEqual([])
})

test('whoever has to sign in first comes to the page after it, and finds it again after a reload', async () => {
  const page = await visit(undefined, desk, '/mfee')
  await page.getByLabel('Username or email').fill('finance')
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await page.getByRole('button', { name: 'Sign In' }).click()
  await shows(page, ['menuFee'])
  await page.reload()
  await shows(page, ['menuFee'])
})

test('the address of a record leads to its list until one is chosen, which then outlasts a reload and a step back', async () => {
  const page = await visit('principal', phone, '/invcodeone')
  await shows(page, ['invCode'])
  await page.getByRole('link', { name: 'Select' }).first().click()
  const details = page.getByText('Inventory Description')
  await details.waitFor()
  await page.reload()
  await details.waitFor()
  // The step back needs another page in between. `visit` has replaced `goBack`, so that an open
  // reminder is confirmed first.
  await follow(page, '/invcode')
  await shows(page, ['invCode'])
  await page.goBack()
  await details.waitFor()
})

test('a page for paper keeps what its window was handed through a reload, and leads home without it', async () => {
  const page = await visit('principal', desk, '/stdBonafide')
  await shows(page, ['schlHome', 'dash1'])
  await follow(page, '/stdHome/GRN-S1001')
  // Other screens may stand beside this one, hence `toContain` and not the exact list.
  await expect.poll(() => screens(page)).toContain('stdHome')
  await follow(page, '/stdInfo')
  await page.getByRole('button', { name: /Bonafide/ }).click()
  // The wait for the popup has to begin before the click, or a window that opens quickly would be
  // missed.
  const [paper] = await Promise.all([page.waitForEvent('popup'), page.getByRole('button', { name: 'OK' }).click()])
  await paper.getByText('This is to certify').waitFor()
  await paper.reload()
  await paper.getByText('This is to certify').waitFor()
})
