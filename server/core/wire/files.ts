import { randomBytes } from 'node:crypto'
import { createReadStream, createWriteStream, existsSync, renameSync, statSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { settings } from '../../settings.ts'
import { wrong } from '../rights/refusals.ts'

/**
 * What people upload, a file on disk each. Its address is "/files/ID/NAME". The id is the server's own, nobody guesses it,
 * and it alone finds the file; the name is for whoever saves it.
 */
const place = /^\/files\/([\w-]+)\/([^/]+)$/
export const filesFolder = () => join(settings.data, 'files')
export const fileOf = (id: string) => join(filesFolder(), id)
export const addressOf = (id: string, name: string) =>
  `/files/${id}/${encodeURIComponent(name.replace(/^\.+|[/\\]/g, '_'))}`

/** Sizes of the files that were announced and have yet to arrive, by id. */
const expected = new Map<string, number>()
const hour = 3_600_000

const newId = () => randomBytes(16).toString('base64url')

/** The address to which the bytes of an announced file go. It takes them once. */
export function expectFile(name: string, size: number): string {
  const id = newId()
  expected.set(id, size)
  setTimeout(() => expected.delete(id), hour).unref()
  return addressOf(id, name)
}

export const isStored = (address: string) => {
  const [, id] = address.match(place) ?? []
  return !!id && existsSync(fileOf(id))
}

/** What stands elsewhere can be exchanged once it was approved or marked, and whoever has it there knows who looks at it. */
export function assertStored(addresses: (string | null | undefined)[]) {
  if (addresses.some(each => each && !isStored(each)))
    throw wrong('A file is not stored at the school. Please add it again.')
}

/** Takes a file in or gives it out. */
export async function answerFile(request: IncomingMessage, response: ServerResponse) {
  // The phone shell comes from an address of its own.
  response.setHeader('access-control-allow-origin', '*')
  const [, id, name] = new URL(request.url!, 'http://localhost').pathname.match(place) ?? []
  if (!id || !name) return refuse(response, 404, 'There is no such file.')
  if (request.method === 'PUT') return take(id, request, response)
  if (request.method === 'GET' || request.method === 'HEAD') return give(id, name, request, response)
  if (request.method !== 'OPTIONS') return refuse(response, 405, 'Files are only stored and fetched.')
  response
    .writeHead(204, { 'access-control-allow-methods': 'GET, PUT', 'access-control-allow-headers': 'content-type' })
    .end()
}

const refuse = (response: ServerResponse, status: number, text: string) =>
  void response.writeHead(status, { 'content-type': 'text/plain; charset=utf-8' }).end(text)

/**
 * Keeps a file. Once the sender hears so, it is on the disk. Until it is whole it has another id: some browsers send what broke
 * off once more by themselves, perhaps before it shows here that it did.
 */
async function take(id: string, request: IncomingMessage, response: ServerResponse) {
  const size = expected.get(id)
  if (size === undefined) return refuse(response, 403, 'This file was not announced, or too long ago.')
  const part = fileOf(newId())
  try {
    // The sender stays on the line, to be told when the disk doesn't take it.
    const chunks = request.iterator({ destroyOnReturn: false })
    await pipeline(whole(chunks, size), createWriteStream(part, { flush: true }))
    if (!expected.delete(id)) throw new Error('It is here already.')
    renameSync(part, fileOf(id))
  } catch (error) {
    const { message, syscall, code } = error as NodeJS.ErrnoException
    console.warn('An upload ended early:', message)
    await rm(part, { force: true })
    // Another attempt helps against nothing but a broken line.
    if (!syscall) return void response.destroy()
    request.resume()
    const why = code === 'ENOSPC' ? 'The school’s disk is full' : 'The school’s server can’t write to its disk'
    return refuse(response, 507, `${why}. This file was not stored.`)
  }
  response.writeHead(201).end()
}

async function* whole(chunks: AsyncIterable<Buffer>, size: number) {
  let missing = size
  for await (const chunk of chunks) {
    missing -= chunk.length
    if (missing < 0) break
    yield chunk
  }
  if (missing) throw new Error('This is not the file that was announced.')
}

/** What browsers may open. Whatever such a file really holds, it can't run; anything else they only save. */
export const shown: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.mp4': 'video/mp4',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.m4v': 'video/mp4',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.m4a': 'audio/mp4',
  '.ogg': 'audio/ogg',
  '.pdf': 'application/pdf',
  '.txt': 'text/plain; charset=utf-8',
}

/** The type under which a file is shown; nothing for one that is only saved. */
export const typeOf = (name: string) => shown[extname(name).toLowerCase()]

async function give(id: string, name: string, request: IncomingMessage, response: ServerResponse) {
  const file = fileOf(id)
  if (!existsSync(file)) return refuse(response, 404, 'There is no such file.')
  const { size } = statSync(file)
  const type = typeOf(name)
  const part = partOf(request.headers.range, size)
  if (part === 'none') {
    response.setHeader('content-range', `bytes */${size}`)
    return refuse(response, 416, 'The file has no such part.')
  }
  const { start, end } = part ?? { start: 0, end: size - 1 }
  response.writeHead(part ? 206 : 200, {
    'content-type': type ?? 'application/octet-stream',
    ...(!type && { 'content-disposition': 'attachment' }),
    'x-content-type-options': 'nosniff',
    'content-length': end - start + 1,
    'accept-ranges': 'bytes',
    ...(part && { 'content-range': `bytes ${start}-${end}/${size}` }),
    'cache-control': 'private, max-age=31536000, immutable',
  })
  if (request.method === 'HEAD') return void response.end()
  // Whoever moves on within a video hangs up on what was on its way.
  await pipeline(createReadStream(file, { start, end }), response).catch(() => {})
}

/** The part of a file that a request asks for: first and last byte; undefined for all of it. */
export function partOf(range: string | undefined, size: number): { start: number; end: number } | 'none' | undefined {
  const [, from, to] = range?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!from && !to) return undefined
  const start = from ? Number(from) : Math.max(0, size - Number(to))
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  return start > end ? 'none' : { start, end }
}
