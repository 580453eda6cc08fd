import type { IncomingMessage, ServerResponse } from 'node:http'

/** What a browser sent: the form that it posted, or else the query of the address. */
export async function formOf(request: IncomingMessage) {
  if (request.method !== 'POST') return new URL(request.url ?? '', 'http://localhost').searchParams
  let body = ''
  for await (const part of request) if (body.length < 10_000) body += part
  return new URLSearchParams(body)
}

export function sendTo(response: ServerResponse, path: string, query: Record<string, string>) {
  response.writeHead(303, { location: `${path}?${new URLSearchParams(query)}`, 'cache-control': 'no-store' }).end()
}
