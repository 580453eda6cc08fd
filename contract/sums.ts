/** Grouping and reckoning for reports. Amounts of money have functions of their own, in money.ts. */

/** In the order in which the keys first come up. `keys` puts these first, also those of which there is nothing. */
export function groupBy<T, K>(list: Iterable<T>, keyOf: (each: T) => K, keys: Iterable<K> = []): Map<K, T[]> {
  const groups = new Map<K, T[]>([...keys].map(key => [key, []]))
  for (const each of list) {
    const key = keyOf(each)
    const group = groups.get(key)
    if (group) group.push(each)
    else groups.set(key, [each])
  }
  return groups
}

/** One figure for each group. */
export const measure = <K, T, V>(groups: ReadonlyMap<K, T>, figureOf: (group: T) => V): Map<K, V> =>
  new Map([...groups].map(([key, group]) => [key, figureOf(group)]))

export const countBy = <T, K>(list: Iterable<T>, keyOf: (each: T) => K, keys?: Iterable<K>) =>
  measure(groupBy(list, keyOf, keys), group => group.length)

export const sum = <T>(list: readonly T[], figureOf: (each: T) => number | undefined) =>
  list.reduce((total, each) => total + (figureOf(each) ?? 0), 0)

/** Halves go away from zero, 1.005 too, which a computer holds as a little less. */
export function rounded(value: number, decimals = 2) {
  const scale = 10 ** decimals
  const scaled = Math.abs(value) * scale
  // The way through digits is slow, and matters only next to a half.
  const meant = Math.abs((scaled % 1) - 0.5) < 0.01 ? Number(scaled.toPrecision(15)) : scaled
  // Adding nothing makes 0 of -0, which would be written with its sign.
  return (Math.sign(value) * Math.round(meant)) / scale + 0
}

/** Of those that have the figure; there is none where nothing has. */
export function average<T>(list: readonly T[], figureOf: (each: T) => number | undefined, decimals = 2) {
  const figures = list.map(each => figureOf(each)).filter(figure => typeof figure === 'number')
  return figures.length ? rounded(sum(figures, each => each) / figures.length, decimals) : undefined
}

/** In per cent; there is no share of nothing. */
export const share = (part: number, whole: number, decimals = 2) =>
  whole ? rounded((100 * part) / whole, decimals) : undefined
