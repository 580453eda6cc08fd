import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { settings } from '../settings.ts'

/** Lays a mail in the outbox folder, where whoever tries the system can read it. Nothing is sent. */
export async function sendMail(to: string, subject: string, text: string) {
  const folder = join(settings.data, 'outbox')
  await mkdir(folder, { recursive: true })
  const name = `${new Date().toISOString().replace(/[:.]/g, '-')}-${to.replace(/[^\w@.-]/g, '_')}.txt`
  await writeFile(join(folder, name), `To: ${to}\nSubject: ${subject}\n\n${text}\n`)
}
