import { type Browser, chromium, type Page, type WebSocketRoute } from 'playwright-core'
import { afterAll, beforeAll, beforeEach } from 'vitest'
import { School } from './server.ts'

export const phone = { width: 360, height: 760 }
export const turned = { width: 844, height: 390 }
export const desk = { width: 1280, height: 800 }

/**
 * A school and a browser for the journeys of one file. `visit` opens a page as somebody: each in a browser window that
 * knows nothing of the others, and closes with the test that opened it.
 */
export function journey() {
  const school = new School()
  let browser: Browser
  beforeAll(async () => {
    // In place of a camera, a picture that moves.
    const camera = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream']
    const args = ['--no-sandbox', ...camera]
    const starting = chromium.launch({ executablePath: process.env.ORBILANE_CHROMIUM, args })
    await school.start()
    browser = await starting
  })
  beforeEach(() => {
    const shared = browser.contexts()
    return async () => {
      for (const window of browser.contexts()) if (!shared.includes(window)) await window.close()
    }
  })
  afterAll(async () => {
    await browser?.close()
    await school.close()
  })
  async function visit(person: string | undefined, viewport = desk, path = '/', zone = process.env.TZ): Promise<Page> {
    const window = await browser.newContext({ viewport, serviceWorkers: 'block', timezoneId: zone })
    window.setDefaultTimeout(30_000)
    const page = await window.newPage()
    // What waits for a person is said once, wherever a journey is by then.
    const reminder = page.getByRole('dialog', { name: 'Please Note!' })
    const hasRead = () => reminder.getByRole('button', { name: 'OK' }).click()
    await page.addLocatorHandler(reminder, hasRead)
    const goBack = page.goBack.bind(page)
    page.goBack = async () => {
      if (await reminder.isVisible()) await hasRead()
      return goBack()
    }
    await page.goto(`${school.address}${person ? '/sign-in' : path}`)
    if (!person) return page
    await page.getByLabel('Username or email').fill(person)
    await page.getByLabel('Password', { exact: true }).fill('orbilane')
    await page.getByRole('button', { name: 'Sign In' }).click()
    await page.locator('[data-screen=schlHome]').waitFor()
    if (path !== '/') await page.goto(`${school.address}${path}`)
    return page
  }
  return {
    school,
    visit,
    /** Opens the page on which a part is at work. It signs the teacher in by itself. */
    workshop: (piece: string, viewport = desk) => visit(undefined, viewport, `/workshop.html?piece=${piece}`),
  }
}

/** As by a link, so that the class in context stays. */
export const open = (page: Page, href: string) =>
  page.evaluate(href => {
    const link = document.body.appendChild(Object.assign(document.createElement('a'), { href }))
    link.click()
    link.remove()
  }, href)

/** Pastes rows whose cells are parted by "|" into the sheet that shows. */
export async function pasteRows(page: Page, ...rows: string[]) {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.getByRole('textbox', { name: /, row 1$/ }).focus()
  await page.evaluate(text => navigator.clipboard.writeText(text), rows.join('\r\n').replaceAll('|', '\t'))
  await page.keyboard.press('Control+v')
}

/** From the next load of the page on, what the service says can be held back, and lost with the line. */
export async function slowLine(page: Page) {
  let heldBack: (() => void)[] | undefined
  const sockets: WebSocketRoute[] = []
  await page.routeWebSocket(/live/, client => {
    const service = client.connectToServer()
    sockets.push(client, service)
    service.onMessage(message => (heldBack ? heldBack.push(() => client.send(message)) : client.send(message)))
  })
  const release = (isLost = false) => {
    for (const send of isLost ? [] : (heldBack ?? [])) send()
    heldBack = undefined
  }
  return {
    hold() {
      heldBack = []
    },
    release: () => release(),
    /** What was held back never arrives. The page makes another connection. */
    async lose() {
      const broken = sockets.splice(0)
      heldBack = []
      for (const socket of broken) await socket.close()
      release(true)
    },
  }
}

/** As a phone does that needs the room: without a question, and without a word to the page but that it is hidden. */
export async function drop(page: Page, meanwhile?: () => Promise<unknown>) {
  const address = page.url()
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await page.waitForTimeout(300)
  const next = await page.context().newPage()
  await page.close({ runBeforeUnload: false })
  await meanwhile?.()
  await next.goto(address)
  return next
}
