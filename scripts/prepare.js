import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

// Plain JavaScript: this runs before anything is installed.

export const root = fileURLToPath(new URL('..', import.meta.url))
const at = path => join(root, path)
const changed = path => (existsSync(at(path)) ? statSync(at(path)).mtimeMs : 0)

/** Ends with a command that fails, and that has said why. */
function run(command, ...args) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: 'inherit' })
  if (error) console.error(`${command} can’t be run: ${error.message}`)
  if (status !== 0) process.exit(status ?? 1)
}
export const node = (...args) => run(process.execPath, ...args)

/** Installs packages on a fresh clone, and again when the lock file has changed. */
export function install() {
  // Under NODE_ENV=production npm leaves out what builds.
  const builds = existsSync(at('node_modules/vite'))
  if (builds && changed('node_modules/.package-lock.json') >= changed('package-lock.json')) return
  console.log('Installing packages …')
  run('npm', 'ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error')
}

/** Builds the application unless the last build is whole, newer than its sources and made for the settings of now. */
export function build() {
  const sources = ['app', 'client', 'contract', 'vite.config.ts', 'package-lock.json']
  if (newest(sources) < changed(stamp) && isForSettings()) return
  console.log('Building …')
  node('node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn')
}

/** The last file of a build: the settings that went into it. */
const stamp = 'dist/settings.json'

function isForSettings() {
  try {
    const used = Object.entries(JSON.parse(readFileSync(at(stamp), 'utf8')))
    return used.every(([name, value]) => (process.env[name] ?? '') === value)
  } catch {
    // A full disk has cut it short.
    return false
  }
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
