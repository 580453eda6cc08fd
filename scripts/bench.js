import { chromium, install, node } from './prepare.js'

/** How many seconds it takes. */
function timed(...args) {
  const start = performance.now()
  node(...args)
  return ((performance.now() - start) / 1000).toFixed(1)
}

install()
process.env.TYPES = timed('node_modules/typescript/bin/tsc', '-p', '.')
process.env.BUILD = timed('node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn')
process.env.ORBILANE_CHROMIUM = chromium()
node('--import', 'tsx', 'test/bench.ts')
