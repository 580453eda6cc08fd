import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

/** What lies in the outbox of a data folder for a recipient, the newest first. */
export function lettersIn(data: string, recipient: string) {
  const outbox = join(data, 'outbox')
  return (existsSync(outbox) ? readdirSync(outbox).sort().reverse() : []).flatMap(name => {
    const [head = '', body = ''] = readFileSync(join(outbox, name), 'utf8').split(/\n\n(.*)\n$/s)
    const header = (name: string) => head.match(new RegExp(`^${name}: (.*)`, 'm'))?.[1]
    if (!(header('Bcc') ?? header('To'))?.split(', ').includes(recipient)) return []
    return { by: header('By'), subject: header('Subject'), body, header }
  })
}
