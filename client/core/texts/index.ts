import { signal } from '@preact/signals'
import type { English } from '../../../contract/texts/index.ts'
import { rootAddress } from '../service/config.ts'

/** The text itself where it is the key's, else what to do about it: the compiler prints that. */
type TextOf<Key extends string, Text extends string> =
  English extends Record<Key, infer Listed extends string>
    ? Text extends Listed
      ? Text
      : `contract/texts has ${Key}: '${Listed}'. Mend that line or this use, whichever is wrong.`
    : `contract/texts lacks this key. Add ${Key}: '${Text}' beside its family.`

type Table = Partial<Record<string, string>>

const chosen = signal<Table>({})

/** What the translations that were drawn say in English. Two texts may share one: the last that was drawn counts. */
const originals = new Map<string, string>()

/** Names by its title what outlives a change of the language. Ask when the title is new, and keep the answer. */
export const inEnglish = (text: string) => originals.get(text) ?? text

/**
 * The text in the current language, or in English where the language lacks it. Call it while drawing: a table at the
 * top of a file would keep the language of its first moment, so make that a function.
 */
export const _ = <Key extends string, Text extends string>(key: Key, english: TextOf<Key, Text>): string => {
  const text = chosen.value[key]
  if (text === undefined) return english
  originals.set(text, english)
  return text
}

/** Switches every text on every screen. A language's table is fetched the first time it is chosen. */
export async function setLanguage(code: string) {
  const table = code === 'en' ? {} : await fetchTable(code)
  chosen.value = table
  if (globalThis.document) document.documentElement.lang = standardCodes[code] ?? code
}

/** Where the service's code for a language is not the one that browsers and screen readers know. */
const standardCodes: Table = { hn: 'hi', jp: 'ja', tl: 'te' }

const fetched = new Map<string, Promise<Table>>()

function fetchTable(code: string): Promise<Table> {
  const table = fetched.get(code) ?? fetch(`${rootAddress()}texts/${code}.json`).then(readTable)
  fetched.set(code, table)
  // A table that could not be fetched is asked for again next time.
  table.catch(() => fetched.delete(code))
  return table
}

async function readTable(answer: Response): Promise<Table> {
  if (!answer.ok) throw new Error('The texts of this language are not available.')
  return answer.json()
}
