import { header } from './header.ts'
import { mainscreen } from './mainscreen.ts'
import { screens } from './screens.ts'
import { stdHome } from './stdHome.ts'

export const parts = [header, mainscreen, screens, stdHome]

/**
 * Every text that follows the language, by its key. The client takes only the type: each use bears its own English, and
 * the compiler holds the two together. The server makes the tables of the other languages from it.
 */
export const english = { ...header, ...mainscreen, ...screens, ...stdHome }

export type English = typeof english
