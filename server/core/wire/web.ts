import { createReadStream, existsSync, statSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, posix } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import { shown } from './files.ts'

const types: Record<string, string> = {
  ...shown,
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
}

const compressions = {
  br: (body: Buffer) => promisify(brotliCompress)(body, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: promisify(gzip) as (body: Buffer) => Promise<Buffer>,
}

const compressed = new Map<string, Promise<Buffer>>()

const headersFor = (name: string) => ({
  'content-type': types[extname(name)] ?? 'application/octet-stream',
  // Bundle files bear their content's hash in the name; everything else is asked for again.
  'cache-control': name.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
  'x-content-type-options': 'nosniff',
  // The phone shell fetches from an address of its own.
  'access-control-allow-origin': '*',
})

interface Text {
  name: string
  /** What is compressed once is kept until this changes. */
  version?: number
  read: () => Promise<Buffer>
}

/** Answers with a text, compressed where the asker takes that. */
export async function sendText(request: IncomingMessage, response: ServerResponse, { name, version, read }: Text) {
  const accepted = String(request.headers['accept-encoding'] ?? '')
  const way = (['br', 'gzip'] as const).find(each => accepted.includes(each))
  const key = `${way} ${name} ${version}`
  const body = way ? (compressed.get(key) ?? read().then(compressions[way])) : read()
  if (way) compressed.set(key, body)
  const content = await body
  response.writeHead(200, { ...headersFor(name), ...(way && { 'content-encoding': way }), vary: 'accept-encoding' })
  response.end(content)
}

/** Serves the built client from its folder. Every address of the application is the same page. */
export async function serveApp(folder: string, request: IncomingMessage, response: ServerResponse) {
  if (request.method !== 'GET' && request.method !== 'HEAD') return void response.writeHead(405).end()
  const path = pathOf(request)
  const wanted = join(folder, path)
  const isFile = wanted.startsWith(folder) && existsSync(wanted) && statSync(wanted).isFile()
  // A dot doesn't make an address a file's: a class may be called "Jr. KG".
  if (!isFile && extname(path) in types)
    return void response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found')

  const name = isFile ? path : '/index.html'
  const file = join(folder, name)
  const { size, mtimeMs } = statSync(file)
  const headers = headersFor(name)
  if (/^(text|application\/(json|manifest))|svg/.test(headers['content-type']))
    return sendText(request, response, { name, version: mtimeMs, read: () => readFile(file) })
  response.writeHead(200, { ...headers, 'content-length': String(size) })
  // Whoever leaves the page hangs up on what was on its way.
  await pipeline(createReadStream(file), response).catch(() => {})
}

/** In one spelling, or each new one would be compressed and kept anew. What can't be read names no file. */
function pathOf({ url = '/' }: IncomingMessage) {
  try {
    return posix.join('/', decodeURI(url.split('?')[0]!))
  } catch {
    return '/'
  }
}
