/*
 * Draws a round button that folds out one button for each entry of `panels`. A press on one of
 * those goes through `show`, which brings up its screen in the slide panel. Within a dialog, found
 * through the `Around` context, the buttons stand in the dialog's flow, and the dialog has to
 * close first.
 */
import { useSignal } from '@preact/signals'
import { Camera, FolderOpen, Images, Plus, Video } from 'lucide-preact'
import { useContext } from 'preact/hooks'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { Around } from '../discarding.ts'

/**
 * Each entry is the screen for `showPanel`, the label and the icon. `as const` keeps the screens
 * as literal types, so `show` accepts no other.
 */
const panels = [
  ['fileupFB', 'File repository', FolderOpen],
  ['fileupCB', 'Image repository', Images],
  ['fileupRec', 'Record a video', Video],
  ['fileupCamera', 'Take a photo', Camera],
] as const

/** The way to the school's stored pictures and files from a page on which their addresses are used. */
export function Rep() {
  const open = useSignal(false)
  // The panel lies over the page, and a dialog over both.
  const dialog = useContext(Around)
  // Without a dialog the panel opens at once. With one, the answer of `close` decides: if it is
  // false, the dialog stays and no panel opens.
  const show = async (screen: (typeof panels)[number][0]) => {
    if (!dialog || (await dialog.close())) slidePanel.showPanel(screen)
  }
  return (
    <nav
      class={dialog ? 'flex justify-end gap-3' : 'fixed right-4 bottom-28 z-10 grid gap-3'}
      aria-label="Repositories"
    >
      {open.value &&
        panels.map(([screen, name, Icon]) => (
          <button
            key={screen}
            type="button"
            class="btn btn-circle btn-primary shadow"
            aria-label={name}
            title={name}
            onClick={() => show(screen)}
          >
            <Icon size={20} />
          </button>
        ))}
      <button
        type="button"
        class="btn btn-circle btn-primary shadow"
        aria-label="Pictures and files"
        aria-expanded={open.value}
        onClick={() => (open.value = !open.value)}
      >
        <Plus size={22} class={`transition-transform ${open.value ? 'rotate-45' : ''}`} />
      </button>
    </nav>
  )
}
