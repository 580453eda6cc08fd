import { header } from './header.ts'
import { mainscreen } from './mainscreen.ts'
import { menus } from './menus.ts'
import { screens } from './screens.ts'
import { stdHome } from './stdHome.ts'

export const parts = [header, mainscreen, menus, screens, stdHome]

/**
 * Every text that follows the language, by its key. The client takes only the type, and the menus' texts: each other
 * use bears its own English, and the compiler holds the two together. The server makes the tables of the other languages from it.
 */
export const english = { ...header, ...mainscreen, ...menus, ...screens, ...stdHome }

export type English = typeof english
