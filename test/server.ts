import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { lettersIn } from '../server/letters.ts'

const root = new URL('..', import.meta.url)

/** A fresh sample school on a port and in a folder of its own. */
export class School {
  readonly data = mkdtempSync(join(tmpdir(), 'orbilane-'))

  constructor(readonly settings: Record<string, string> = { ORBILANE_APP: 'dist-test' }) {}

  #server?: ChildProcess
  #port = 0

  get address() {
    return `http://127.0.0.1:${this.#port}`
  }

  async start() {
    this.#port ||= await freePort()
    const env = { ...process.env, ...this.settings, ORBILANE_PORT: `${this.#port}`, ORBILANE_DATA: this.data }
    const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], { cwd: root, env })
    this.#server = server
    server.stderr.pipe(process.stderr)
    await new Promise<void>((resolve, reject) => {
      server.stdout.on('data', text => String(text).includes('Orbilane is at') && resolve())
      server.once('exit', code => reject(new Error(`The server ended with ${code}.`)))
    })
  }

  /** What the server has sent to a mail address, a phone number, a user id or a channel; the newest first. */
  sentTo = (recipient: string) => lettersIn(this.data, recipient)

  /** The server hears nothing more, and answers nothing. */
  pause = () => void this.#server!.kill('SIGSTOP')
  resume = () => void this.#server!.kill('SIGCONT')

  /** Ends the server as a power cut would. */
  async kill() {
    const server = this.#server!
    if (server.signalCode) return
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
