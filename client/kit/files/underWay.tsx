import { type Signal, signal } from '@preact/signals'
import { CircleAlert, X } from 'lucide-preact'
import { account } from '../../core/service/connection.ts'
import type { Copy } from '../../core/service/uploads.ts'
import { useEntry } from '../../core/work/entry.ts'
import { toast } from '../../core/work/notices.ts'
import { IconButton } from '../Button.tsx'

/** A chosen file on its way to storage. */
export interface Sending {
  /** The path of the field that it is for. */
  field: string
  file: File
  /** How much has been sent, from 0 to 1. */
  share: Signal<number>
  problem: Signal<string | undefined>
  /** Missing until the file has been found fit to be sent. */
  copies?: Copy[]
  /** Ends once it is stored or taken off the list; fails with what is wrong. */
  work: Promise<void>
  again(): void
  remove(): void
}

/**
 * Files that were chosen for what a press is to send. It waits for them, and never goes without one. They belong to what was
 * entered, and go on without its screen. A page that closes ends their way, but their names are kept like all else.
 */
export class Files {
  readonly moving = signal<readonly Sending[]>([])
  /** Those that a page took with it. */
  readonly lost: Signal<readonly string[]>
  /** Whether the last one has been looked at, and whether it has been sent. */
  looked: Promise<unknown> = Promise.resolve()
  sent: Promise<unknown> = Promise.resolve()

  constructor(
    /** The key of the entry that they are for. */
    readonly entry = '',
    lost: readonly string[] = [],
  ) {
    this.lost = signal(lost)
  }

  get names() {
    return [...this.lost.peek(), ...this.moving.peek().map(({ file }) => file.name)]
  }

  takeOff(name: string) {
    const at = this.lost.peek().indexOf(name)
    this.lost.value = this.lost.peek().filter((_, index) => index !== at)
  }

  clear() {
    for (const one of this.moving.peek()) one.remove()
    this.lost.value = []
  }

  /** What the input of a field needs to know. */
  of(field: string) {
    return { all: this, field, moving: this.moving.value.filter(each => each.field === field) }
  }

  /** Once nothing is on its way any more, whether a press may go on; throws when some of it failed. */
  async settled() {
    const person = account.peek()
    while (this.moving.peek().length) await Promise.all(this.moving.peek().map(each => each.work))
    // Nobody sends what somebody else has entered.
    if (account.peek() !== person) return false
    const [file] = this.lost.peek()
    if (file) toast.error(`Add ${file} again, or take it off the list.`, 'Not sent yet')
    return !file
  }
}

export type FieldFiles = ReturnType<Files['of']>

/** The files for an entry, by its key. */
export const useFiles = (entry: string, part = '') =>
  useEntry(
    ['files', entry, part],
    (lost?: string[]) => new Files(entry, lost),
    ({ names }) => names.length > 0,
    { plain: ({ names }) => names },
  ).content

/** Stands where the press is made. */
export const LostFiles = ({ of }: { of: Files }) => (
  <ul class="grid gap-1 empty:hidden">
    {of.lost.value.map((file, index) => (
      <li key={index} class="flex items-center gap-2 rounded-field bg-warning/15 py-1 pr-1 pl-3 text-sm" role="alert">
        <CircleAlert size={18} class="shrink-0" />
        <span class="wrap-anywhere grow">{file} has not arrived. Please add it again.</span>
        <IconButton icon={X} label={`Take ${file} off the list`} onClick={() => of.takeOff(file)} />
      </li>
    ))}
  </ul>
)
