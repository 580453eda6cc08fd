/*
 * Starts the server: it opens the store under the rules of the features, sets up their daily work,
 * and then serves pages and live connections through one HTTP server. The features supply the
 * rules, daily tasks, start hooks and pages, so a new one needs no change here. Listening comes
 * last, when the store is open and the handlers are in place.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { Server } from 'socket.io'
import { eachDay } from './core/eachDay.ts'
import { numberDevice } from './core/signIn/devices.ts'
import { Connection } from './core/wire/connection.ts'
import { answerFile, filesFolder } from './core/wire/files.ts'
import { Hub } from './core/wire/hub.ts'
import { keepNamedFiles } from './core/wire/namedFiles.ts'
import { paced } from './core/wire/pacing.ts'
import { boundedParser } from './core/wire/packets.ts'
import { forgetPresses } from './core/wire/press.ts'
import { byName, serviceOf } from './core/wire/service.ts'
import { serveApp } from './core/wire/web.ts'
import { features } from './features.ts'
import { openFolder } from './folder.ts'
import { forgetNotices } from './messages/forgetting.ts'
import { whoCanSignIn } from './sample/fill.ts'
import { address, giveUp, settings } from './settings.ts'
import { answerTexts } from './texts/tables.ts'

const service = serviceOf(features)
const store = await openFolder(service.rules)
const hub = new Hub(store)
const tidyFiles = keepNamedFiles(store, filesFolder())
await eachDay(async () => {
  // Each daily task is a change of its own with its own catch, so one that fails doesn't keep the
  // next from running.
  for (const { daily } of features) if (daily) await store.change(() => daily(store)).catch(console.error)
  hub.renew()
  tidyFiles()
  forgetPresses(store).catch(console.error)
  forgetNotices(store).catch(console.error)
})
for (const { start } of features) start?.(store)

const pages = [...byName([{ '/files/': answerFile, '/texts/': answerTexts }, ...features.map(each => each.pages)])]

function answer(request: IncomingMessage, response: ServerResponse) {
  // The first beginning that fits wins. A path that fits none, or a missing one, goes to the app.
  const [, page] = pages.find(([beginning]) => request.url?.startsWith(beginning)) ?? []
  return page ? page(request, response, store) : serveApp(settings.app, request, response)
}

// A film from a phone takes its time on a slow line.
const server = createServer({ requestTimeout: 3_600_000 }, (request, response) => {
  answer(request, response).catch(error => {
    console.error(error)
    // Once the headers are out the status can't change any more; then the answer is just ended.
    if (!response.headersSent) response.writeHead(500)
    response.end()
  })
})

/**
 * With a ping after 10 seconds and 8 to answer it, a silent connection is dropped after some 18
 * seconds.
 */
const patience = 8000
const live = new Server(server, {
  path: '/live',
  parser: boundedParser,
  serveClient: false,
  pingInterval: 10_000,
  pingTimeout: patience,
  wsEngine: paced(patience),
  // A list of thousands shrinks to a seventh.
  perMessageDeflate: { threshold: 16_384, serverNoContextTakeover: true, clientNoContextTakeover: true },
  maxHttpBufferSize: 20e6,
  // Phones and `npm run dev` come from addresses of their own; no right rests on cookies.
  cors: { origin: true },
})
live.engine.on('initial_headers', numberDevice)
live.on('connection', socket => new Connection(socket, store, service, hub))

const signIns = await whoCanSignIn(store)
// `listen` reports failure by this event, not by throwing, so the handler has to stand before the
// call.
server.once('error', ({ code, message }: NodeJS.ErrnoException) =>
  giveUp(
    {
      EADDRINUSE: `ORBILANE_PORT: something else listens at port ${settings.port} already.`,
      EACCES: `ORBILANE_PORT: this account may not listen at port ${settings.port}.`,
    }[code!] ?? `ORBILANE_HOST: the server can’t listen at “${settings.host}”. ${message}`,
  ),
)
server.listen(settings.port, settings.host, () => console.log(`\nOrbilane is at ${address()}\n\n${signIns}\n`))

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, () => {
    // Connections close first, and the exit waits until the store has closed.
    live.close()
    store.close().then(() => process.exit(0))
  })
