import { useSignal } from '@preact/signals'
import { Editor } from '@tiptap/core'
import { useEffect, useRef } from 'preact/hooks'
import { toast } from '../../core/work/notices.ts'
import { extensions } from './extensions.ts'
import { edited, tidyPasted, toEdit } from './markup.ts'

interface Wanted {
  id: string
  label: string | undefined
  value: string | undefined
  onValue: (html: string | undefined) => void
  /** Files that were dropped into the text or pasted. */
  onFiles: (files: File[]) => void
}

/** An editor in the element that gets `box`. Whoever uses it is drawn again after each of its steps. */
export function useEditor(wanted: Wanted) {
  const { id, label, value } = wanted
  const newest = useRef(wanted)
  newest.current = wanted
  const box = useRef<HTMLDivElement>(null)
  const editor = useSignal<Editor | undefined>(undefined)
  const steps = useSignal(0)
  steps.value

  /** What stands in the editor, and what was last heard from outside. */
  const text = useRef(value)
  const heard = useRef(value)

  useEffect(() => {
    const take = (data: DataTransfer | null) => {
      // A word processor sends a picture of the text with it.
      if (!data?.files.length || data.getData('text/plain')) return false
      newest.current.onFiles([...data.files])
      return true
    }
    const one = new Editor({
      element: box.current,
      extensions,
      // Signs are text: "2 * 3 * 4" has no part in italics. The toolbar formats.
      enableInputRules: false,
      enablePasteRules: ['link'],
      content: toEdit(value),
      editorProps: {
        attributes: {
          id,
          class: 'rich-text',
          role: 'textbox',
          'aria-multiline': 'true',
          'aria-describedby': `${id}-said`,
          ...(label && { 'aria-label': label }),
        },
        transformPastedHTML(pasted) {
          const { html, left } = tidyPasted(pasted)
          if (left) toast.info('Pictures in the pasted text stayed behind. Please add them with the picture button.')
          return html
        },
        handleDOMEvents: {
          // Only at its start does the tabulator move an entry of a list. Elsewhere it leads out of the text.
          keydown: ({ state }, { key }) =>
            key === 'Tab' &&
            one.isActive('listItem') &&
            !one.isActive('table') &&
            state.selection.$from.parentOffset > 0,
        },
        handlePaste: (_view, event) => take(event.clipboardData),
        handleDrop(view, event, _slice, moved) {
          if (moved) return false
          const at = view.posAtCoords({ left: event.clientX, top: event.clientY })
          if (at) one.commands.setTextSelection(at.pos)
          return take(event.dataTransfer)
        },
      },
      onTransaction: () => steps.value++,
      onUpdate: ({ editor: { isEmpty } }) => {
        text.current = isEmpty ? undefined : edited(one)
        newest.current.onValue(text.current)
      },
    })
    editor.value = one
    const ofLabel = document.querySelector(`label[for="${CSS.escape(id)}"]`)
    const focus = () => one.commands.focus()
    ofLabel?.addEventListener('click', focus)
    return () => {
      ofLabel?.removeEventListener('click', focus)
      editor.value = undefined
      one.destroy()
    }
  }, [])

  // Another text takes the place of this one unless something was typed that nobody outside knows of yet.
  useEffect(() => {
    if (value !== text.current && text.current === heard.current) {
      text.current = value
      editor.value?.chain().setMeta('addToHistory', false).setContent(toEdit(value), { emitUpdate: false }).run()
    }
    heard.current = value
  }, [value])

  return { box, editor: editor.value }
}
