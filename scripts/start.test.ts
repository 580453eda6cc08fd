import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'

/** A small project that builds and starts as this one does. */
const root = mkdtempSync(join(tmpdir(), 'orbilane-'))
for (const name of ['scripts', 'vite.config.ts', 'package.json', 'package-lock.json'])
  cpSync(name, join(root, name), { recursive: true })
symlinkSync(join(process.cwd(), 'node_modules'), join(root, 'node_modules'))
// Older than the packages: a start that installed some would take them from this project.
utimesSync(join(root, 'package-lock.json'), 0, 0)
for (const name of ['app', 'client', 'contract', 'server']) mkdirSync(join(root, name))
const writePage = () =>
  writeFileSync(join(root, 'app/index.html'), '<script>orbilaneConfig = "%ORBILANE_CONFIG%"</script>')
writePage()
afterAll(() => rmSync(root, { recursive: true }))

test.each<[string, boolean, Record<string, string>, (() => void)?]>([
  ['nothing is built', true, {}],
  ['all is as it was', false, {}],
  ['the last build broke off', true, {}, () => rmSync(join(root, 'dist/settings.json'))],
  ['the build was made for other settings', true, { ORBILANE_ROOT_ADDRESS: 'https://school.example/' }],
  ['a page has changed', true, {}, writePage],
])('a start when %s: builds %s', (_, isBuilding, env, happen) => {
  happen?.()
  const script = "import('./scripts/prepare.js').then(({ build }) => build())"
  const said = execFileSync(process.execPath, ['-e', script], { cwd: root, env: { ...process.env, ...env } })
  expect(`${said}`.includes('Building')).toBe(isBuilding)
})

const serving = 'setInterval(() => {}, 1000); console.log("It serves.")'
/** Like the real one, it takes a moment to close. */
const closing = `for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => setTimeout(process.exit, 300, 0)); ${serving}`

test.each<[string, string, NodeJS.Signals | undefined, number]>([
  ['is stopped in its terminal', closing, 'SIGINT', 0],
  ['is stopped by a service manager', closing, 'SIGTERM', 0],
  ['is stopped before it can close', serving, 'SIGTERM', 0],
  ['gives up', 'process.exit(3)', undefined, 3],
  ['is ended by the system', 'process.kill(process.pid, "SIGKILL")', undefined, 1],
])('a start whose server %s', async (_, server, signal, code) => {
  writeFileSync(join(root, 'server/main.ts'), server)
  // Without a path it finds no npm either.
  const env = { ...process.env, PATH: '' }
  const started = spawn(process.execPath, ['scripts/start.js'], { cwd: root, detached: true, env })
  const ended = once(started, 'exit')
  // A terminal and a service manager tell all of its processes.
  if (signal) started.stdout.on('data', said => `${said}`.includes('serves') && process.kill(-started.pid!, signal))
  expect(await ended).toEqual([code, null])
})
