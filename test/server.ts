import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { lettersIn } from './letters.ts'

const root = new URL('..', import.meta.url)

/** A fresh sample school on a port and in a folder of its own. */
export class School {
  readonly data = mkdtempSync(join(tmpdir(), 'orbilane-'))

  constructor(readonly settings: Record<string, string> = { ORBILANE_APP: 'dist-test' }) {}

  #server?: ChildProcess
  #holder?: Socket

  get address() {
    return `http://127.0.0.1:${this.#holder?.remotePort}`
  }

  async start() {
    this.#holder ??= await heldPort()
    const env = {
      ...process.env,
      ...this.settings,
      ORBILANE_PORT: `${this.#holder.remotePort}`,
      ORBILANE_DATA: this.data,
    }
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
    const server = this.#server
    if (!server || server.signalCode || server.exitCode !== null) return
    server.kill('SIGKILL')
    await once(server, 'exit')
  }

  async close() {
    await this.kill()
    this.#holder?.destroy()
    rmSync(this.data, { recursive: true, force: true })
  }
}

/**
 * A connection to a port on which nobody listens any more. While it lasts, the system gives that port to nobody who asks for
 * a free one, and the server finds it unused at every start.
 */
async function heldPort() {
  const probe = createServer().listen(0, '127.0.0.1')
  await once(probe, 'listening')
  const holder = connect((probe.address() as AddressInfo).port, '127.0.0.1')
  await Promise.all([once(holder, 'connect'), once(probe, 'connection')])
  probe.close()
  return holder
}
