// @vitest-environment jsdom
import { expect, expectTypeOf, test, vi } from 'vitest'
import type { DataFor, PageName, ScreenName } from './core/navigation/screens.ts'
import { files } from './screenFiles.ts'

const lookUp = vi.hoisted(() => vi.fn())
vi.mock('./core/texts/index.ts', () => ({ _: lookUp }))

const lists = import.meta.glob<string>('./*/screens.ts', { query: '?raw', import: 'default', eager: true })

/** Every line of the features' lists, with the file that it names. */
const listed = Object.entries(lists).flatMap(([list, source]) =>
  [...source.matchAll(/^ {2}(\w+): typeof import\('\.\/(.+)'\)/gm)].map(([, name, path]) => ({
    name: name!,
    list,
    file: list.replace('screens.ts', path!),
  })),
)

test('no two screens bear one name, in whatever letter case', () => {
  const twice = listed.filter(one =>
    listed.some(other => other !== one && other.name.toLowerCase() === one.name.toLowerCase()),
  )
  expect(twice).toEqual([])
})

test("every file that begins with a small letter is a screen, and stands under its name in its feature's list", () => {
  const bearsName = ({ name, file }: (typeof listed)[number]) =>
    file.endsWith(`/${name[0]!.toLowerCase()}${name.slice(1)}.tsx`)
  const missing = Object.keys(files)
    .filter(file => !listed.some(line => line.file === file && bearsName(line)))
    .map(file =>
      file.replace(/^\.\/(\w+)\/((?:.+\/)?(\w+)\.tsx)$/, "client/$1/screens.ts lacks $3: typeof import('./$2')"),
    )
  expect(missing).toEqual([])
  expect(listed.filter(line => !bearsName(line))).toEqual([])
})

test('every screen loads, and none looks a text up before it draws: that would stay in one language', async () => {
  for (const [file, bring] of Object.entries(files)) expect((await bring()).default, file).toBeTypeOf('function')
  expect(lookUp.mock.calls).toEqual([])
}, 120_000)

test('the compiler knows the names, and what each screen is given', () => {
  expectTypeOf<'noSuchScreen'>().not.toExtend<ScreenName>()
  expectTypeOf<'userProfile'>().toExtend<PageName>()
  expectTypeOf<DataFor<'userProfile'>>().toEqualTypeOf<[]>()
  expectTypeOf<DataFor<'schlUserOneNew'>>().toEqualTypeOf<[data?: { id?: string } | null]>()
})
