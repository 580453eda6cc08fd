import type { ComponentType } from 'preact'
import inlogin from './accounts/signIn/inlogin.tsx'
import { bring, type Hindrance } from './core/navigation/lateCode.ts'
import { account } from './core/service/connection.ts'
import { whenIdle } from './core/work/idle.ts'

type Screen = ComponentType<Record<string, unknown>>
export interface Module {
  default: Screen
}

/**
 * Files that begin with a small letter are screens, and bear their names; the others are parts of screens. Where people
 * begin is known from the start, since the list of all files is longer than the code of these screens.
 */
const first = import.meta.glob<Module>([
  './home/{schlHome,dash1}.tsx',
  './accounts/signIn/skllogin.tsx',
  './website/skl{2,mini}.tsx',
])

/** By the name of their file. */
const loaded = new Map<string, Screen>([['inlogin', inlogin]])

/** A few screens have names that begin with a capital; their files don't. */
const fileOf = (name: string) => name[0]!.toLowerCase() + name.slice(1)
const fileAt = (path: string) => path.slice(path.lastIndexOf('/') + 1, -'.tsx'.length)
const folderAt = (path: string) => path.slice(0, path.lastIndexOf('/'))

/** The screen of that name, if its code is here already. */
export const screenNamed = (name: string) => loaded.get(fileOf(name))

/** Brings the code of these screens, and tells what holds it up; nothing to wait for when it is here. */
export function loadScreens(names: string[], tell?: (why: Hindrance) => void): Promise<unknown> | undefined {
  const missing = names.filter(name => !screenNamed(name))
  return missing.length ? bring(() => Promise.all(missing.map(load)), tell) : undefined
}

const allFiles = () => import('./screenFiles.ts').then(({ files }) => files)

async function load(name: string) {
  const file = fileOf(name)
  const among = (files: typeof first) => Object.entries(files).find(([path]) => fileAt(path) === file)
  const [path, code] = among(first) ?? among(await allFiles())!
  loaded.set(file, (await code()).default)
  if (account.peek()) whenIdle(() => fetchFolder(folderAt(path)))
}

const fetched = new Set<string>()

/** Whoever works with one screen of a folder will want the others: their code is fetched while nothing else is to do. */
async function fetchFolder(folder: string) {
  if (fetched.has(folder)) return
  fetched.add(folder)
  for (const [path, code] of Object.entries(await bring(allFiles)))
    if (folderAt(path) === folder && !loaded.has(fileAt(path)))
      code().then(
        module => loaded.set(fileAt(path), module.default),
        () => fetched.delete(folder),
      )
}
