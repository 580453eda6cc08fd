import { execFileSync, spawn } from 'node:child_process'
import { existsSync, readdirSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

// Plain JavaScript: this runs before anything is installed.

export const root = fileURLToPath(new URL('..', import.meta.url))
const at = path => join(root, path)
const changed = path => (existsSync(at(path)) ? statSync(at(path)).mtimeMs : 0)

const run = (command, ...args) => execFileSync(command, args, { cwd: root, stdio: 'inherit' })
export const node = (...args) => run(process.execPath, ...args)

/** Installs packages on a fresh clone, and again when the lock file has changed. */
export function install() {
  if (changed('node_modules/.package-lock.json') >= changed('package-lock.json')) return
  console.log('Installing packages …')
  run('npm', 'ci', '--no-audit', '--no-fund', '--loglevel=error')
}

/** Builds the application when a source file is newer than the last build. */
export function build() {
  const sources = ['app', 'client', 'contract', 'vite.config.ts', 'package-lock.json']
  if (newest(sources) < changed('dist/index.html')) return
  console.log('Building …')
  node('node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn')
}

function newest(paths) {
  const times = paths.flatMap(path =>
    statSync(at(path)).isDirectory()
      ? readdirSync(at(path), { recursive: true }).map(file => changed(join(path, file)))
      : changed(path),
  )
  return Math.max(...times)
}

export function startServer(env = {}) {
  return spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, ...env },
  })
}

const browsers = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome']

/**
 * A Chromium to test with: the one of the setting, or the first on the path, where the one without windows is
 * the quickest. Debian's is installed when missing.
 */
export function chromium() {
  const found = process.env.ORBILANE_CHROMIUM || onPath(browsers)
  if (found) return found
  if (existsSync('/etc/debian_version') && process.getuid?.() === 0) {
    console.log('Installing Chromium …')
    run('apt-get', 'update', '-qq')
    run('apt-get', 'install', '-y', '-qq', browsers[0])
    return onPath(browsers)
  }
  throw new Error('The journeys need Chromium. Install it, or name it in ORBILANE_CHROMIUM.')
}

function onPath(names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.flatMap(name => folders.map(folder => join(folder, name))).find(file => existsSync(file))
}
