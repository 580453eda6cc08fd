import { type ComponentType, h } from 'preact'
import inlogin from './accounts/inlogin.tsx'
import { account } from './core/connection.ts'
import { whenIdle } from './core/idle.ts'

type Screen = ComponentType<Record<string, unknown>>
export interface Module {
  default: Screen
}

/**
 * Files that begin with a small letter are screens, and bear their names; the others are parts of screens. Where everybody
 * begins is known from the start: the list of all files is longer than the code of these screens.
 */
const first = import.meta.glob<Module>([
  './{accounts,home,shell}/[a-z]*.tsx',
  './website/skl{2,mini}.tsx',
  '!./accounts/inlogin.tsx',
  '!./*/*.test.tsx',
])

const loaded = new Map<string, Screen>([['inlogin', inlogin]])

/** The screen of that name, if its code is here already. */
export const screenNamed = (name: string) => loaded.get(name)

/** Brings the code of these screens; nothing to wait for when it is here. */
export function loadScreens(names: string[]): Promise<void> | undefined {
  const missing = names.filter(name => !loaded.has(name))
  if (!missing.length) return undefined
  return Promise.all(missing.map(load)).then(() => {})
}

async function load(name: string) {
  const path = pathOf(first, name) ?? pathOf(await allFiles(), name)
  if (!path) {
    await load('notBuilt')
    const NotBuilt = loaded.get('notBuilt')!
    loaded.set(name, () => h(NotBuilt, { screen: name }))
    return
  }
  loaded.set(name, (await (first[path] ?? (await allFiles())[path]!)()).default)
  if (account.peek()) whenIdle(() => fetchFeature(path.split('/')[1]!))
}

const allFiles = () => import('./screenFiles.ts').then(({ files }) => files)

/** A few screens have names that begin with a capital; their files don't. */
function pathOf(files: typeof first, name: string) {
  const end = `/${name[0]!.toLowerCase()}${name.slice(1)}.tsx`
  return Object.keys(files).find(path => path.endsWith(end))
}

const nameOf = (path: string) => path.split('/').pop()!.slice(0, -4)

const fetched = new Set<string>()

/** Whoever works with one screen of a feature will want the others: their code is fetched while nothing else is to do. */
async function fetchFeature(feature: string) {
  if (fetched.has(feature)) return
  fetched.add(feature)
  for (const [path, bring] of Object.entries(await allFiles()))
    if (path.split('/')[1] === feature && !loaded.has(nameOf(path)))
      bring().then(
        module => loaded.set(nameOf(path), module.default),
        () => fetched.delete(feature),
      )
}
