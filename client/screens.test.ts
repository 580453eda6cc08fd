// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { SmallScreen } from './core/navigation/route.ts'
import panelList from './panels.ts?raw'
import { routes } from './routes.ts'
import { files } from './screenFiles.ts'

/**
 * Vitest moves vi.mock above the imports, so the function its factory uses has to be hoisted as
 * well.
 */
const lookUp = vi.hoisted(() => vi.fn())
vi.mock('./core/texts/index.ts', () => ({ _: lookUp }))

/** A few screens have names that begin with a capital; their files don't. */
const fileName = (name: string) => `${name[0]!.toLowerCase()}${name.slice(1)}.tsx`
/**
 * Everything after the last slash: './results/stdBonafide.tsx' gives 'stdBonafide.tsx'.
 */
const nameIn = (path: string) => path.slice(path.lastIndexOf('/') + 1)
/** The sign-in comes with the first script. */
const names = ['inlogin.tsx', ...Object.keys(files).map(nameIn)]

test('no two screens bear one name, in whatever letter case', () => {
  const lower = names.map(name => name.toLowerCase())
  expect(lower.filter((name, place) => lower.indexOf(name) !== place)).toEqual([])
})

test('every screen that an address shows is there, on a large window and on a phone', () => {
  // The window size is set before any show is called, because a row may answer differently for
  // each size.
  const shown = [true, false].flatMap(small => {
    SmallScreen.value = small
    return routes.flatMap(({ path, show }) => {
      // A row may also answer with another address or with undefined; such answers name no screens
      // and are passed over.
      const view = show({ path, about: {}, params: {}, query: {}, route: undefined, visit: 0 })
      return typeof view === 'object' ? Object.values(view.regions).map(name => ({ path, name })) : []
    })
  })
  // Without a lower bound the check below would also pass if hardly any row gave a view.
  expect(shown.length).toBeGreaterThan(600)
  expect(shown.filter(({ name }) => !names.includes(fileName(name)))).toEqual([])
})

test('every panel bears the name of its file', () => {
  // Reads the panels from the source text, so the pattern depends on how panels.ts is laid out:
  // one indented entry a line.
  const panels = [...panelList.matchAll(/^ +(\w+): typeof import\('(.+)'\)/gm)]
  // Notices when the pattern no longer fits, since an empty list would pass the next check.
  expect(panels.length).toBeGreaterThan(50)
  expect(panels.filter(([, name, path]) => nameIn(path!) !== fileName(name!)).map(([line]) => line)).toEqual([])
})

test('every screen loads, and none looks a text up before it draws: that would stay in one language', async () => {
  // Importing runs only the top level of each file. No screen is drawn, so a call of lookUp must
  // come from there.
  for (const [file, bring] of Object.entries(files)) expect((await bring()).default, file).toBeTypeOf('function')
  expect(lookUp.mock.calls).toEqual([])
})
