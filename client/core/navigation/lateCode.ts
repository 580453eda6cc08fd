import { signal } from '@preact/signals'
import { connected } from '../service/connection.ts'
import { loadAnew } from '../work/entry.ts'
import { ask } from '../work/notices.ts'

/**
 * Most code comes when it is first needed, and may fail to: the line is down, or a new build has taken the place of the
 * files that this page knows. This is the one way to ask for it, to say what is the matter and to try again.
 */

export interface Hindrance {
  text: string
  /** What the person can do about it, and the name of that. */
  remedy(): void
  label: string
}

const waiting = new Set<() => void>()

function tryAgain() {
  for (const goOn of waiting) goOn()
  waiting.clear()
}
connected.subscribe(now => now && tryAgain())

const anew = (text: string): Hindrance => ({
  text: `${text} Please load the page anew: what you entered comes along.`,
  remedy: () => void loadAnew(),
  label: 'Load anew',
})

export const noLine: Hindrance = {
  text: 'This could not be loaded. Please check the connection.',
  remedy: tryAgain,
  label: 'Try again',
}
export const newBuild = anew('Orbilane has been updated.')
/** Many browsers never ask twice for code that failed to come. */
const remembered = anew('This could not be loaded.')

/** The page as it would come now tells: the name of its script changes with any file of the build. */
async function hindrance(): Promise<Hindrance> {
  const script = document.querySelector('script[type=module]')?.getAttribute('src') ?? ''
  try {
    const page = await fetch(location.pathname, { cache: 'no-store', signal: AbortSignal.timeout(10_000) })
    if (!page.ok) return noLine
    return (await page.text()).includes(script) ? remembered : newBuild
  } catch {
    return noLine
  }
}

async function attempt<T>(load: () => Promise<T>, second = false): Promise<{ code: T } | Hindrance> {
  try {
    return { code: await load() }
  } catch (error) {
    console.warn('Code did not come:', error)
    const why = await hindrance()
    // The line may have come back just now.
    return why === remembered && !second ? attempt(load, true) : why
  }
}

/** Resolves once the code is here, however long that takes. `tell` hears why it isn't yet. */
export async function bring<T>(load: () => Promise<T>, tell?: (why: Hindrance) => void): Promise<T> {
  for (;;) {
    const outcome = await attempt(load)
    if ('code' in outcome) return outcome.code
    tell?.(outcome)
    // The live connection outlasts a short break, and then doesn't tell of its end.
    if (outcome === noLine && connected.peek()) setTimeout(tryAgain, 3000)
    await new Promise<void>(goOn => waiting.add(goOn))
  }
}

/** For what a press starts, which must not begin by itself minutes later. Nothing when the person gives it up. */
export async function bringNow<T>(load: () => Promise<T>): Promise<T | undefined> {
  const outcome = await attempt(load)
  if ('code' in outcome) return outcome.code
  if (!(await ask({ title: 'Error!', text: outcome.text, confirm: outcome.label, cancel: 'Cancel' }))) return undefined
  if (outcome === noLine) return bringNow(load)
  outcome.remedy()
}

/** For what is drawn. The first call of what this answers sends for the code; every call tells how that stands. */
export function lateCode<T>(load: () => Promise<T>) {
  const now = signal<{ code?: T; missing?: Hindrance }>({})
  let sent = false
  return () => {
    if (!sent) void bring(load, missing => (now.value = { missing })).then(code => (now.value = { code }))
    sent = true
    return now.value
  }
}
