import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { english } from '../../contract/texts/index.ts'
import { sendText } from '../core/wire/web.ts'

type Texts = Record<string, string>

export const languages = ['ta', 'kn', 'hn', 'jp', 'tl']

/**
 * A language's translations by their English, not by key: a text that is changed can't keep the translation of what it
 * said before. A word with two meanings has a second entry for the key that means the other, "skl1_1: Vision".
 */
export const translationsOf = async (code: string): Promise<Texts> =>
  JSON.parse(await readFile(new URL(`./${code}.json`, import.meta.url), 'utf8'))

/** The table that clients ask for, by key. What nobody has translated is left out, and shows in English. */
export function tableOf(texts: Texts, translations: Texts): Texts {
  const known = new Map(Object.entries(translations))
  return Object.fromEntries(
    Object.entries(texts).flatMap(([key, text]) => {
      const translated = known.get(`${key}: ${text}`) ?? known.get(text)
      return translated ? [[key, translated]] : []
    }),
  )
}

export async function answerTexts(request: IncomingMessage, response: ServerResponse) {
  const code = languages.find(each => request.url === `/texts/${each}.json`)
  if (!code) return void response.writeHead(404).end()
  const table = async () => Buffer.from(JSON.stringify(tableOf(english, await translationsOf(code))))
  await sendText(request, response, { name: `${code}.json`, read: table })
}
