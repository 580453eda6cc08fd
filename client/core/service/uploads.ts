import type { StoredFile, UploadStep } from '../../../contract/fields.ts'
import { type Directive, problemWith } from '../../../contract/files.ts'
import { rootAddress } from './config.ts'
import { connected, question } from './connection.ts'
import { copyFor } from './pictures.ts'
import { ServiceError } from './press.ts'

/** What goes through one channel: the chosen file, or a smaller copy of a picture. */
export interface Copy {
  directive: Directive
  file: File
  /** What people call the file, whatever became of it. */
  filename: string
}

interface Watch {
  /** Ends the transfer when it aborts. */
  signal?: AbortSignal
  /** Hears how much has been sent, from 0 to 1. */
  onProgress?: (share: number) => void
}

/** Makes and checks all copies of a file. Throws with a text for people when one can't go its way. */
export const copiesFor = (chosen: File, steps: readonly UploadStep[]): Promise<Copy[]> =>
  Promise.all(
    steps.map(async step => {
      const file = await copyFor(step, chosen)
      const problem = problemWith(file, step.directive)
      if (problem) throw new Error(problem)
      return { directive: step.directive, file, filename: chosen.name }
    }),
  )

/** Stores the copies, and answers how records keep them. */
export async function store(copies: readonly Copy[], { signal, onProgress }: Watch = {}): Promise<StoredFile[]> {
  const total = copies.reduce((sum, { file }) => sum + file.size, 0)
  const stored: StoredFile[] = []
  let before = 0
  for (const { directive, file, filename } of copies) {
    const { type, size } = file
    const src = await keep(file, directive, signal, sent => onProgress?.((before + sent) / total))
    stored.push({ src, filename, type, size, directive })
    before += size
  }
  return stored
}

/** Both at once, for what is sent without a form. */
export const upload = async (chosen: File, ...steps: UploadStep[]) => store(await copiesFor(chosen, steps))

/** Begins anew whenever the line breaks on the way. Answers the file's address. */
async function keep(
  file: File,
  directive: Directive,
  signal: AbortSignal | undefined,
  onSent: (bytes: number) => void,
) {
  const { name, type, size } = file
  for (let times = 1; ; times++) {
    signal?.throwIfAborted()
    try {
      // What was pressed is done only once it is sent with its files.
      const src = await question('upload', directive, { name, type, size })
      signal?.throwIfAborted()
      await send(file, new URL(src, rootAddress()).href, signal, onSent)
      return src
    } catch (error) {
      if (!(error instanceof ServiceError && error.lost) || times === mostTimes) throw error
      do await new Promise(goOn => setTimeout(goOn, 1000))
      while (!connected.peek())
    }
  }
}

const mostTimes = 20
/** The file has to be announced anew. */
const unannounced = 403
/** In milliseconds: for an upload that doesn't move once the live connection has been made anew. */
const patience = 30_000

const send = (file: File, address: string, signal: AbortSignal | undefined, onSent: (bytes: number) => void) =>
  new Promise<void>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('PUT', address)
    let sent = 0
    request.upload.onprogress = event => {
      sent = event.loaded
      onSent(sent)
    }
    const lose = () => reject(new ServiceError({ text: 'The connection broke, so it was not stored.' }, true))
    request.onload = () => {
      if (request.status < 300) resolve()
      else if (request.status === unannounced) lose()
      else reject(new Error(request.responseText || 'The school’s server could not store it.'))
    }
    request.onerror = lose
    request.onabort = () => (signal?.aborted ? reject(signal.reason) : lose())
    signal?.addEventListener('abort', () => request.abort())
    // A line can die without a word to the browser. The live connection notices, and comes back on another.
    const stopWatching = connected.subscribe(isThere => {
      const before = sent
      if (isThere) setTimeout(() => sent === before && request.abort(), patience)
    })
    request.onloadend = stopWatching
    request.send(file)
  })
