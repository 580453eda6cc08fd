/*
 * Draws a field for one picture: the stored one, a button to choose another, and the rows of what
 * is under way. A choice cancels the sendings that still run and starts its own. The value changes
 * only when the new picture is stored, so the former one stays in view until then.
 */
import { ImagePlus, X } from 'lucide-preact'
import { aurl } from '../../core/school/helpers.ts'
import { mostOfOne } from '../../core/service/pictures.ts'
import { IconButton } from '../Button.tsx'
import type { InputProps } from '../form/input.ts'
import { FileButton } from './FileButton.tsx'
import { SendingRow } from './SendingRow.tsx'
import { send } from './send.ts'
import { filesIn, type Kept, kept } from './stored.ts'

/** One picture for a record, shown as it is now. */
export default function PictureInput({ id, look, value, onValue, files }: InputProps<Kept>) {
  const [shown] = filesIn(value)
  // What a step sets itself wins over `mostOfOne`, as it is spread last.
  const steps = look.upload!.map(step => ({ ...mostOfOne, ...step }))
  return (
    <div class="flex flex-wrap items-center gap-3">
      {shown && <img src={aurl(shown.src)} alt="" class="size-20 rounded-box bg-base-200 object-contain" />}
      <FileButton
        id={id}
        accept="image/*"
        onFiles={([file]) => {
          // Only the last choice counts.
          for (const one of files.moving) one.remove()
          // This comes after the loop, or the new sending would be removed with the old ones.
          send(files, file!, steps, stored => onValue(kept(stored, look)))
        }}
      >
        <ImagePlus size={18} /> {shown ? 'Choose another' : 'Choose a picture'}
      </FileButton>
      {shown && (
        <IconButton
          icon={X}
          label="Remove the picture"
          onClick={() => {
            onValue(undefined)
            document.getElementById(id)?.focus()
          }}
        />
      )}
      <ul class="grid w-full">
        {files.moving.map(one => (
          <SendingRow key={one.file.name} of={one} />
        ))}
      </ul>
    </div>
  )
}
