/*
 * Runs the real build script in a temporary copy of the project and tells by its output whether it
 * built. The cases share that folder, so their order matters: each finds the build that the one
 * before left.
 */
import { execFileSync } from 'node:child_process'
import { cpSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'

/** A small project that builds as this one does. */
const root = mkdtempSync(join(tmpdir(), 'orbilane-'))
for (const name of ['scripts', 'vite.config.ts', 'package.json', 'package-lock.json'])
  cpSync(name, join(root, name), { recursive: true })
symlinkSync(join(process.cwd(), 'node_modules'), join(root, 'node_modules'))
// `build` reads the times of all three and would throw if one were missing.
for (const name of ['app', 'client', 'contract']) mkdirSync(join(root, name))
/**
 * Writing the same text again counts as a change, as `build` compares times and not contents.
 */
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
  // The copied script takes the folder above its own as the root, so it builds the copy. A failing
  // build throws here.
  const said = execFileSync(process.execPath, ['-e', script], { cwd: root, env: { ...process.env, ...env } })
  expect(`${said}`.includes('Building')).toBe(isBuilding)
})
