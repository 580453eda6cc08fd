import type { RefObject, TargetedClipboardEvent, TargetedInputEvent } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { rowHeight, rowStyle } from '../rowWindow.ts'
import type { Column } from './columns.ts'
import { tellCopied } from './RowMenu.tsx'
import type { Selection } from './selection.ts'

interface Props {
  field: RefObject<HTMLTextAreaElement | null>
  selection: Selection
  /** Where the active column stands. */
  left: string
  width: string
  onContextMenu: (event: MouseEvent) => void
  /** The id of the text that says how to leave the sheet. */
  hint: string
}

/**
 * The one field of a sheet. It lies over the active cell, unseen until somebody types, so that every keyboard, pasting and
 * a phone's keys reach it as they reach any field.
 */
export function Editor({ field, selection, left, width, onContextMenu, hint }: Props) {
  const { sheet, active, draft, text } = selection
  const column = sheet.columns[active.column]!
  const typing = draft.value !== undefined
  // Tab goes from cell to cell; after Escape it leaves the sheet.
  const leaving = useRef(false)

  // What somebody types takes the place of what the cell holds, unless they open the cell to change that.
  useLayoutEffect(() => {
    const input = field.current!
    if (document.activeElement !== input) return
    const end = input.value.length
    if (!typing) input.select()
    else if (input.selectionStart === 0 && input.selectionEnd === end) input.setSelectionRange(end, end)
    input.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  }, [typing, text, active.row, active.column])

  const onPaste = (event: TargetedClipboardEvent<HTMLTextAreaElement>) => {
    const pasted = event.clipboardData?.getData('text/plain') ?? ''
    if (typing && !/[\t\n]/.test(pasted)) return
    event.preventDefault()
    selection.paste(pasted)
  }
  const onCopy = (event: TargetedClipboardEvent<HTMLTextAreaElement>) => {
    if (typing) return
    event.preventDefault()
    event.clipboardData?.setData('text/plain', selection.copy())
    if (event.type === 'cut') selection.clear()
    else tellCopied(selection, selection.block)
  }

  const pick = (picked: string) => {
    // It takes the place of what the cell was opened with.
    draft.value = undefined
    sheet.write(active, [[picked]])
    field.current!.focus()
  }

  const bottom = `${(sheet.rows.length - 1 - active.row) * rowHeight}px`
  return (
    <div class="sheet-cell" style={{ left, width, bottom, ...rowStyle }}>
      <textarea
        ref={field}
        class={typing ? 'typing' : ''}
        rows={1}
        aria-label={[column.name, sheet.about(active.row), !sheet.isClosed && `row ${active.row + 1}`]
          .filter(Boolean)
          .join(', ')}
        aria-describedby={hint}
        aria-invalid={!!sheet.problem(active.row, active.column)}
        readOnly={column.rules.fixed}
        inputMode={column.isNumeric ? 'decimal' : undefined}
        enterkeyhint="next"
        spellcheck={false}
        value={draft.value ?? text}
        onInput={event => {
          draft.value = completed(event, column)
          selection.dropped.value = ''
        }}
        onFocus={event => event.currentTarget.select()}
        onBlur={() => selection.finish()}
        onKeyDown={event => {
          if (event.key === 'Tab' && leaving.current) return
          leaving.current = event.key === 'Escape' && !typing
          if (event.altKey && event.key === 'ArrowDown') openPicker(event.currentTarget)
          else if (!event.isComposing && press(event, selection)) event.preventDefault()
        }}
        onCopy={onCopy}
        onCut={onCopy}
        onPaste={onPaste}
        onContextMenu={onContextMenu}
      />
      {!column.rules.fixed && (
        <Picker
          column={column}
          text={text}
          // On a phone it lies over the whole cell, and takes the taps on that.
          onFocus={() => {
            selection.isChosen = true
          }}
          onPick={pick}
        />
      )}
    </div>
  )
}

/** The first letters of a choice bring the rest of it. */
function completed(
  { currentTarget: field, inputType, isComposing }: TargetedInputEvent<HTMLTextAreaElement>,
  { kind }: Column,
) {
  const typed = field.value
  if (typeof kind === 'string' || isComposing || !inputType.startsWith('insert')) return typed
  const choice = kind.find(each => each.toLowerCase().startsWith(typed.toLowerCase()))
  if (!choice) return typed
  field.value = choice
  field.setSelectionRange(typed.length, choice.length)
  return choice
}

/** Choosing in place of typing: a list, a calendar or a clock. */
function Picker({
  column: { kind, title },
  text,
  onFocus,
  onPick,
}: {
  column: Column
  text: string
  onFocus: () => void
  onPick: (text: string) => void
}) {
  const same = {
    class: 'sheet-picker',
    tabIndex: -1,
    'aria-label': `Choose ${title}`,
    value: text,
    onFocus,
    onChange: (event: { currentTarget: { value: string } }) => onPick(event.currentTarget.value),
  }
  if (kind === 'day') return <input type="date" {...same} />
  if (kind === 'time') return <input type="time" {...same} />
  if (typeof kind === 'string') return null
  return (
    <select {...same}>
      {['', ...kind.filter(Boolean)].map(choice => (
        <option key={choice}>{choice}</option>
      ))}
    </select>
  )
}

const openPicker = (field: HTMLElement) => (field.nextElementSibling as HTMLInputElement | null)?.showPicker()

const far = 1e6
const steps: Record<string, readonly [rows: number, columns: number]> = {
  ArrowUp: [-1, 0],
  ArrowDown: [1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
  PageUp: [-10, 0],
  PageDown: [10, 0],
  Home: [0, -far],
  End: [0, far],
}

/** With the Control or Command key. */
const commands: Record<string, (selection: Selection) => void> = {
  z: ({ sheet }) => sheet.undo(),
  Z: ({ sheet }) => sheet.redo(),
  y: ({ sheet }) => sheet.redo(),
  a: selection => selection.selectRows(0, far),
}

/** What a key does to the sheet; false leaves it to the field. */
function press({ key, shiftKey, ctrlKey, metaKey, altKey }: KeyboardEvent, selection: Selection): boolean {
  const control = ctrlKey || metaKey
  const typing = selection.draft.peek() !== undefined
  const step = steps[key]
  if (altKey) return false
  if (key === 'Tab') return selection.step(shiftKey ? -1 : 1)
  if (key === 'Enter') selection.move(shiftKey ? -1 : 1, 0)
  else if (key === 'Escape') selection.drop()
  else if (typing && !(step?.[0] && !step[1])) return false
  else if (step) selection.move(step[0] * (control ? far : 1), step[1] * (control ? far : 1), shiftKey)
  else if (control && commands[key]) commands[key](selection)
  else if (key === 'F2') selection.open()
  else if (key === 'Delete' || key === 'Backspace') selection.clear()
  else return false
  return true
}
