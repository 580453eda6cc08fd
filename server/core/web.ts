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
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
}

const compressions = {
  br: (body: Buffer) => promisify(brotliCompress)(body, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: promisify(gzip) as (body: Buffer) => Promise<Buffer>,
}

const compressed = new Map<string, Promise<Buffer>>()

/** A folder whose files can be fetched, and the beginning of their addresses. */
export interface Served {
  at: string
  folder: string
  /** Stands in for whatever is no file: every address of the application is the same page. */
  otherwise?: string
}

/** Serves files by name from the first folder whose beginning fits. */
export async function serveFiles(served: Served[], request: IncomingMessage, response: ServerResponse) {
  if (request.method !== 'GET' && request.method !== 'HEAD') return void response.writeHead(405).end()
  const path = decodeURI(new URL(request.url ?? '/', 'http://localhost').pathname)
  const { at, folder, otherwise } = served.find(each => path.startsWith(each.at))!
  const wanted = join(folder, normalize(path.slice(at.length - 1)))
  const isFile = wanted.startsWith(folder) && existsSync(wanted) && statSync(wanted).isFile()
  if (!isFile && (extname(path) || !otherwise))
    return void response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found')

  const file = isFile ? wanted : join(folder, otherwise!)
  const type = types[extname(file)] ?? 'application/octet-stream'
  const headers: Record<string, string> = {
    'content-type': type,
    // Bundle files bear their content's hash in the name; everything else is asked for again.
    'cache-control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    'x-content-type-options': 'nosniff',
    // The phone shell fetches from an address of its own.
    'access-control-allow-origin': '*',
  }
  const accepted = String(request.headers['accept-encoding'] ?? '')
  const way = /^(text|application\/(json|manifest))|svg/.test(type)
    ? (['br', 'gzip'] as const).find(each => accepted.includes(each))
    : undefined
  if (!way) {
    response.writeHead(200, { ...headers, 'content-length': String(statSync(file).size) })
    return void createReadStream(file).pipe(response)
  }
  const key = `${way} ${file} ${statSync(file).mtimeMs}`
  const body = compressed.get(key) ?? readFile(file).then(compressions[way])
  compressed.set(key, body)
  response.writeHead(200, { ...headers, 'content-encoding': way, vary: 'accept-encoding' }).end(await body)
}
