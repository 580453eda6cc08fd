/*
 * Answers HTTP requests with files from a folder, or with a text that the caller supplies. A path
 * is first matched to a file, or else to the index page. Its content type then decides the way
 * out: texts go through compression and are kept in memory, other files are streamed from disk as
 * they are.
 */
import { createReadStream, existsSync, statSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
}

const compressions = {
  // Below Brotli's highest quality, 11, which takes far longer for a little less size.
  br: (body: Buffer) => promisify(brotliCompress)(body, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: promisify(gzip) as (body: Buffer) => Promise<Buffer>,
}

/**
 * Holds promises, not finished buffers, so requests that come while a text is still being
 * compressed wait for the same work.
 */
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
  /**
   * A function, so that nothing is read when the compressed text is already kept.
   */
  read: () => Promise<Buffer>
}

/** Answers with a text, compressed where the asker takes that. */
export async function sendText(request: IncomingMessage, response: ServerResponse, { name, version, read }: Text) {
  const accepted = String(request.headers['accept-encoding'] ?? '')
  // The order here decides, not the asker's: "gzip, deflate, br" gets br.
  const way = (['br', 'gzip'] as const).find(each => accepted.includes(each))
  // Without a version the key stays the same, so such a text must not change under its name while
  // the server runs.
  const key = `${way} ${name} ${version}`
  const body = way ? (compressed.get(key) ?? read().then(compressions[way])) : read()
  if (way) compressed.set(key, body)
  const content = await body
  // Written only after the body is there, so a failed read has not yet sent a 200. Vary goes out
  // uncompressed too, to keep caches from giving one asker's encoding to another.
  response.writeHead(200, { ...headersFor(name), ...(way && { 'content-encoding': way }), vary: 'accept-encoding' })
  response.end(content)
}

/** Serves the built client from its folder. Every address of the application is the same page. */
export async function serveApp(folder: string, request: IncomingMessage, response: ServerResponse) {
  if (request.method !== 'GET' && request.method !== 'HEAD') return void response.writeHead(405).end()
  const path = decodeURI(new URL(request.url ?? '/', 'http://localhost').pathname)
  const wanted = join(folder, normalize(path))
  const isFile = wanted.startsWith(folder) && existsSync(wanted) && statSync(wanted).isFile()
  // A missing "/assets/old.js" gets a 404, not a page that would be taken for a script;
  // "/messages/5" has no extension and gets the page.
  if (!isFile && extname(path)) return void response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found')

  // From here on the headers follow the file served, so "/messages/5" goes out as HTML and is
  // asked for again each time.
  const name = isFile ? path : '/index.html'
  const file = join(folder, name)
  const { size, mtimeMs } = statSync(file)
  const headers = headersFor(name)
  // Images such as PNG and fonts in WOFF2 are compressed already; SVG is text and matches by its
  // name.
  if (/^(text|application\/(json|manifest))|svg/.test(headers['content-type']))
    return sendText(request, response, { name, version: mtimeMs, read: () => readFile(file) })
  response.writeHead(200, { ...headers, 'content-length': String(size) })
  createReadStream(file).pipe(response)
}
