import type { Declared } from './args.ts'

type Sort = 'methods' | 'publications'
type Declaring = { [S in Sort]?: Record<string, Declared> }

/** Of several types the one that has all that they have. */
type AllOf<Each> = (Each extends unknown ? (each: Each) => void : never) extends (all: infer All) => void ? All : never

/** The methods, or the publications, of several files as one table. A name that two of them declare stops the start. */
export function joined<Part extends Declaring, S extends Sort>(parts: readonly Part[], sort: S) {
  const all: Record<string, Declared> = {}
  for (const [name, declared] of parts.flatMap(part => Object.entries<Declared>(part[sort] ?? {}))) {
    if (Object.hasOwn(all, name)) throw new Error(`${name} is declared twice among the ${sort}.`)
    all[name] = declared
  }
  return all as AllOf<Part extends Record<S, infer Declarations> ? Declarations : never>
}
