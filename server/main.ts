import { mkdirSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { Server } from 'socket.io'
import parser from 'socket.io-msgpack-parser'
import { signIns } from './accounts/sample.ts'
import { Connection } from './core/connection.ts'
import { answerFile, filesFolder } from './core/files.ts'
import { Store } from './core/store.ts'
import { serveApp } from './core/web.ts'
import * as features from './features.ts'
import { fillSample } from './sample/fill.ts'
import { address, settings } from './settings.ts'
import { keepFigures } from './setup/figures.ts'
import { answerTexts } from './texts/tables.ts'

mkdirSync(filesFolder, { recursive: true })
const store = new Store(settings.data)
if (store.empty) await fillSample(store)
await keepFigures(store)

function answer(request: IncomingMessage, response: ServerResponse) {
  if (request.url?.startsWith('/files/')) return answerFile(request, response)
  if (request.url?.startsWith('/texts/')) return answerTexts(request, response)
  return serveApp(settings.app, request, response)
}

// A film from a phone takes its time on a slow line.
const server = createServer({ requestTimeout: 3_600_000 }, (request, response) => {
  answer(request, response).catch(error => {
    console.error(error)
    if (!response.headersSent) response.writeHead(500)
    response.end()
  })
})

const connections = new Set<Connection>()
const live = new Server(server, {
  path: '/live',
  parser,
  serveClient: false,
  pingInterval: 10_000,
  pingTimeout: 8_000,
  maxHttpBufferSize: 20e6,
  // Phones and `npm run dev` come from addresses of their own; nothing rests on cookies.
  cors: { origin: true },
})
live.on('connection', socket => {
  const connection = new Connection(socket, store, features)
  connections.add(connection)
  socket.on('disconnect', () => connections.delete(connection))
})
store.onChange(changes => {
  for (const connection of connections) connection.hear(changes)
})

server.listen(settings.port, settings.host, () => {
  console.log(
    `\nOrbilane is at ${address()}\n\nSign in as ${signIns}.\nThe password is ${settings.password} for all of them.\n`,
  )
})

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, () => {
    live.close()
    store.close().then(() => process.exit(0))
  })
