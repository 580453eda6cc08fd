/*
 * Guards the structure of the project by reading its sources as text and collecting their imports
 * once, before the tests run. The tests then check that list against the rules on who may know
 * whom, look for circles, and follow what two entry files load at once. Paths are relative, so it
 * has to run from the root of the project.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { expect, test } from 'vitest'
import { groupBy } from '../contract/sums.ts'

interface Import {
  from: string
  /** A file from the root of the project, or a package. */
  to: string
  /** Whether its code comes with the importing file: not so for types and for `import()`. */
  atOnce: boolean
}

function importsOf(from: string): Import[] {
  // Drops lines that begin as comments, so that an import mentioned in one doesn't count.
  const source = readFileSync(from, 'utf8').replace(/^\s*(\/\/|\/?\*).*$/gm, '')
  // From client/homework/index.ts, './content/InView.tsx' becomes
  // client/homework/content/InView.tsx; a package keeps its name. An import with type inside the
  // braces still counts as at once, as only the word right after import or export is looked at.
  const named = (pattern: RegExp) =>
    [...source.matchAll(pattern)].map(([whole, path = '']) => ({
      from,
      to: path.startsWith('.') ? posix.join(posix.dirname(from), path) : path,
      atOnce: !/^\w+( type |\()/.test(whole),
    }))
  // The first pattern spans line breaks, for long lists of names, and needs the statement at the
  // start of a line. Both see only paths in single quotes.
  return [...named(/^(?:(?:import|export) [\w\s{},*$]+ from|import) '(.+)'/gm), ...named(/import\(\s*'([^']+)'/g)]
}

const imports = ['client', 'contract', 'server']
  .flatMap(side => readdirSync(side, { recursive: true }).map(file => `${side}/${file}`.replaceAll('\\', '/')))
  .filter(file => /(?<!\.test)\.tsx?$/.test(file))
  .flatMap(importsOf)

/** The folder of a file of the client. The few files beside the folders put the whole together, and know all. */
const folderOf = (file: string) => /^client\/(\w+)\//.exec(file)?.[1]
/**
 * False without a folder, and so for files of the contract and the server too.
 */
const isFeature = (folder?: string) => !!folder && !['core', 'kit', 'shell'].includes(folder)
const isOffer = (file: string) => isFeature(folderOf(file)) && file === `client/${folderOf(file)}/index.ts`

/**
 * Each function answers whether an import breaks its rule. Types and import() count here as well.
 * By the last rule client/home may import client/homework/index.ts but not
 * client/homework/content/InView.tsx, while files directly in client may import either.
 */
const rules: Record<string, (from: string, to: string) => boolean> = {
  'the contract knows neither side': (from, to) => /^contract\//.test(from) && /^(client|server)\//.test(to),
  'the client knows no server': (from, to) => /^client\//.test(from) && /^server\//.test(to),
  'the server knows no client': (from, to) => /^server\//.test(from) && /^client\//.test(to),
  "the server's core knows no feature": (from, to) =>
    /^server\/core\//.test(from) && /^server\/(?!core\/)\w+\//.test(to),
  'core knows no kit, shell or feature': (from, to) => folderOf(from) === 'core' && /^client\/(?!core\/)/.test(to),
  'kit knows no shell or feature': (from, to) => folderOf(from) === 'kit' && /^client\/(?!core\/|kit\/)/.test(to),
  'a feature knows neither the shell nor the whole': (from, to) =>
    isFeature(folderOf(from)) && /^client\/(shell\/|[^/]+$)/.test(to),
  'a feature is known to others only through its index.ts': (from, to) =>
    !!folderOf(from) && isFeature(folderOf(to)) && folderOf(from) !== folderOf(to) && !isOffer(to),
}

/**
 * Sentences instead of objects, so that a failing test names the import to look at.
 */
const told = (found: Import[]) => found.map(({ from, to }) => `${from} imports ${to}`)

test.each(Object.entries(rules))('%s', (_rule, isBroken) => {
  expect(told(imports.filter(({ from, to }) => isBroken(from, to)))).toEqual([])
})

test('no files need each other in a circle, on either side: which of them runs first would decide whether they work', () => {
  const needs = groupBy(
    imports.filter(({ atOnce }) => atOnce),
    ({ from }) => from,
  )
  // Shared by all starting files, so that each file's imports are followed only once.
  const seen = new Set<string>()
  function circlesFrom(file: string, way: string[]): string[] {
    // This has to come before the check of seen, since each file on the way is in seen too and no
    // circle would be found. With a, b, c on the way and b coming again, it gives "b imports c
    // imports b".
    if (way.includes(file)) return [[...way.slice(way.indexOf(file)), file].join(' imports ')]
    if (seen.has(file)) return []
    seen.add(file)
    // A package has no entry in needs and ends the way.
    return (needs.get(file) ?? []).flatMap(({ to }) => circlesFrom(to, [...way, file]))
  }
  expect([...needs.keys()].flatMap(file => circlesFrom(file, []))).toEqual([])
})

/**
 * The bracket is left open on purpose: each case below closes it, the second after adding dayjs.
 */
const light = '(client/|contract/|@?preact|lucide-preact|mingo|socket\\.io'

test.each([
  ['first script', 'client/main.tsx', 'client/core/service/connection.ts', `^${light})`],
  ['home', 'client/home/schlHome.tsx', 'client/home/counts.ts', `^${light}|dayjs)`],
])('the %s takes nothing that is large or grows with the features: that is for `import()` and `late`', (...of) => {
  const [, file, known, small] = of
  const first = new Set([file])
  const takenBy = (file: string) => imports.filter(({ from, atOnce }) => atOnce && from === file)
  // A Set also visits what is added during the loop, so this reaches all that is loaded at once,
  // directly or through other files.
  for (const file of first) for (const { to } of takenBy(file)) first.add(to)
  // Proves that the walk got somewhere: if no imports were found, the check below would pass with
  // nothing to look at.
  expect(first).toContain(known)

  // These are refused although their paths begin with client/ or contract/, which the pattern for
  // small things lets through.
  const grows = (file: string) => isOffer(file) || /^client\/(routes|screenFiles)\.ts|^contract\/texts\//.test(file)
  expect(told([...first].flatMap(takenBy).filter(({ to }) => !new RegExp(small).test(to) || grows(to)))).toEqual([])
})
