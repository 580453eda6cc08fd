import { ImagePlus, X } from 'lucide-preact'
import { aurl } from '../../core/school/helpers.ts'
import { mostOfOne } from '../../core/service/pictures.ts'
import { IconButton } from '../Button.tsx'
import type { InputProps } from '../form/input.ts'
import { FileButton } from './FileButton.tsx'
import { SendingRow } from './SendingRow.tsx'
import { filesIn, type Kept, kept } from './stored.ts'
import { useUploads } from './useUploads.ts'

/** One picture for a record, shown as it is now. */
export default function PictureInput({ id, look, value, onValue, hold }: InputProps<Kept>) {
  const [now] = filesIn(value)
  const steps = look.upload!.map(step => ({ ...mostOfOne, ...step }))
  const { sending, send } = useUploads(steps, hold, stored => onValue(kept(stored, look)))
  return (
    <div class="flex flex-wrap items-center gap-3">
      {now && <img src={aurl(now.src)} alt="" class="size-20 rounded-box bg-base-200 object-contain" />}
      <FileButton
        id={id}
        accept="image/*"
        onFiles={([file]) => {
          // Only the last choice counts.
          for (const one of sending) one.remove()
          send(file!)
        }}
      >
        <ImagePlus size={18} /> {now ? 'Choose another' : 'Choose a picture'}
      </FileButton>
      {now && (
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
        {sending.map(one => (
          <SendingRow key={one.file.name} of={one} />
        ))}
      </ul>
    </div>
  )
}
