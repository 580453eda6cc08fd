import { Camera } from 'lucide-preact'
import type { StoredFile } from '../../../contract/fields.ts'
import type { Directive } from '../../../contract/files.ts'
import { aurl } from '../../core/school/helpers.ts'
import { upload } from '../../core/service/uploads.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Card, Page } from '../Page.tsx'
import { PicturePicker } from './PicturePicker.tsx'

interface Props {
  /** Whose or what photo it is. */
  about?: string
  /** The address of the present one. */
  now: string | undefined
  directive: Directive
  /** Puts the stored photo in its place. What it is about counts as it was when Save was pressed. */
  keep: (photo: StoredFile) => Promise<unknown>
}

/** The panel that takes a photo and stores it at once. */
export function PhotoPanel({ about, now, directive, keep }: Props) {
  const save = useTask(
    async (photo: File) => {
      const [stored] = await upload(photo, { directive })
      await keep(stored!)
    },
    { failed: 'Error uploading ' },
  )
  return (
    <Page title="Take Photo and Load" icon={Camera} about={about}>
      <Card>
        <div class="grid gap-4">
          {now && <img src={aurl(now)} alt="As it is now" class="size-24 rounded-box object-cover" />}
          <PicturePicker onSave={save} />
        </div>
      </Card>
    </Page>
  )
}
