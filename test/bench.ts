import { type CDPSession, chromium, type Page } from 'playwright-core'
import { addDays, today } from '../contract/days.ts'
import { morning } from './bench/morning.ts'
import { attendAllYear } from './bench/schoolYear.ts'
import { connectTo } from './client.ts'
import { School } from './server.ts'

/**
 * Measures what people wait for, on the build that they get, with a phone's processor and network. Prints what it finds;
 * nothing depends on it.
 */

const browser = await chromium.launch({ executablePath: process.env.ORBILANE_CHROMIUM, args: ['--no-sandbox'] })
const school = new School({ ORBILANE_STUDENTS: '5000' })
await school.start()

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

async function repeated(times: number, measure: () => Promise<number>) {
  const found: number[] = []
  for (let i = 0; i < times; i++) found.push(await measure())
  return median(found)
}

/** A processor four times slower than this one, and a slow 4G network if wished. */
async function likeAPhone(page: Page, network: boolean): Promise<CDPSession> {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await session.send('Network.enable')
  const speed = (1.6e6 / 8) * 0.9
  if (network)
    await session.send('Network.emulateNetworkConditions', {
      offline: false,
      latency: 150,
      downloadThroughput: speed,
      uploadThroughput: speed / 2,
    })
  return session
}

const newPage = async () => {
  const context = await browser.newContext({ viewport: { width: 360, height: 760 }, serviceWorkers: 'block' })
  return context.newPage()
}

async function opening() {
  const page = await newPage()
  const session = await likeAPhone(page, true)
  const scripts = new Set<string>()
  let bytes = 0
  session.on('Network.responseReceived', ({ requestId, type }) => type === 'Script' && scripts.add(requestId))
  session.on('Network.dataReceived', ({ requestId, encodedDataLength }) => {
    if (scripts.has(requestId)) bytes += encodedDataLength
  })
  const start = performance.now()
  await page.goto(`${school.address}/sign-in`, { waitUntil: 'commit' })
  await page.getByLabel('Username or email').fill('teacher')
  const time = performance.now() - start
  const before = bytes
  await page.context().close()
  return { time, bytes: before }
}

async function signedIn(person: string) {
  const page = await newPage()
  await page.goto(`${school.address}/sign-in`)
  await page.getByLabel('Username or email').fill(person)
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.locator('[data-screen=schlHome] a.tile').first().waitFor()
  return page
}

/** Since the page was asked for, once the tiles of a child's class are there. Runs in the page. */
const homeIsThere = `document.querySelector('[data-screen=schlHome] a.tile[href^="/clsHome/"]') && performance.now()`

/** A parent who is signed in opens the home: with nothing in the browser's cache, and again. */
async function home() {
  const page = await signedIn('parent')
  const session = await likeAPhone(page, true)
  const open = async () => {
    await page.goto(school.address, { waitUntil: 'commit' })
    const time = await (await page.waitForFunction<number>(homeIsThere)).jsonValue()
    await page.waitForLoadState('networkidle')
    return time
  }
  const first = await repeated(3, async () => {
    await page.goto('about:blank')
    await session.send('Network.clearBrowserCache')
    return open()
  })
  const again = await repeated(3, open)
  await page.context().close()
  return { first, again }
}

/** From the press on a class until its home has been painted. Runs in the page. */
const pressAndWait = `(async () => {
  const painted = () => new Promise(done => requestAnimationFrame(() => setTimeout(done)))
  const start = performance.now()
  document.querySelector('a.tile[href^="/clsHome/"]').click()
  for (let there = false; !there; await painted()) there = !!document.querySelector('[data-screen=clsHome] .tile')
  return performance.now() - start
})()`

async function tap() {
  const page = await signedIn('teacher')
  await page.locator('[data-screen=schlHome] a.tile[href^="/clsHome/"]').first().waitFor()
  await page.waitForLoadState('networkidle')
  await likeAPhone(page, false)
  const time = await repeated(7, async () => {
    const time = await page.evaluate<number>(pressAndWait)
    await page.goBack()
    await page.locator('[data-screen=schlHome] a.tile').first().waitFor()
    return time
  })
  await page.context().close()
  return time
}

/** From the principal's question until the answer is here. */
async function answering(times: number, method: string, ...args: unknown[]) {
  const client = await connectTo(school, 'principal')
  const time = await repeated(times, async () => {
    const start = performance.now()
    const { error } = await client.call(method, ...args)
    if (error) throw new Error(error.text)
    return performance.now() - start
  })
  client.close()
  return time
}

/** The largest report of all: every student on every day. */
async function yearReport() {
  await school.kill()
  await attendAllYear(school.data)
  await school.start()
  return answering(5, 'schlAbs6', 'GRN', addDays(today(), -365), today())
}

async function families() {
  const { opening, getting, reading, longestWait } = await morning(school)
  return [
    ['1,000 families open the feed', ms(opening), '3000 ms'],
    ['They get one message', ms(getting), '3000 ms'],
    ['They all read it', ms(reading), '3000 ms'],
    ['A teacher’s longest wait meanwhile', ms(longestWait), '250 ms'],
  ]
}

const openings = [await opening(), await opening(), await opening()]
const homes = await home()
const ms = (time: number) => `${time.toFixed(0)} ms`
const rows = [
  ['Script before the sign-in shows, compressed', `${Math.round(openings[0]!.bytes / 1000)} kB`, '60 kB'],
  ['Opening the page until the sign-in can be used', ms(median(openings.map(({ time }) => time))), '1400 ms'],
  ['A parent’s home, nothing cached', ms(homes.first), '1700 ms'],
  ['A parent’s home, coming back', ms(homes.again), '500 ms'],
  ['From a tap to the next screen', ms(await tap()), '100 ms'],
  ['Searching 5,000 students', ms(await answering(9, 'search', 'StudentIndex', 'a', {})), '100 ms'],
  ['The list of 5,000 students, every column', ms(await answering(5, 'repTabularStudent1Data', 'GRN')), '1000 ms'],
  ['The health of all classes', ms(await answering(5, 'clsStudentHealth', { school: 'GRN', cls: 'ALL' })), '1000 ms'],
  ...(await families()),
  ['A year’s attendance of 5,000, student by student', ms(await yearReport()), '1000 ms'],
  ['Type check', `${process.env.TYPES} s`, '5 s'],
  ['Production build', `${process.env.BUILD} s`, '15 s'],
]
const width = Math.max(...rows.map(([what]) => what!.length))
for (const [what, found, limit] of rows) console.log(`${what!.padEnd(width)}  ${found!.padStart(8)}   at most ${limit}`)

await browser.close()
await school.close()
