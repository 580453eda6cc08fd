// @vitest-environment jsdom
import { render } from 'preact'
import { beforeEach, expect, test, vi } from 'vitest'
import { type Action, asking, useAction } from './actions.ts'
import { hasUnsaved, useEntry } from './entry.ts'
import { questions, toasts } from './notices.ts'
import type { Task } from './tasks.ts'

// Both signals belong to the module and outlast a test, so what one test left would show up in the
// next one's said().
beforeEach(() => {
  questions.value = []
  toasts.value = []
})

/**
 * A hook runs only inside a component, so a screen that draws nothing calls it and hands the task
 * out. The render is synchronous, which is why press is set by the time it is returned.
 */
function pressable<T, R>(action: Action<T, R>) {
  let press!: Task<[]>
  function Screen() {
    press = useAction(action)
    return null
  }
  render(<Screen />, document.body)
  return press
}

const said = () => [...questions.value, ...toasts.value].map(({ title, text }) => `${title} ${text}`)
const answer = (answers: string[] | undefined) => questions.value[0]!.answer(answers)

test('without an answer the question stays and says so; after a cancel nothing is done and nothing said', async () => {
  const run = vi.fn(async () => {})
  const pressed = pressable({ ask: asking.radio('Which?', [], {}), run, done: 'Sent.' })()
  // The empty string stands for confirming without a choice. Only the refusal is computed here;
  // the question stays in the list until answer() settles it.
  expect(questions.value[0]!.refuse!([''])).toBe('You need to select something!')
  answer(undefined)
  expect(await pressed).toBe(false)
  expect(run).not.toHaveBeenCalled()
  expect(said()).toEqual([])
})

// The column settles decides both the warning's wording and whether the unsaved change survives
// the run: perform forgets the entries of the records it sends only when they are settled.
test.each([
  ['shows', false, /so others get it as it was before/, true],
  ['settles', true, /can’t be after this/, false],
])('what %s a record asks about changes that wait unsaved', async (_, settles, text, stay) => {
  function Corrections() {
    // This entry always counts as unsaved and names the record that the action sends, so
    // hasUnsaved(['sheet']) holds and the question comes up.
    useEntry(
      ['marks'],
      () => 9,
      () => true,
      { plain: () => [], record: 'sheet' },
    )
    return null
  }
  render(<Corrections />, document.body)
  const run = vi.fn(async () => {})
  const press = pressable({ sends: ['sheet'], settles, run })
  // Undefined is a cancel, so run has 0 calls after the first round. An empty list is still truthy
  // and counts as a yes, which makes it 1 after the second.
  for (const [given, runs] of [
    [undefined, 0],
    [[], 1],
  ] as const) {
    const pressed = press()
    await expect.poll(said).toEqual([expect.stringMatching(text)])
    answer(given && [...given])
    await pressed
    expect(run).toHaveBeenCalledTimes(runs)
  }
  expect(hasUnsaved(['sheet'])).toBe(stay)
})

test('two presses ask once, and the work gets the answer', async () => {
  const after = vi.fn()
  const press = pressable({
    ask: asking.text('Why?'),
    run: async why => `${why}!`,
    wait: 'Wait',
    done: told => told,
    after,
  })
  // The second press comes while the first still waits for its answer, so it yields false without
  // a question of its own. The first turns 'Late' into 'Late!', which done and after both receive.
  const pressed = Promise.all([press(), press()])
  answer(['Late'])
  expect(await pressed).toEqual([true, false])
  expect(said()).toEqual(['Success! Late!'])
  expect(after).toHaveBeenCalledExactlyOnceWith('Late!')
})

// The error's text is joined to the words before it: 'Problem : ' runs on into 'No.', while 'Some
// problem ' becomes a sentence of its own. A refused action never gets as far as run.
test.each([
  [{}, 'Error! Problem : No.'],
  [{ refused: 'Too early' }, 'Error! Too early'],
  [{ failed: ['Oops...', 'Wrong: '], toast: true } as const, 'Oops... Wrong: No.'],
  [{ failed: 'Some problem ' }, 'Error! Some problem. No.'],
])('what fails is told, and nothing follows from it: %o', async (how, told) => {
  const after = vi.fn()
  await pressable({ run: () => Promise.reject(new Error('No.')), wait: 'Wait', done: 'Sent.', after, ...how })()
  expect(said()).toEqual([told])
  expect(after).not.toHaveBeenCalled()
})
