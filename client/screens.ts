import { type ComponentType, h } from 'preact'

type Screen = ComponentType<Record<string, unknown>>

/** Files that begin with a small letter are screens, and bear their names. The others are parts of screens. */
const files = import.meta.glob<{ default: Screen }>(['./*/[a-z]*.tsx', '!./core/**', '!./kit/**', '!./*/*.test.tsx'])
const loaders = new Map(
  Object.entries(files).map(([path, load]) => [path.split('/').pop()!.slice(0, -4), { path, load }]),
)
/** A few screens have names that begin with a capital; their files don't. */
const loaderOf = (name: string) => loaders.get(name[0]!.toLowerCase() + name.slice(1))
const loaded = new Map<string, Screen>()

/** The screen of that name, if its code is here already. */
export const screenNamed = (name: string) => loaded.get(name)

export const isBuilt = (name: string) => !!loaderOf(name)

/** Brings the code of these screens; nothing to wait for when it is here. */
export function loadScreens(names: string[]): Promise<void> | undefined {
  const missing = names.filter(name => !loaded.has(name))
  if (!missing.length) return undefined
  return Promise.all(missing.map(load)).then(() => {})
}

async function load(name: string) {
  const screen = loaderOf(name)
  if (!screen) {
    await load('notBuilt')
    const NotBuilt = loaded.get('notBuilt')!
    loaded.set(name, () => h(NotBuilt, { screen: name }))
    return
  }
  loaded.set(name, (await screen.load()).default)
  whenIdle(() => fetchFeature(screen.path.split('/')[1]!))
}

const whenIdle = (work: () => void) =>
  'requestIdleCallback' in globalThis ? requestIdleCallback(work, { timeout: 5000 }) : setTimeout(work, 1000)

const fetched = new Set<string>()

/** Whoever uses one screen of a feature will want the others: their code is fetched while nothing else is to do. */
function fetchFeature(feature: string) {
  if (fetched.has(feature)) return
  fetched.add(feature)
  for (const [name, { path, load: bring }] of loaders)
    if (path.split('/')[1] === feature && !loaded.has(name))
      bring().then(
        module => loaded.set(name, module.default),
        () => fetched.delete(feature),
      )
}
