import { questions } from './notices.ts'

/** Answers nothing where the page may simply be left; else whether the person agrees. */
type Guard = () => Promise<boolean> | undefined

const guards = new Map<Guard, { visit: unknown; address: string }>()
let asking = false

/** Has the browser's Back and Forward ask first, until the function it returns is called. */
export function guardWayBack(guard: Guard) {
  guards.set(guard, { visit: history.state, address: location.href })
  return () => void guards.delete(guard)
}

/** Browsers tell of a step once it is taken. It is followed when the person agrees, and else taken back. The last guard asks. */
export async function afterStep(follow: () => void) {
  if (asking) return
  for (const [guard, { visit, address }] of [...guards].reverse()) {
    const question = guard()
    if (!question) continue
    asking = true
    const agrees = await question
    asking = false
    if (!agrees) return history.pushState(visit, '', address)
    break
  }
  // What was asked about one page is never done on another. What is only told stays to be read.
  for (const { cancel, inputs, answer } of questions.peek()) if (cancel || inputs) answer(undefined)
  follow()
}
