import { spawn } from 'node:child_process'
import { install, root } from './prepare.js'

// The page with hot reload at Vite's address; the server starts anew when its files change.
install()
process.env.NODE_ENV = 'development'
const { createServer } = await import('vite')
const page = await createServer({ logLevel: 'warn' })
// Its own watching begins in `app`, so it would miss a file that is imported before it is written.
page.watcher.add(['client', 'contract'].map(folder => root + folder))
await page.listen()
const [address] = page.resolvedUrls.local
process.env.ORBILANE_ADDRESS ||= address.replace(/\/$/, '')
const args = [
  'node_modules/tsx/dist/cli.mjs',
  'watch',
  '--clear-screen=false',
  '--include={server,contract}/**/*.ts',
  'server/main.ts',
]
const server = spawn(process.execPath, args, { cwd: root, stdio: 'inherit' })
for (const signal of ['SIGINT', 'SIGTERM'])
  process.on(signal, () => {
    // Vite ends this process too, and would call that a failure.
    process.exitCode = 0
    server.kill(signal)
  })
server.on('exit', code => process.exit(process.exitCode ?? code ?? 1))
