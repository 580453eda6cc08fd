/** While two years overlap, their classes stand side by side under the same names. */

interface Dated {
  year?: string
}

/** Those of the running year first, and otherwise in the order given. */
export const runningFirst = <T extends Dated>(classes: readonly T[], running: string | undefined) =>
  classes.toSorted((one, other) => Number(other.year === running) - Number(one.year === running))

/** A class's name in a list: with its year, where the list has more than one. */
export const withYear = (name: string, { year }: Dated, among: readonly Dated[]) =>
  year && among.some(other => other.year && other.year !== year) ? `${name} (${year})` : name

/** The names of all these. */
export const namesOf = (classes: readonly (Dated & { cls?: string })[] = []) =>
  classes.map(each => withYear(each.cls ?? '', each, classes))
