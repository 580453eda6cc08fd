import { signal } from '@preact/signals'
import { rootAddress } from '../config.ts'
import type header from './english/header.json'
import type mainscreen from './english/mainscreen.json'
import type screens from './english/screens.json'
import type stdHome from './english/stdHome.json'

/** Every text that follows the language, by the key that a screen names it with. */
export type TextKey = keyof typeof header | keyof typeof mainscreen | keyof typeof screens | keyof typeof stdHome

type Table = Partial<Record<string, string>>

const english = signal<Table>({})
const chosen = signal<{ code: string; table: Table }>({ code: 'en', table: {} })

let here = false

/** The English table comes beside the first screens' code; nothing to wait for when it is here. */
export const loadTexts = (): Promise<void> | undefined =>
  here
    ? undefined
    : import('./english.ts').then(({ texts }) => {
        english.value = texts
        here = true
      })

/** The text in the current language, or in English where the language lacks it. */
export const _ = (key: TextKey, inEnglish?: string): string =>
  chosen.value.table[key] ?? inEnglish ?? english.value[key] ?? ''

export const language = () => chosen.value.code

/** Switches every text on every screen. A language's table is fetched the first time it is chosen. */
export async function setLanguage(code: string) {
  const table = code === 'en' ? {} : await fetchTable(code)
  chosen.value = { code, table }
}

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
