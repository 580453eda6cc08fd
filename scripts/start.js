import { build, install, startServer } from './prepare.js'

install()
build()
const server = startServer()
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal))
server.on('exit', code => process.exit(code ?? 0))
