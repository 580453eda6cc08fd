/*
 * Offers row actions in a popover, and does the copying, pasting and removing behind them. The
 * entries are built from the current block at each drawing, and a press runs one of them on the
 * selection. `openMenu` needs the element that `RowMenu` has put in its ref; it leaves the focus
 * on the first entry, from where the arrow keys go on.
 */
import type { RefObject } from 'preact'
import { counted } from '../../../contract/words.ts'
import { copyText } from '../../core/device/clipboard.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import type { Block } from './rows.ts'
import type { Selection } from './selection.ts'

type Entry = [name: string, run: (selection: Selection) => void]

const rows = (count: number) => (count === 1 ? 'row' : `${count} rows`)

const entries = ({ block: { row, height } }: Selection): Entry[] => [
  ['Copy', copy],
  ['Paste', paste],
  ['Insert row above', ({ sheet }) => sheet.insert(row)],
  ['Insert row below', ({ sheet }) => sheet.insert(row + height)],
  [`Remove ${rows(height)}`, remove],
  ['Undo', ({ sheet }) => sheet.undo()],
  ['Redo', ({ sheet }) => sheet.redo()],
]

/** What somebody was given goes only when that is meant. */
async function remove({ sheet, block: { row, height } }: Selection) {
  // A sheet that isn't closed gives no names, and so removes without asking. Row and height are
  // read before the question, so the answer concerns the rows that it named.
  const names = sheet.isClosed ? Array.from({ length: height }, (_, at) => sheet.about(row + at)) : []
  const all = names.filter(Boolean).join('; ')
  const isMeant = !all || (await asking.toDelete(`What stands here for ${all} goes too.`, 'Remove')())
  if (isMeant) sheet.remove(row, height)
}

/**
 * A block as wide as the sheet is counted in rows, another in cells: 3 rows of 2 columns make 6.
 */
export const tellCopied = ({ all }: Selection, { height, width }: Block) =>
  toast.info(`${width === all.width ? counted(height, 'row') : counted(height * width, 'cell')} copied`)

/** What was chosen, or else the whole list. */
function copy(selection: Selection) {
  const { all, block, isChosen } = selection
  const taken = isChosen ? block : all
  return copyText(selection.copy(taken)).then(
    () => tellCopied(selection, taken),
    () => toast.info(isChosen ? 'Press Ctrl+C to copy' : 'Press Ctrl+A, then Ctrl+C to copy'),
  )
}

async function paste(selection: Selection) {
  // Pages that come without encryption have no clipboard to read, and people may keep theirs to themselves.
  const text = await navigator.clipboard?.readText().catch(() => undefined)
  // An empty clipboard gives '' and is still pasted; undefined means that it could not be read.
  if (text === undefined) toast.info('Press Ctrl+V to paste')
  else selection.paste(text)
}

/** What can be done to the selected rows. It opens beside a press, or at the cell that the keys are in. */
export const RowMenu = ({ menu, selection }: { menu: RefObject<HTMLDivElement | null>; selection: Selection }) => (
  <div ref={menu} popover="auto" role="menu" class="sheet-menu" onKeyDown={moveBetweenEntries}>
    {entries(selection).map(([name, run]) => (
      <button
        key={name}
        type="button"
        role="menuitem"
        onClick={() => {
          menu.current!.hidePopover()
          run(selection)
        }}
      >
        {name}
      </button>
    ))}
  </div>
)

/**
 * Keeps the menu inside the window: at 400 pixels wide, with 16 to a rem, a press at 350 opens it
 * at 400 - 208 = 192. It has to be shown before an entry can take the focus.
 */
export function openMenu(menu: HTMLElement, { clientX, clientY }: { clientX: number; clientY: number }) {
  menu.style.left = `min(${clientX}px, 100vw - 13rem)`
  menu.style.top = `min(${clientY}px, 100dvh - 19rem)`
  menu.showPopover()
  menu.querySelector('button')!.focus()
}

function moveBetweenEntries(event: KeyboardEvent) {
  const entry = event.target as HTMLElement
  // Other keys, and an arrow at either end, find no neighbour and keep their usual effect.
  const next = { ArrowDown: entry.nextElementSibling, ArrowUp: entry.previousElementSibling }[event.key]
  if (!next) return
  event.preventDefault()
  ;(next as HTMLElement).focus()
}
