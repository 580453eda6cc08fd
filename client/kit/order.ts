const collator = new Intl.Collator(undefined, { numeric: true })
const numberOf = (text: string) => (text.trim() ? Number(text) : Number.NaN)

function compare(a: string, b: string) {
  const difference = numberOf(a) - numberOf(b)
  return Number.isNaN(difference) ? collator.compare(a, b) : difference
}

/** Orders indexes by the texts there: numbers by size, all else as people do. Empty ones stay at the end either way. */
export const byText = (textOf: (index: number) => string, down: boolean) => (a: number, b: number) => {
  const [x, y] = [textOf(a), textOf(b)]
  return x && y ? (down ? compare(y, x) : compare(x, y)) : Number(!x) - Number(!y)
}
