/*
 * Pairs the lines of a sheet with files chosen on the computer and has the caller's `load` deal
 * with each pair. `LoadSheet` is given two functions: `refuse` names what stands against the sheet
 * as a whole, and `upload` shows the changes for confirmation and then works through the flagged
 * lines. Both find files by name among those kept in `files`. A line that fails doesn't hold up
 * the others; what became of each is gathered in `outcomes` and listed below the sheet.
 */
import { useSignal } from '@preact/signals'
import type { LucideIcon } from 'lucide-preact'
import { type LoadBatch, type LoadOutcome, noChanges } from '../../../contract/sheets/load.ts'
import type { SheetShape } from '../../../contract/sheets/sheets.ts'
import { state } from '../../core/person/state.ts'
import { textOf, toast } from '../../core/work/notices.ts'
import { FileButton } from '../../kit/files/FileButton.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { LoadSheet } from '../../kit/sheet/LoadSheet.tsx'
import { showFirst } from '../../kit/sheet/storing.tsx'

interface Props {
  title: string
  icon: LucideIcon
  notes: string[]
  dtype: string
  /** Its first column is the flag, and one is called `file`. */
  of: SheetShape
  /** What marks the lines that are to be loaded. */
  flag: string
  accept?: string
  /** Said before the names of files that were not chosen. */
  unknownNames: string
  /** What a line’s file takes the place of. */
  before?: (cells: string[]) => string
  /** Does what a line says with its file. Answers what is said after "Loaded ". */
  load: (cells: string[], file: File) => Promise<string>
}

interface Outcome {
  line: number
  text: string
  failed?: boolean
}

/**
 * How many lines are worked on side by side.
 */
const atOnce = 4

/** Loads many files, each as its line of a sheet says. */
export function FileLoader({ title, icon, notes, dtype, of, flag, accept, unknownNames, before, load }: Props) {
  const files = useSignal<File[]>([])
  const outcomes = useSignal<Outcome[]>([])

  const flagged = (rows: LoadBatch['data'], numbers?: readonly number[]) =>
    rows
      .map((row, index) => ({ line: numbers?.[index] ?? index + 1, cells: row.map(cell => String(cell).trim()) }))
      .filter(({ cells }) => cells[0] === flag)
  // Cells are found by the position of their column, so the order of keys in `of.columns` must be
  // that of the sheet. In action, number, kind, path, file it is the fifth cell.
  const nameIn = (cells: string[]) => cells[Object.keys(of.columns).indexOf('file')]!
  // The name must match exactly, capitals included. Of two chosen files with the same name the
  // first is taken.
  const fileFor = (cells: string[]) => files.value.find(file => file.name === nameIn(cells))

  const refuse = (rows: LoadBatch['data']) => {
    const lines = flagged(rows)
    // Only names without a chosen file are reported here. A flagged line with an empty name passes
    // and fails on its own in `outcomeOf`.
    const unknown = lines.flatMap(({ cells }) => (nameIn(cells) && !fileFor(cells) ? nameIn(cells) : []))
    if (unknown.length) return unknownNames + JSON.stringify(unknown)
    if (!lines.length) return `No line has the flag "${flag}".`
  }

  const outcomeOf = async (cells: string[]) => {
    // Failures become outcomes instead of rejections; otherwise one bad line would end its worker
    // and reject the `Promise.all` in `upload`, losing the summary.
    try {
      const file = fileFor(cells)
      if (!file) throw new Error('File Name is empty.')
      return { text: `Loaded ${await load(cells, file)}` }
    } catch (error) {
      return { text: `Error uploading  for ${nameIn(cells)}: ${textOf(error)}`, failed: true }
    }
  }

  const upload = async ({ data }: LoadBatch, numbers: readonly number[]): Promise<LoadOutcome | undefined> => {
    const waiting = flagged(data, numbers)
    // `about` leaves out the flag at index 0, empty cells and the file name: Update, 12, Student,
    // pics, a.jpg gives "12 Student pics".
    const changes = waiting.map(({ cells }) => ({
      column: 'File Name',
      about: cells.filter((cell, at) => at && cell && cell !== nameIn(cells)).join(' '),
      before: before?.(cells) ?? '',
      after: nameIn(cells),
    }))
    if (!(await showFirst({ changes, added: [], gone: [] }))) return undefined
    toast.info('This can take a lot time. Be Patient', 'info')
    // Cleared only after the confirmation, so that backing out leaves the earlier results on the
    // page.
    outcomes.value = []
    const work = async () => {
      // The workers share one queue. Nothing is awaited between taking a line and the next
      // worker's turn, so no line is taken twice.
      for (let next = waiting.shift(); next; next = waiting.shift()) {
        const outcome = { line: next.line, ...(await outcomeOf(next.cells)) }
        outcomes.value = [...outcomes.value, outcome].sort((a, b) => a.line - b.line)
      }
    }
    await Promise.all(Array.from({ length: atOnce }, work))
    const refused = outcomes.value.flatMap(({ line, text, failed }) =>
      failed ? { row: numbers.indexOf(line) + 1, text } : [],
    )
    return { loaded: outcomes.value.length - refused.length, passed: 0, refused, ...noChanges }
  }

  return (
    <Page title={title + state.school} icon={icon} wide>
      <Card>
        {notes.map(note => (
          <p key={note} class="mb-2 text-base-content/70 text-sm">
            {note}
          </p>
        ))}
        <div class="flex items-center gap-3">
          <FileButton multiple accept={accept} onFiles={chosen => (files.value = chosen)}>
            Choose files
          </FileButton>
          <span class="wrap-anywhere line-clamp-3 text-sm">
            {files.value.length
              ? `${files.value.length}: ${files.value.map(file => file.name).join(', ')}`
              : 'None chosen'}
          </span>
        </div>
      </Card>
      <LoadSheet of={of} dtype={dtype} refuse={refuse} upload={upload} keep />
      {outcomes.value.length > 0 && <Outcomes of={outcomes.value} />}
    </Page>
  )
}

const Outcomes = ({ of }: { of: Outcome[] }) => (
  <Card title="What became of each line">
    <ul class="wrap-anywhere grid gap-1 text-sm">
      {of.map(({ line, text, failed }) => (
        <li key={line} class={failed ? 'font-medium text-error' : ''}>
          Line {line}: {text}
        </li>
      ))}
    </ul>
  </Card>
)
