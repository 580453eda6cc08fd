/**
 * Formulas as spreadsheet programs write them: =A1*2, =SUM(B1:B9), =IF(C1>40,"Pass","Fail"). They are read and reckoned
 * here: whatever somebody pastes, a text in a cell never runs as code.
 */
type Result = string | number | boolean

/** A piece of a formula, reckoned when it is needed: one value, or all those of a range. */
type Piece = () => Result | Result[]

/** Only what a person types computes. A text that was pasted or stored stays one, though it may begin with "=". */
export interface Formula {
  formula: string
}

export const isFormula = (content: unknown): content is Formula =>
  typeof content === 'object' && !!content && 'formula' in content

/** What somebody typed is a formula, if it is one. */
export const formulaIn = (typed: string): Formula | undefined => (/^=./.test(typed) ? { formula: typed } : undefined)

/** A, B … Z, AA, AB … */
export const columnName = (column: number): string =>
  (column < 26 ? '' : columnName(Math.floor(column / 26) - 1)) + String.fromCharCode(65 + (column % 26))

const columnNumber = (name: string) => [...name].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0) - 1

function one(piece: Piece): Result {
  const value = piece()
  if (Array.isArray(value)) throw new Error('One value is needed, not a range')
  return value
}

function number(piece: Piece): number {
  const value = one(piece)
  if (Number.isNaN(Number(value))) throw new Error(`“${value}” is not a number`)
  return Number(value)
}

const text = (piece: Piece) => String(one(piece))
const all = (pieces: Piece[]) => pieces.flatMap(piece => piece())

const isNumber = (value: Result) => value !== '' && !Number.isNaN(Number(value))
const numbers = (pieces: Piece[]) => all(pieces).filter(isNumber).map(Number)
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

function divide(a: number, b: number) {
  if (b === 0) throw new Error('Nothing can be divided by 0')
  return a / b
}

/** Below 0 when a comes first. Letter case makes no difference. */
function compare(a: Piece, b: Piece): number {
  const [x, y] = [one(a), one(b)]
  if (isNumber(x) && isNumber(y)) return Number(x) - Number(y)
  return String(x).localeCompare(String(y), undefined, { sensitivity: 'accent' })
}

/** What binds least comes first. */
const operators: Record<string, (a: Piece, b: Piece) => Result>[] = [
  {
    '=': (a, b) => compare(a, b) === 0,
    '<>': (a, b) => compare(a, b) !== 0,
    '<': (a, b) => compare(a, b) < 0,
    '>': (a, b) => compare(a, b) > 0,
    '<=': (a, b) => compare(a, b) <= 0,
    '>=': (a, b) => compare(a, b) >= 0,
  },
  { '&': (a, b) => text(a) + text(b) },
  { '+': (a, b) => number(a) + number(b), '-': (a, b) => number(a) - number(b) },
  { '*': (a, b) => number(a) * number(b), '/': (a, b) => divide(number(a), number(b)) },
  { '^': (a, b) => number(a) ** number(b) },
]

const functions: Record<string, (...pieces: Piece[]) => Result> = {
  SUM: (...values) => sum(numbers(values)),
  AVERAGE: (...values) => divide(sum(numbers(values)), numbers(values).length),
  COUNT: (...values) => numbers(values).length,
  MIN: (...values) => Math.min(...numbers(values)),
  MAX: (...values) => Math.max(...numbers(values)),
  ABS: value => Math.abs(number(value)),
  ROUND: (value, digits = () => 0) => Number((number(value) * (1 + Number.EPSILON)).toFixed(number(digits))),
  IF: (test, yes = () => true, no = () => false) => one(one(test) ? yes : no),
  AND: (...tests) => all(tests).every(Boolean),
  OR: (...tests) => all(tests).some(Boolean),
  NOT: test => !one(test),
  CONCATENATE: (...texts) => all(texts).join(''),
  LEFT: (value, length = () => 1) => text(value).slice(0, number(length)),
  RIGHT: (value, length = () => 1) => text(value).slice(Math.max(0, text(value).length - number(length))),
  MID: (value, from, length) => text(value).slice(number(from) - 1, number(from) - 1 + number(length)),
  LEN: value => text(value).length,
  TRIM: value => text(value).trim().replace(/\s+/g, ' '),
  UPPER: value => text(value).toUpperCase(),
  LOWER: value => text(value).toLowerCase(),
}

const words =
  /\s*(?:(?<number>\d+(?:\.\d*)?|\.\d+)|"(?<text>(?:[^"]|"")*)"|\$?(?<column>[A-Z]{1,2})\$?(?<row>\d+)(?![\w(])|(?<name>[A-Z]+)|(?<sign><>|<=|>=|\S))/giy

type Word = Partial<Record<'number' | 'text' | 'column' | 'row' | 'name' | 'sign', string>>

class Reader {
  readonly #words: Word[]
  #place = 0

  constructor(
    formula: string,
    readonly cell: (row: number, column: number) => Result,
  ) {
    this.#words = [...formula.trim().matchAll(words)].map(match => match.groups!)
  }

  whole(): Result {
    const piece = this.#binary(0)
    if (this.#next) throw new Error('The formula goes on where it should end')
    return one(piece)
  }

  get #next() {
    return this.#words[this.#place]
  }

  #take(sign: string) {
    if (this.#next?.sign !== sign) return false
    this.#place++
    return true
  }

  #need(sign: string) {
    if (!this.#take(sign)) throw new Error(`“${sign}” is missing`)
  }

  #binary(level: number): Piece {
    const signs = operators[level]
    if (!signs) return this.#single()
    let left = this.#binary(level + 1)
    for (;;) {
      const run = signs[this.#next?.sign ?? '']
      if (!run) return left
      this.#place++
      const [a, b] = [left, this.#binary(level + 1)]
      left = () => run(a, b)
    }
  }

  #single(): Piece {
    if (this.#take('-')) {
      const piece = this.#single()
      return () => -number(piece)
    }
    if (this.#take('+')) return this.#single()
    let piece = this.#value()
    while (this.#take('%')) {
      const whole = piece
      piece = () => number(whole) / 100
    }
    return piece
  }

  #value(): Piece {
    if (this.#take('(')) {
      const piece = this.#binary(0)
      this.#need(')')
      return piece
    }
    const word = this.#words[this.#place++]
    if (word?.number) return () => Number(word.number)
    if (word?.text !== undefined) return () => word.text!.replaceAll('""', '"')
    if (word?.column) return this.#cells(word)
    if (word?.name) return this.#function(word.name.toUpperCase())
    throw new Error('The formula is not complete')
  }

  #function(name: string): Piece {
    if (name === 'TRUE' || name === 'FALSE') return () => name === 'TRUE'
    const run = Object.hasOwn(functions, name) && functions[name]
    if (!run) throw new Error(`There is no function ${name}`)
    this.#need('(')
    const pieces: Piece[] = []
    while (!this.#take(')')) {
      if (pieces.length) this.#need(',')
      pieces.push(this.#binary(0))
    }
    return () => run(...pieces)
  }

  /** One cell, or all from one to another. */
  #cells(from: Word): Piece {
    const [row, column] = placeOf(from)
    if (!this.#take(':')) return () => this.cell(row, column)
    const [lastRow, lastColumn] = placeOf(this.#words[this.#place++])
    const [height, width] = [lastRow - row + 1, lastColumn - column + 1]
    if (!(height > 0 && width > 0 && height * width < 100_000)) throw new Error('The range is not in order')
    return () =>
      Array.from({ length: height * width }, (_, i) => this.cell(row + Math.floor(i / width), column + (i % width)))
  }
}

const placeOf = (word: Word | undefined) =>
  [Number(word?.row) - 1, columnNumber(word?.column?.toUpperCase() ?? '')] as const

/**
 * The same formula after rows were put in at a place, or so many taken out there (below 0): it goes on meaning the cells
 * that it meant. One that meant a row now gone has no result.
 */
export const withRowsMoved = ({ formula }: Formula, at: number, by: number): Formula => ({
  formula: formula.replace(/"(?:[^"]|"")*"|(?<![A-Z])(\$?[A-Z]{1,2}\$?)(\d+)(?![\w(])/gi, (whole, column, number) => {
    const row = Number(number) - 1
    if (!column || row < at) return whole
    return row < at - by ? '#GONE' : `${column}${row + 1 + by}`
  }),
})

/** Binary fractions make 0.1 + 0.2 a little more than 0.3. */
const tidy = (value: Result) => (typeof value === 'number' ? Number(value.toPrecision(14)) : value)

/** What the cells of a sheet come to. A formula that comes to nothing throws and says why. */
export function reckoner(rows: readonly (readonly (string | number | Formula)[])[]) {
  const known = new Map<string, Result | Error>()
  const cell = (row: number, column: number): Result => {
    const content = rows[row]?.[column] ?? ''
    if (!isFormula(content)) return content
    const key = `${row} ${column}`
    if (!known.has(key)) {
      known.set(key, new Error('The formula needs its own result'))
      known.set(
        key,
        attempt(() => tidy(new Reader(content.formula.slice(1), cell).whole())),
      )
    }
    const result = known.get(key)!
    if (result instanceof Error) throw result
    return result
  }
  return cell
}

function attempt(work: () => Result) {
  try {
    return work()
  } catch (error) {
    return error as Error
  }
}
