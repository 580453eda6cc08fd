// @vitest-environment jsdom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { useAnswer } from '../service/answers.ts'
import { toasts } from './notices.ts'
import { useTask } from './tasks.ts'

/** Questions that the service has yet to answer, in the order in which they came. */
const asked: { args: unknown[]; answer: (value: unknown) => void; fail: (error: Error) => void }[] = []
// Each question stays pending until the test settles it through asked, so answers can come in any
// order.
vi.mock('../service/connection.ts', async () => {
  const { signal } = await import('@preact/signals')
  class ServiceError extends Error {}
  return {
    ServiceError,
    account: signal('asha'),
    connected: signal(true),
    overtaken: signal(0),
    question: (...args: unknown[]) => new Promise((answer, fail) => asked.push({ args, answer, fail })),
  }
})

beforeEach(() => {
  // Emptied in place, because the mocked question pushes to this same array.
  asked.length = 0
  toasts.value = []
})

/**
 * Waiting for act lets effects and redraws finish before the next step looks at the page.
 */
const draw = (content: preact.ComponentChild) => act(() => render(content, document.body))
const page = () => document.body.textContent

function Analytics({ of }: { of: string | undefined }) {
  const { value, busy, error } = useAnswer('clsAbs', of)
  return <p>{error ?? (value ? String((value as { name?: string }).name) : busy ? 'busy' : 'nothing asked')}</p>
}

test('an answer shows only under the question that it answers', async () => {
  await draw(<Analytics of={undefined} />)
  await expect.poll(page).toBe('nothing asked')
  await draw(<Analytics of="5-A" />)
  await draw(<Analytics of="5-B" />)
  // The draw with undefined has sent nothing, so the first question is the one about 5-A.
  expect(asked.map(({ args }) => args)).toEqual([
    ['clsAbs', '5-A'],
    ['clsAbs', '5-B'],
  ])
  // The answers arrive in reverse: 5-B's first, then the late one for 5-A, which must not replace
  // what is shown for 5-B.
  await act(() => asked[1]!.answer({ name: 'B' }))
  await act(() => asked[0]!.answer({ name: 'A, late' }))
  await expect.poll(page).toBe('B')
  // Coming back to 5-A asks a third time, hence asked[2]; the late answer to the first question is
  // not shown meanwhile.
  await draw(<Analytics of="5-A" />)
  await expect.poll(page).toBe('busy')
  await act(() => asked[2]!.fail(new Error('No such class')))
  await expect.poll(page).toBe('No such class')
})

test('work runs once, says so when it is done, and a failure keeps what was typed', async () => {
  // Each run of the task adds its own done and fail, so the length counts the runs and the test
  // decides how each ends.
  const work: { done: (value?: unknown) => void; fail: (error: Error) => void }[] = []
  function Form() {
    const save = useTask(() => new Promise((done, fail) => work.push({ done, fail })), { done: 'Saved' })
    return (
      <>
        <input />
        <button type="button" onClick={save}>
          {save.busy ? 'busy' : 'Save'}
        </button>
      </>
    )
  }
  await draw(<Form />)
  // These nodes are looked up once and used throughout, as redraws update them in place. The input
  // has no value prop, so what was typed lives only in the node and would be lost if the form were
  // built anew.
  const [input, button] = [document.querySelector('input')!, document.querySelector('button')!]
  const press = () => act(() => button.click())
  input.value = 'Typed'
  await press()
  // The second press falls while the first run is pending and must not start another.
  await press()
  expect(work).toHaveLength(1)
  await expect.poll(() => button.textContent).toBe('busy')
  expect(toasts.value).toEqual([])

  await act(() => work[0]!.fail(new Error('The disk is full')))
  expect(toasts.value).toMatchObject([{ kind: 'error', text: 'Error. The disk is full' }])
  await expect.poll(() => button.textContent).toBe('Save')
  expect(input.value).toBe('Typed')

  // After a failure the task can be pressed again: this run is work[1], and its toast is read as
  // the last one.
  await press()
  await act(() => work[1]!.done())
  expect(toasts.value.at(-1)).toMatchObject({ kind: 'success', text: 'Saved' })
})
