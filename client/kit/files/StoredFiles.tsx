import { Download, FileText, Film, Image, type LucideIcon, Music } from 'lucide-preact'
import type { StoredFile } from '../../../contract/fields.ts'
import { sizeText } from '../../../contract/files.ts'
import { download } from '../../core/device/download.ts'
import { inPhone } from '../../core/device/index.ts'
import { openingOf, openLink, wholeAddress } from '../../core/navigation/links.ts'
import { useTask } from '../../core/work/tasks.ts'
import { saveFile } from '../save.ts'
import { showLarge } from './lightbox.ts'
import { kindOf } from './media.ts'
import { copiesOf } from './stored.ts'

const icons: Record<ReturnType<typeof kindOf>, LucideIcon> = {
  picture: Image,
  video: Film,
  site: Film,
  sound: Music,
  other: FileText,
}

/** The files of a record, to look at and to save. */
export function StoredFiles({ files = [] }: { files: readonly StoredFile[] | undefined }) {
  const chosen = copiesOf(files).map(([file]) => file!)
  return (
    <ul class="grid gap-1 empty:hidden">
      {chosen.map(file => (
        <li key={file.src} class="flex items-center gap-2">
          <FileLink file={file} among={chosen} />
          <SaveLink src={file.src} filename={file.filename} />
        </li>
      ))}
    </ul>
  )
}

/** Saves a file on the device. From another address than the page's, a browser would show it in the page's place. */
export function SaveLink({ src, filename }: Pick<StoredFile, 'src' | 'filename'>) {
  const address = wholeAddress(src)
  const isElsewhere = !!address && new URL(address).origin !== location.origin
  const save = useTask(
    async () => {
      if (inPhone) return download(src)
      const answer = await fetch(address).catch(() => undefined)
      if (answer?.ok) return saveFile(filename, await answer.blob())
      // A store may give its files to nobody's page, but shows them.
      openLink({ address, in: 'window' })
    },
    { reads: true },
  )
  return (
    <a
      class="btn btn-ghost btn-square"
      href={address}
      download={filename}
      aria-label={`Save ${filename}`}
      onClick={event => {
        if (!inPhone && !isElsewhere) return
        event.preventDefault()
        void save()
      }}
    >
      <Download size={18} />
    </a>
  )
}

/** A file by its name, which opens it. Pictures and videos show large, with those `among` which they stand. */
export function FileLink({ file, among }: { file: StoredFile; among: readonly StoredFile[] }) {
  const { src, filename, size } = file
  const Icon = icons[kindOf(src)]
  const open = (event: MouseEvent) => {
    if (kindOf(src) !== 'other') {
      event.preventDefault()
      const shown = among.filter(each => kindOf(each.src) !== 'other')
      void showLarge(
        shown.map(each => ({ src: each.src, title: each.filename })),
        shown.indexOf(file),
      )
    } else if (inPhone) {
      event.preventDefault()
      const address = wholeAddress(src)
      // A medical file is not for the eyes of whoever runs the document viewer.
      openLink(file.directive === 'medLoad' ? { address, in: 'system' } : openingOf(address, { leave: [] }, inPhone)!)
    }
  }
  return (
    <a
      class="flex min-h-10 min-w-0 grow items-center gap-2 rounded-field hover:text-primary"
      href={wholeAddress(src)}
      target="_blank"
      rel="noopener"
      onClick={open}
    >
      <Icon size={18} class="shrink-0 text-primary" />
      <span class="wrap-anywhere">{filename}</span>
      {!!size && <small class="whitespace-nowrap text-base-content/70">{sizeText(size)}</small>}
    </a>
  )
}
