import { chromium, type Page } from 'playwright-core'
import type { School } from '../server.ts'
import { median } from './measure.ts'

/** What people wait for in the browser. The page reads its own clock: asking it from outside would add to the time. */

const slow4G = { offline: false, latency: 150, downloadThroughput: 180_000, uploadThroughput: 90_000 }
const classTile = '[data-screen=schlHome] a.tile[href^="/clsHome/"]'

/** For the page: the time by its clock at which this has been painted. */
const whenPainted = (selector: string) => `new Promise((done, fail) => {
  const there = () => document.querySelector(${JSON.stringify(selector)})
  const look = () => requestAnimationFrame(() => (there() ? setTimeout(() => done(performance.now())) : look()))
  look()
  setTimeout(fail, 30000, new Error('What is waited for does not come.'))
})`

/** For the page: how long it takes from doing this until that has been painted. */
const fromDoing = (action: string, selector: string) => `(async () => {
  if (document.querySelector(${JSON.stringify(selector)})) throw new Error('What is waited for is there already.')
  const start = performance.now()
  ${action}
  return (await ${whenPainted(selector)}) - start
})()`

/** In a browser of its own, as large as a phone. */
async function onPage<T>(school: School, measure: (page: Page) => Promise<T>) {
  const browser = await chromium.launch({ executablePath: process.env.ORBILANE_CHROMIUM, args: ['--no-sandbox'] })
  try {
    // What the offline worker fetches would not be slowed.
    const viewport = { width: 360, height: 760 }
    return await measure(await browser.newPage({ baseURL: school.address, viewport, serviceWorkers: 'block' }))
  } finally {
    await browser.close()
  }
}

async function signIn(page: Page, person: string) {
  await page.goto('/sign-in')
  await page.getByLabel('Username or email').fill(person)
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.locator('[data-screen=schlHome] a.tile').first().waitFor()
}

/** A processor four times slower than this one. */
async function likeAPhone(page: Page) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return session
}

/** Answers a way to open the address on a phone with slow 4G, and to be told when this has been painted. */
async function opening(page: Page, address: string, selector: string) {
  const session = await likeAPhone(page)
  await session.send('Network.enable')
  await session.send('Network.emulateNetworkConditions', slow4G)
  await page.addInitScript(`window.painted = ${whenPainted(selector)}`)
  return async ({ cached }: { cached: boolean }) => {
    await page.waitForLoadState('networkidle')
    await page.goto('about:blank')
    if (!cached) await session.send('Network.clearBrowserCache')
    await page.goto(address, { waitUntil: 'commit' })
    return page.evaluate<number>('painted')
  }
}

/** A visitor with nothing in the cache: the time until the sign-in shows, and the bytes of script that have come by then. */
export const firstVisit = (school: School) =>
  onPage(school, async page => {
    const open = await opening(page, '/sign-in', '[data-screen=inlogin] input')
    const time = await median(5, () => open({ cached: false }))
    const bytes = await page.evaluate<number>(`painted.then(shown => performance.getEntriesByType('resource')
      .filter(({ name, responseEnd }) => /assets.*js$/.test(name) && responseEnd < shown)
      .reduce((sum, script) => sum + script.encodedBodySize, 0))`)
    return { time, bytes }
  })

/** A parent who is signed in opens the home, until the tiles of a child's class show. */
export const parentsHome = (school: School) =>
  onPage(school, async page => {
    await signIn(page, 'parent')
    const open = await opening(page, '/', classTile)
    return {
      uncached: await median(5, () => open({ cached: false })),
      cached: await median(5, () => open({ cached: true })),
    }
  })

/** From a teacher's tap on a class until its home shows. */
export const tap = (school: School) =>
  onPage(school, async page => {
    await signIn(page, 'teacher')
    await likeAPhone(page)
    return median(9, async () => {
      await page.locator(classTile).first().waitFor()
      // People put away the note about what waits, and take a moment to choose.
      await page.keyboard.press('Escape')
      await page.waitForTimeout(500)
      const press = `document.querySelector('${classTile}').click()`
      const time = await page.evaluate<number>(fromDoing(press, '[data-screen=clsHome] .tile'))
      // Back would only close a note that has come meanwhile.
      await page.keyboard.press('Escape')
      await page.goBack()
      return time
    })
  })

/** The box searches from the fourth letter. */
const typed = ['Kabi', 'Dhru', 'Roha', 'Tanv', 'Isha']

/** In the list of all students, from the first key that makes the box search until other students show. */
export const typedSearch = (school: School) =>
  onPage(school, async page => {
    await signIn(page, 'principal')
    await page.goto('/schlStudentlist')
    const first = page.getByRole('article').first()
    return median(typed.length, async turn => {
      await page.waitForTimeout(500)
      const before = await first.getAttribute('aria-label')
      const type = `Object.assign(document.querySelector('[type=search]'), { value: '${typed[turn]}' })
        .dispatchEvent(new InputEvent('input'))`
      return page.evaluate<number>(fromDoing(type, `article:first-child:not([aria-label="${before}"])`))
    })
  })
