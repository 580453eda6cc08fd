import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll } from 'vitest'

const root = new URL('..', import.meta.url)

/** A fresh sample school on a port and in a folder of its own. */
export class School {
  readonly data = mkdtempSync(join(tmpdir(), 'orbilane-'))
  #server?: ChildProcess
  #port = 0

  get address() {
    return `http://127.0.0.1:${this.#port}`
  }

  async start() {
    this.#port ||= await freePort()
    const env = { ...process.env, ORBILANE_PORT: `${this.#port}`, ORBILANE_DATA: this.data, ORBILANE_APP: 'dist-test' }
    const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], { cwd: root, env })
    this.#server = server
    server.stderr.pipe(process.stderr)
    await new Promise<void>((resolve, reject) => {
      server.stdout.on('data', text => String(text).includes('Orbilane is at') && resolve())
      server.once('exit', code => reject(new Error(`The server ended with ${code}.`)))
    })
  }

  /** The server hears nothing more, and answers nothing. */
  pause = () => void this.#server!.kill('SIGSTOP')

  /** Ends the server as a power cut would. */
  async kill() {
    const server = this.#server!
    const gone = new Promise(resolve => server.once('exit', resolve))
    server.kill('SIGKILL')
    await gone
  }

  async close() {
    await this.kill()
    rmSync(this.data, { recursive: true, force: true })
  }
}

const freePort = () =>
  new Promise<number>(resolve => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as { port: number }
      probe.close(() => resolve(port))
    })
  })

export const phone = { width: 360, height: 760 }
export const desk = { width: 1280, height: 800 }

/**
 * A school and a browser for the journeys of one file. `visit` opens a page as somebody: each in a browser window that
 * knows nothing of the others.
 */
export function journey() {
  const school = new School()
  let browser: Browser
  beforeAll(async () => {
    const starting = chromium.launch({ executablePath: process.env.ORBILANE_CHROMIUM, args: ['--no-sandbox'] })
    await school.start()
    browser = await starting
  })
  afterAll(async () => {
    await browser?.close()
    await school.close()
  })
  return {
    school,
    async visit(person: string | undefined, viewport = desk, path = '/'): Promise<Page> {
      const window = await browser.newContext({ viewport, serviceWorkers: 'block' })
      window.setDefaultTimeout(15_000)
      const page = await window.newPage()
      await page.goto(`${school.address}${person ? '/sign-in' : path}`)
      if (!person) return page
      await page.getByLabel('Username or email').fill(person)
      await page.getByLabel('Password', { exact: true }).fill('orbilane')
      await page.getByRole('button', { name: 'Sign In' }).click()
      await page.locator('[data-screen=schlHome]').waitFor()
      if (path !== '/') await page.goto(`${school.address}${path}`)
      return page
    },
  }
}
