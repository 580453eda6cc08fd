import * as v from 'valibot'
import { type Declared, natureOf, type Shape } from '../../../contract/args.ts'
import { wrong } from '../rights/access.ts'

/** The arguments as the handler is to receive them, and the school that they say the call is about. */
export function checkedArguments({ args: shapes }: Declared, given: unknown): { args: unknown[]; school?: string } {
  if (!Array.isArray(given)) throw wrong('The arguments have to be a list.')
  if (given.length > shapes.length) throw wrong(`There are too many arguments: at most ${shapes.length}.`)
  const args = shapes.map((shape, index) => checked(shape, given[index], index))
  const [school, another] = new Set(shapes.flatMap((shape, index) => schoolsIn(shape, args[index])))
  if (another) throw wrong('A call can be about one school only.')
  return { args, school }
}

function checked(shape: Shape, given: unknown, index: number) {
  const { output, issues } = v.safeParse(shape, given, { abortEarly: true })
  if (!issues) return output
  const [issue] = issues
  // A wrong type is a programmer's slip, who needs to know where. The rest is read by whoever typed it.
  if (issue.kind !== 'schema') throw wrong(issue.message)
  throw wrong(`Argument ${[index + 1, v.getDotPath(issue)].filter(Boolean).join(', ')}: ${issue.message}`)
}

function schoolsIn(shape: Shape, value: unknown): string[] {
  if (value === undefined) return []
  const nature = natureOf(shape)
  if (nature.is === 'school') return [value as string]
  if (nature.is === 'optional') return schoolsIn(nature.of, value)
  if (nature.is === 'list') return (value as unknown[]).flatMap(each => schoolsIn(nature.of, each))
  if (nature.is !== 'object') return []
  const values = value as Record<string, unknown>
  return Object.entries(nature.entries).flatMap(([name, each]) => schoolsIn(each, values[name]))
}
