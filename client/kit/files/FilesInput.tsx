/*
 * Draws a field that takes files by button or by drop and hands each to `send` at once. Until a
 * file is stored it stands in `files.moving` and has a SendingRow; then the callback given to
 * `send` puts the stored copies into the field's value through `change`. The rows of stored files
 * are drawn from that value, one for each group that `copiesOf` makes.
 */
import { Paperclip, X } from 'lucide-preact'
import type { StoredFile } from '../../../contract/fields.ts'
import { directives, freeName, sizeText } from '../../../contract/files.ts'
import { IconButton } from '../Button.tsx'
import type { InputProps } from '../form/input.ts'
import { FileButton } from './FileButton.tsx'
import { SendingRow } from './SendingRow.tsx'
import { FileLink } from './StoredFiles.tsx'
import { send } from './send.ts'
import { copiesOf, filesIn, type Kept, kept } from './stored.ts'

/** Files for a record. They are sent as soon as they are chosen. */
export default function FilesInput({ id, look, value, onValue, now, files }: InputProps<Kept>) {
  const steps = look.upload!
  // The kinds and the size that people are told come from the first step alone.
  const { only, size } = directives[steps[0]!.directive]
  const several = look.keeps === 'files'

  const change = (next: StoredFile[]) => onValue(kept(next, look))

  const add = (chosen: File[]) => {
    // Copies of one file are known by its name.
    const taken = new Set([...filesIn(value).map(each => each.filename), ...files.moving.map(each => each.file.name)])
    // A drop can bring several files even where the button takes one, so the rest is cut off here.
    for (const file of several ? chosen : chosen.slice(0, 1)) {
      const name = freeName(file.name, taken)
      // Two files called a.pdf in one drop also have to get different names.
      taken.add(name)
      // On arrival the value is read anew through `now()`, because `value` belongs to the render
      // in which the file was chosen and may lack files stored since.
      send(files, new File([file], name, { type: file.type }), steps, arrived =>
        change(several ? [...filesIn(now()), ...arrived] : arrived),
      )
    }
  }

  const stored = copiesOf(filesIn(value))
  const chosen = stored.map(([file]) => file!)
  return (
    <fieldset
      class="grid min-w-0 gap-2 rounded-box border border-base-300 border-dashed p-3"
      onDragOver={event => event.preventDefault()}
      onDrop={event => {
        event.preventDefault()
        add([...event.dataTransfer!.files])
      }}
    >
      <div class="flex flex-wrap items-center gap-x-3 gap-y-1">
        <FileButton id={id} accept={only?.types.join()} multiple={several} onFiles={add}>
          <Paperclip size={18} /> {several ? 'Choose files' : 'Choose a file'}
        </FileButton>
        <small class="text-base-content/70">
          {only?.named ?? 'Any kind'}, at most {sizeText(size)}
        </small>
      </div>
      <ul class="grid gap-1 empty:hidden">
        {chosen.map((file, index) => (
          <li key={file.src} class="flex items-center gap-2">
            <FileLink file={file} among={chosen} />
            <IconButton
              icon={X}
              label={`Remove ${file.filename}`}
              onClick={() => {
                // The whole group goes, not just the copy that is shown; otherwise the next copy
                // would take its place in the list.
                change(filesIn(value).filter(each => !stored[index]!.includes(each)))
                // The pressed button vanishes with its row, so the focus moves to the file button.
                document.getElementById(id)?.focus()
              }}
            />
          </li>
        ))}
        {files.moving.map(one => (
          <SendingRow key={one.file.name} of={one} />
        ))}
      </ul>
    </fieldset>
  )
}
