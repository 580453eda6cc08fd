import { build, install, startServer } from './prepare.js'

install()
build()
const server = startServer()
const endings = ['SIGINT', 'SIGTERM']
for (const signal of endings) process.on(signal, () => server.kill(signal))
server.on('exit', (code, signal) => {
  // Whoever is ended by the system can't say so.
  if (signal && !endings.includes(signal))
    console.error(`\nThe system has ended the server: ${signal}.${hints[signal] ?? ''}\n`)
  // A terminal's Ctrl-C reaches it by itself as well, and the second signal cuts its own end short.
  process.exit(endings.includes(signal) ? 0 : (code ?? 1))
})

const hints = {
  SIGBUS: ' The disk is full, or the records were cut short: make room, or put a copy of the data folder back.',
  SIGKILL: ' Perhaps the machine had no memory left.',
}
