// @vitest-environment jsdom
import { signal } from '@preact/signals'
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { questions } from './notices.ts'
import { type Typed, useTyped } from './typed.ts'

vi.mock('../service/connection.ts', async () => {
  const { signal } = await import('@preact/signals')
  return { account: signal('asha'), offline: signal(false), noConnection: '' }
})

test('an entry takes the place of another’s only after a question, and of one’s own without', async () => {
  const stored = signal('Well done')
  let typed!: Typed
  function Remark() {
    typed = useTyped(['remark'], () => stored.value)
    return <p>{typed.shown('Kabir')}</p>
  }
  await act(() => render(<Remark />, document.body))
  const others = (text: string) =>
    act(() => {
      stored.value = text
    })
  // The promise is awaited only after the question has been answered, or the two would wait for
  // each other. An answer of undefined is a refusal, an empty list a yes.
  const mayReplace = async (answer: string[] | undefined) => {
    const asked = typed.mayReplace(['Kabir'], name => `${name}: `)
    const question = questions.peek()[0]
    question?.answer(answer)
    return [question?.text ?? 'not asked', await asked]
  }

  // Typing notes "Well done" as what stood there. The record still says so, hence no question.
  await act(() => typed.enter('Kabir', 'Good'))
  expect(await mayReplace(undefined)).toEqual(['not asked', true])
  // This is neither what stood there nor what was typed, so replacing it needs a yes. The cell
  // goes on showing "Good".
  await others('Ask him about the trip')
  expect(document.body.textContent).toBe('Good')
  const theirs = expect.stringContaining('Kabir: “Ask him about the trip”')
  expect(await mayReplace(undefined)).toEqual([theirs, false])
  expect(await mayReplace([])).toEqual([theirs, true])

  // It is saved, and then goes on.
  await others('Good')
  // The record has taken over "Good", so that becomes the new starting point. With "Well done"
  // still noted, the person would be asked about their own text.
  await act(() => typed.enter('Kabir', 'Good work'))
  expect(await mayReplace(undefined)).toEqual(['not asked', true])
})
