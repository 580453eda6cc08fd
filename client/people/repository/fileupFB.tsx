/*
 * Shows the stored files that are no pictures in the shared Repository frame, with a link, the
 * type and a button that copies the address. Here each file is represented by its first copy, so
 * there is no choice of sizes as there is for pictures. New files come in through the form of
 * fileupF.
 */
import { FolderOpen } from 'lucide-preact'
import { copyText } from '../../core/device/clipboard.ts'
import { wholeAddress } from '../../core/navigation/links.ts'
import { ImagesC1 } from '../../core/service/caches.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { FileLink } from '../../kit/files/StoredFiles.tsx'
import FileupF from './fileupF.tsx'
import { Repository } from './Repository.tsx'

/** The school's files that are no pictures. */
export default function FileupFB() {
  // Made once for the page and shared by the buttons of all cards.
  const copy = useTask(copyText, { done: 'Copied' })
  return (
    <Repository
      title="School Repository - Non Images"
      icon={FolderOpen}
      publication="filerepF"
      index="ImagesC1Index"
      remove="repdel2"
      cache={ImagesC1}
      add={<FileupF button="Load File" />}
      columns="sm:grid-cols-2"
      show={({ copies: [file] }, all) => (
        <>
          <FileLink file={file!} among={all.map(each => each.copies[0]!)} />
          <small class="text-base-content/70">{file!.type}</small>
        </>
      )}
      copy={({ copies: [file] }) => (
        <Button look="soft" onClick={() => copy(wholeAddress(file!.src))}>
          Copy
        </Button>
      )}
    />
  )
}
