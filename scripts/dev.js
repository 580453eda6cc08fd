import { spawn } from 'node:child_process'
import { install, root } from './prepare.js'

// The page with hot reload at Vite's address; the server starts anew when its files change.
install()
process.env.NODE_ENV = 'development'
const watched = [
  ['node_modules/tsx/dist/cli.mjs', 'watch', '--clear-screen=false', 'server/main.ts'],
  ['node_modules/vite/bin/vite.js'],
].map(args => spawn(process.execPath, args, { cwd: root, stdio: 'inherit' }))
for (const one of watched)
  one.on('exit', code => {
    for (const other of watched) other.kill()
    process.exit(code ?? 0)
  })
