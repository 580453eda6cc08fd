import { build, chromium, install, node } from './prepare.js'

install()
node('node_modules/typescript/bin/tsc', '-p', '.')
node('node_modules/@biomejs/biome/bin/biome', 'ci', '--error-on-warnings', '.')
node('node_modules/vitest/vitest.mjs', 'run')
build()
process.env.ORBILANE_CHROMIUM = chromium()
node('node_modules/vitest/vitest.mjs', 'run', '--config', 'test/vitest.config.ts')
