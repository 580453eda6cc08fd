/*
 * Draws a field for formatted text: a toolbar, the editor, a plain field for its markup and a
 * hidden file picker. useEditor puts the incoming value into the editor and hands changes out
 * through onValue; markup typed by hand goes through that same editor. Files from the picker, a
 * drop or a paste meet in onFiles, which uploads one picture and leaves it to put to insert it.
 * The signal going says which view is on, for toolbar and layout alike.
 */
import './rich.css'
import { useSignal } from '@preact/signals'
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import type { Look } from '../../../contract/fields.ts'
import { useClosedByBack } from '../../core/navigation/wayBack.ts'
import { tell, textOf, toast } from '../../core/work/notices.ts'
import { sourceOf } from '../clean.ts'
import { send } from '../files/send.ts'
import type { InputProps } from '../form/input.ts'
import { useEditor } from './editor.ts'
import { toEdit } from './markup.ts'
import { Toolbar } from './Toolbar.tsx'
import type { Own } from './tools.ts'

interface Props extends Pick<InputProps<string>, 'id' | 'value' | 'onValue' | 'now' | 'files'> {
  look?: Pick<Look, 'label' | 'placeholder' | 'height' | 'toolbar'>
  problem?: string
}

/** How pictures in texts go to storage. */
const pictures = { directive: 'myFileUploads', width: 640, height: 480 } as const

/** Formatted text, in a form or by itself. Its value is clean HTML, and undefined when there is nothing in it. */
export default function RichInput({ id, look = {}, value, onValue, now, files, problem }: Props) {
  const { label, placeholder, height = 240, toolbar } = look
  const frame = useRef<HTMLFieldSetElement>(null)
  const picker = useRef<HTMLInputElement>(null)
  const going = useSignal<Partial<Record<Own, boolean>>>({})
  const source = useSignal('')
  const { full, source: inSource } = going.value
  const set = (own: Own, on: boolean) => {
    going.value = { ...going.peek(), [own]: on }
  }

  // Runs when an upload ends, and by then the editor may be gone. In that case the picture becomes
  // a last paragraph of the value, which now() must supply, since value is as old as the render
  // that began the upload.
  const put = (src: string) => {
    if (!editor!.isDestroyed) return void editor!.chain().focus().setImage({ src }).run()
    // Where the cursor stood went with the editor.
    const picture = Object.assign(document.createElement('img'), { src })
    onValue(`${now() ?? ''}<p>${picture.outerHTML}</p>`)
  }
  // Of two pictures and a text file, the first picture is sent, the second causes the notice and
  // the text file is passed over.
  const onFiles = (chosen: File[]) => {
    const [picture, ...more] = chosen.filter(file => file.type.startsWith('image/'))
    if (!picture) return void toast.info('Only pictures can be put into the text.')
    if (more.length) toast.info('Only the first picture was taken. Please add the others one by one.')
    const one = send(files, picture, [pictures], ([stored]) => put(sourceOf(stored!.src)))
    one.work.catch(error => {
      one.remove()
      console.error('Error uploading', error)
      void tell('Error uploading', textOf(error))
    })
  }
  const { box, editor } = useEditor({ id, label, value, onValue, onFiles })

  const start = {
    picture: () => picker.current!.click(),
    full: () => set('full', !full),
    source() {
      // Starts a new line between a closing block tag and the tag after it, so that two paragraphs
      // stand on two lines.
      source.value = (value ?? '').replace(/(?<=<\/(?:p|h\d|li|ul|ol|tr|table)>)(?=<)/g, '\n')
      set('source', !inSource)
      if (inSource) editor!.commands.focus('start')
    },
  }

  useEffect(() => {
    editor?.view.dom.setAttribute('aria-invalid', String(!!problem))
  }, [editor, problem])

  // Above everything else, wherever on the page the editor stands.
  useLayoutEffect(() => {
    // showPopover needs the popover attribute, which the render has set by now. Taking the
    // attribute away again closes the popover.
    if (full) frame.current!.showPopover()
    editor?.commands.scrollIntoView()
  }, [full])
  useClosedByBack(() => set('full', false), !!full)

  return (
    <fieldset
      ref={frame}
      popover={full ? 'manual' : undefined}
      class="rich-input"
      onKeyDown={event => {
        // A manual popover does not close on Escape by itself.
        if (event.key !== 'Escape' || !full) return
        event.preventDefault()
        set('full', false)
      }}
    >
      {editor && (
        <Toolbar
          editor={editor}
          offered={tool => toolbar?.includes(tool) ?? true}
          onOwn={own => start[own]()}
          going={{ ...going.value, picture: files.moving.length > 0 }}
        />
      )}
      <div hidden={inSource} class="relative">
        {/* The first sign of an empty list stands where it would. */}
        {placeholder && editor?.isEmpty && editor.state.doc.firstChild?.isTextblock && (
          <p class="pointer-events-none absolute p-3 text-base text-base-content/60">{placeholder}</p>
        )}
        <div ref={box} style={{ minHeight: `${height}px` }} />
      </div>
      {inSource && (
        <textarea
          class="block w-full p-3 font-mono text-sm outline-none"
          style={{ minHeight: `${height}px` }}
          aria-label={`${label ?? ''} Markup`}
          value={source.value}
          onInput={event => {
            source.value = event.currentTarget.value
            // The editor gets the markup as toEdit cleans it, while the field keeps it as typed,
            // so a half-written tag is not changed under the cursor.
            editor!.commands.setContent(toEdit(source.value))
          }}
        />
      )}
      <input
        ref={picker}
        type="file"
        accept="image/png,image/jpeg,image/gif"
        hidden
        onChange={event => {
          onFiles([...event.currentTarget.files!])
          // Must follow the copying of the files, as it empties their list. Without it, choosing
          // the same file again would raise no change event.
          event.currentTarget.value = ''
        }}
      />
    </fieldset>
  )
}
