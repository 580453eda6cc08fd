/*
 * Installs packages, then checks types, style and unit tests, builds in test mode and runs a
 * second suite; the first failure ends it.
 */
import { install, node } from './prepare.js'

install()
node('node_modules/typescript/bin/tsc', '-p', '.')
node('node_modules/@biomejs/biome/bin/biome', 'ci', '--error-on-warnings', '.')
node('node_modules/vitest/vitest.mjs', 'run')
node('node_modules/vite/bin/vite.js', 'build', '--mode', 'test', '--logLevel', 'warn')
node('node_modules/vitest/vitest.mjs', 'run', '--config', 'test/vitest.config.ts')
