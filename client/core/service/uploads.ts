import type { StoredFile, UploadStep } from '../../../contract/fields.ts'
import { type Directive, problemWith } from '../../../contract/files.ts'
import { rootAddress } from './config.ts'
import { call } from './connection.ts'
import { copyFor } from './pictures.ts'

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
    const { name, type, size } = file
    const src = await call('upload', directive, { name, type, size })
    signal?.throwIfAborted()
    await send(file, new URL(src, rootAddress()).href, signal, sent => onProgress?.((before + sent) / total))
    stored.push({ src, filename, type, size, directive })
    before += size
  }
  return stored
}

/** Both at once, for what is sent without a form. */
export const upload = async (chosen: File, ...steps: UploadStep[]) => store(await copiesFor(chosen, steps))

const send = (file: File, address: string, signal: AbortSignal | undefined, onSent: (bytes: number) => void) =>
  new Promise<void>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('PUT', address)
    request.upload.onprogress = event => onSent(event.loaded)
    request.onload = () => {
      if (request.status < 300) resolve()
      else reject(new Error(request.responseText || 'The school’s server could not store it.'))
    }
    request.onerror = () => reject(new Error('The connection broke, so it was not stored.'))
    request.onabort = () => reject(signal!.reason)
    signal?.addEventListener('abort', () => request.abort())
    request.send(file)
  })
