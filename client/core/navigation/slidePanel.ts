import { signal } from '@preact/signals'

/** The screens that open in the panel: `panels.ts` names them. */
// biome-ignore lint/suspicious/noEmptyInterface: panels.ts fills it
export interface Panels {}

/** What a screen is given when it opens, as the rest of an argument list: nothing, or the props of its function. */
type DataFor<Name extends keyof Panels> = Panels[Name] extends { default: (props: infer Props) => any }
  ? unknown extends Props
    ? []
    : Partial<Props> extends Props
      ? [data?: Props | null]
      : [data: Props]
  : [data?: object]

const slide = 150

/** The one panel in which a screen opens another over the page, without a change of address. */
class SlidePanel {
  readonly screen = signal<keyof Panels | undefined>(undefined)
  readonly data = signal<object | undefined>(undefined)
  /** From the press that opens it to the one that closes it. It slides, so it comes into view a moment later. */
  readonly open = signal(false)
  readonly inView = signal(false)
  /** Counts up, so that a screen opened while the one before still slides out starts anew. */
  readonly opening = signal(0)
  /** How many layouts that can show it are on the page. */
  #hosts = 0
  /** The slide in or the clearing that is due; a later call replaces it. */
  #due?: ReturnType<typeof setTimeout>

  /** Opens a screen in the panel. Without data it gets what the screen before it had. */
  showPanel<Name extends keyof Panels>(screen: Name, ...[data]: DataFor<Name>): false | undefined {
    if (!this.#hosts) return false
    this.open.value = true
    this.inView.value = false
    this.opening.value++
    this.screen.value = screen
    if (data !== undefined) this.data.value = data ?? undefined
    this.#then(() => {
      this.inView.value = true
    })
  }

  closePanel() {
    this.open.value = false
    this.inView.value = false
    this.#then(() => {
      this.screen.value = undefined
      this.data.value = undefined
    })
  }

  #then(next: () => void) {
    clearTimeout(this.#due)
    this.#due = setTimeout(next, slide)
  }

  /** Called by the part that draws the panel; answers what to call when that part goes. */
  host() {
    this.#hosts++
    return () => {
      this.#hosts--
    }
  }
}

export const slidePanel = new SlidePanel()
