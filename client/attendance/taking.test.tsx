// @vitest-environment jsdom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { today } from '../../contract/days.ts'
import { startClock } from '../core/device/clock.ts'
import { type Taking, useTaking } from './taking.ts'

interface Line {
  _id: string
  checked: boolean
}

/**
 * Each render of Page assigns this anew. Tests must read it again after every act, since a copy
 * taken earlier keeps the values and closures of an older render.
 */
let taking: Taking<{ date: string }, Line>
const recorded: string[] = []
/** The children whom the school has as absent. */
let absent: string[]
/** What the answer to a submit waits for. */
let answer: Promise<void> | undefined
const hour = 3_600_000

function Page() {
  taking = useTaking<{ date: string }, Line>({
    about: ['test attendance'],
    start: { date: today() },
    // Every load builds fresh lines from absent, so whatever was recorded last is what the next
    // load brings.
    load: async () => ({
      pCheck: recorded.length > 0,
      version: String(recorded.length),
      aList: ['GRN-S1', 'GRN-S2'].map(_id => ({ _id, checked: !absent.includes(_id) })),
    }),
    remove: async () => undefined,
    // The record is stored before the wait for answer. A test can thus hold the submit open while
    // the school already has the marks.
    record: async ({ date }, { aList }) => {
      recorded.push(date)
      absent = aList.filter(each => !each.checked).map(each => each._id)
      await answer
    },
  })
  return <p>{taking.chosen.date}</p>
}

beforeEach(async () => {
  // Only the date and intervals are faked. Timeouts stay real, which expect.poll needs. The clock
  // is started after this, so that its ticking follows the faked time.
  vi.useFakeTimers({ now: new Date('2026-03-05T22:00'), toFake: ['Date', 'setInterval', 'clearInterval'] })
  recorded.length = 0
  absent = []
  answer = undefined
  startClock()
  await act(() => render(<Page />, document.body))
  // Each test therefore begins at 22:00 with a loaded roll call of two children, both present and
  // nothing recorded.
  await act(async () => void (await taking.load()))
})
afterEach(() => {
  render(null, document.body)
  vi.useRealTimers()
})

test('a roll call that is left open overnight without marks is today’s in the morning', async () => {
  expect(taking.rollCall).toBeDefined()
  // Ten hours after 22:00 it is 08:00 on the next day.
  await act(() => void vi.advanceTimersByTime(10 * hour))
  expect(document.body.textContent).toBe('2026-03-06')
  expect(taking.rollCall).toBeUndefined()
})

test('a roll call without marks waits until it is recorded, and not when it is looked at again', async () => {
  // There are no marks, so nothing is unsaved, but the list has lines and isn't recorded, so it is
  // waiting.
  expect([taking.unsaved, taking.isWaiting]).toEqual([false, true])
  await act(async () => void (await taking.submit()))
  await act(async () => void (await taking.load()))
  expect([taking.rollCall?.pCheck, taking.isWaiting]).toEqual([true, false])
})

test('marks that were not submitted stay those of their day, and say so', async () => {
  await act(() => taking.mark(0, { checked: false }))
  await act(() => void vi.advanceTimersByTime(10 * hour))
  expect(taking).toMatchObject({ isOverdue: true, chosen: { date: '2026-03-05' } })
  // An overdue submit clears the choices and the sheet as well, and the date falls back to the
  // start value, by now the 6th.
  await act(async () => void (await taking.submit()))
  expect(recorded).toEqual(['2026-03-05'])
  expect(taking).toMatchObject({ isOverdue: false, rollCall: undefined, chosen: { date: '2026-03-06' } })
})

test('who has corrected another day takes today’s attendance next', async () => {
  await act(async () => void (await taking.choose({ date: '2026-03-04' })))
  await act(async () => void (await taking.load()))
  // An ordinary submit keeps the choices, so the 4th would remain chosen without forgetDay.
  await act(async () => void (await taking.submit()))
  await act(() => taking.forgetDay())
  expect([recorded, taking.chosen.date]).toEqual([['2026-03-04'], '2026-03-05'])
})

test('who is marked absent while the roll call is being sent stays marked, is not called stored, and goes with the next', async () => {
  let arrive = () => {}
  answer = new Promise(resolve => {
    arrive = resolve
  })
  const isAbsent = () => taking.rollCall?.aList.filter(each => !each.checked).map(each => each._id)
  await act(() => taking.mark(0, { checked: false }))
  let submitted!: Promise<boolean>
  await act(async () => {
    submitted = taking.submit()
    // Waits until the first record has reached the school, so that the next mark surely comes
    // after what was sent.
    await expect.poll(() => recorded.length).toBeGreaterThan(0)
  })
  await act(() => taking.mark(1, { checked: false }))
  expect(await taking.choose({ date: '2026-03-04' })).toBe(false)
  await act(async () => {
    arrive()
    expect(await submitted).toBe(false)
  })
  // The school has only the first child. The second is absent on screen through a mark that was
  // left over, which is why unsaved is still true.
  expect([absent, isAbsent(), taking.unsaved]).toEqual([['GRN-S1'], ['GRN-S1', 'GRN-S2'], true])

  await act(async () => void expect(await taking.submit()).toBe(true))
  expect([absent, taking.unsaved]).toEqual([['GRN-S1', 'GRN-S2'], false])
})
