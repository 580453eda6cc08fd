import { useSignal } from '@preact/signals'
import { CircleAlert, X } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { useKept } from '../../core/work/entry.ts'
import { toast } from '../../core/work/notices.ts'
import { IconButton } from '../Button.tsx'

/** Without one for each of these. */
function without(names: readonly string[], others: readonly string[]) {
  const left = [...others]
  return names.filter(name => !left.includes(name) || !left.splice(left.indexOf(name), 1))
}

/**
 * Files that were chosen for what a press is to send. It waits for them, and never goes without one: a page that closes ends
 * their way, but their names are kept like all else that was entered.
 */
export function useFiles(about: readonly unknown[]) {
  const missing = useKept<readonly string[]>(['files', ...about], [])
  const moving = useSignal<readonly { file: string; work: Promise<unknown> }[]>([])
  return useMemo(() => {
    /** Nobody sends these any more. */
    const lost = () =>
      without(
        missing.value,
        moving.value.map(each => each.file),
      )
    const takeOff = (file: string) => {
      missing.value = without(missing.value, [file])
    }
    return {
      lost,
      takeOff,
      areMoving: () => moving.value.length > 0,
      clear: () => missing.clear(),
      /** Work that answers false has said why nothing can go on. It is `gone` once the file has arrived or isn't wanted. */
      hold(file: string, work: Promise<unknown>, gone = work) {
        // Chosen again, it is no longer lost.
        if (!lost().includes(file)) missing.value = [...missing.value, file]
        const one = { file, work }
        moving.value = [...moving.peek(), one]
        const release = (outcome?: unknown) => {
          moving.value = moving.peek().filter(other => other !== one)
          if (outcome !== false) takeOff(file)
        }
        gone.then(release, () => release())
        // A press says it.
        work.catch(() => {})
      },
      /** Once nothing is on its way any more, whether a press may go on; throws when some of it failed. */
      async settled() {
        while (moving.peek().length)
          if ((await Promise.all(moving.peek().map(each => each.work))).includes(false)) return false
        const [file] = lost()
        if (file) toast.error(`Add ${file} again, or take it off the list.`, 'Not sent yet')
        return !file
      },
    }
  }, [missing.key])
}
export type Files = ReturnType<typeof useFiles>

/** Stands where the press is made. */
export const LostFiles = ({ of }: { of: Files }) => (
  <ul class="grid gap-1 empty:hidden">
    {of.lost().map((file, index) => (
      <li key={index} class="flex items-center gap-2 rounded-field bg-warning/15 py-1 pr-1 pl-3 text-sm" role="alert">
        <CircleAlert size={18} class="shrink-0" />
        <span class="wrap-anywhere grow">{file} has not arrived. Please add it again.</span>
        <IconButton icon={X} label={`Take ${file} off the list`} onClick={() => of.takeOff(file)} />
      </li>
    ))}
  </ul>
)
