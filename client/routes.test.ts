// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { matchRoute } from './core/navigation/route.ts'
import { routes } from './routes.ts'

/** Names that mean the same as one before them. */
const clashes = (names: string[], meaning: (name: string) => string) => {
  // Keeps each name whose meaning already occurred earlier, so the first bearer isn't reported,
  // only those after it.
  const meanings = names.map(meaning)
  return names.filter((_, i) => meanings.indexOf(meanings[i]!) !== i)
}

test('no two rows claim one address', () => {
  // Letter case, the names of parameters and a closing slash don't tell addresses apart:
  // '/stdResults/:record' and '/stdresults/:id/' both become '/stdresults/:'.
  const claimed = (path: string) => path.toLowerCase().replace(/:\w+/g, ':').replace(/\/$/, '')
  const paths = routes.map(route => route.path)
  expect(clashes(paths, claimed)).toEqual([])
})

/**
 * The text of the sources, not their modules. Files directly in this folder aren't among them.
 */
const sources = import.meta.glob<string>(['./*/**/*.{ts,tsx}', '!./core/service/**', '!./**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

test('every address that a screen or a menu names exists', () => {
  // Finds quoted text that begins with a slash and a letter and has no space. An inserted value
  // becomes "x" and the query is cut off, so `/a/${id}?b=1` is looked up as '/a/x'.
  const named = Object.entries(sources).flatMap(([file, source]) =>
    [...source.matchAll(/['"`](\/[a-z][^'"`\s]*)['"`]/gi)].map(([, address]) => ({
      file,
      address: address!.replace(/\$\{[^}]*\}/g, 'x').split('?')[0]!,
    })),
  )
  const isFile = (address: string) => address.includes('.')
  expect(named.filter(({ address }) => !isFile(address) && !matchRoute(routes, address).route)).toEqual([])
})

test('no id gets into an address but by linkTo', () => {
  // Finds a template in which an inserted value fills a whole step of the path, as in `/a/${id}`.
  // A dot or a question mark before it rules the match out, so files and queries pass.
  const byHand = Object.entries(sources).filter(([, source]) => /`\/[^`.?]*\/\$\{[^}]*\}[`/?]/.test(source))
  expect(byHand.map(([file]) => file)).toEqual([])
})
